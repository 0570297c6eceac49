/*
 * Draws a raised button: a slab above a darker edge, onto which it sinks while pressed.
 */
#include "TidewellUI/Design/TidewellHeroButtonStyle.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "views/Animation.h"
#include "views/Effects.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Text.h"

namespace {

/// How far the slab stands above its edge.
constexpr double height = 6;

}  // namespace

View TidewellHeroButtonStyle::body(ViewContext& context, const ButtonLook& look) const {
  const auto& palette = TidewellDesign::palette(context);
  const Shape slab = roundedRectangle(cornerRadius);
  const bool isEnabled = context[Environment::isEnabled];
  // The order matters. The veil comes before the accent ground and so lies above it. The offset
  // comes before the edge is added, so a press moves the slab down by 6 while the edge stays. A
  // disabled button has no edge and doesn't move.
  return look.label | foreground(palette.primaryButtonText) | padding({.horizontal = 28, .vertical = 10})
         | frame({.minHeight = 56})
         | background(when(look.isHovered,
                           [&] { return slab.filled(TidewellDesign::subtleFill(ColorScheme::light)); }))
         | background(slab.filled(palette.accent)) | offset(0, look.isPressed && isEnabled ? height : 0)
         | animation(Animation::spring(0.18, 0.6), look.isPressed)
         | background(
             when(isEnabled, [&] { return slab.filled(palette.primaryButtonLip) | offset(0, height); }))
         | opacity(isEnabled ? 1 : 0.4);
}
