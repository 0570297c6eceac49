/*
 * Fades the label while it is held and lays a hover veil and a focus ring over it.
 */
#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "views/Effects.h"
#include "views/Focus.h"
#include "views/Layout.h"
#include "views/Shape.h"

View MacCheckBundlePressableStyle::body(ViewContext& context, const ButtonLook& look) const {
  constexpr double distance = 4;
  const View ring = roundedRectangle(ringRadius).border(TidewellDesign::palette(context).controlBorder, 1.4)
                    | padding(-distance) | seenInFocus();
  // With `ringRadius` 10 the veil has radius 6 and ends with the label; with the default 6 it
  // keeps that radius and reaches 4 points out, as far as the ring.
  const View veil = when(look.isHovered, [&] {
    const Color fill = TidewellDesign::subtleFill(context[Environment::colorScheme]);
    // A label with a ground of its own is veiled just as far as that goes.
    return ringRadius > 6 ? roundedRectangle(ringRadius - distance).filled(fill)
                          : roundedRectangle(ringRadius).filled(fill) | padding(-distance);
  });
  // The overlay comes after the opacity, so a press dims the label but not the veil or ring.
  return look.label | tidewellInkOnVeil(look.isHovered, context) | opacity(look.isPressed ? 0.7 : 1)
         | overlay(group(veil, ring));
}
