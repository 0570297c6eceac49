#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "views/Effects.h"
#include "views/Layout.h"
#include "views/Shape.h"

View MacCheckBundlePressableStyle::body(ViewContext& context, const ButtonLook& look) const {
  const View ring = roundedRectangle(ringRadius).border(TidewellDesign::palette(context).controlBorder, 1.4)
                    | padding(-4) | opacity(look.isFocused ? 1 : 0);
  return look.label | opacity(look.isPressed ? 0.7 : 1) | overlay(ring);
}
