#include "TidewellUI/Design/TidewellRadioMark.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Accessibility.h"
#include "views/Effects.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Stacks.h"

View TidewellRadioMark::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const double side = scaledFontSize(20, context);
  return zstack(Alignment::center, circle().border(isOn ? palette.ink : palette.secondaryText, 1.4),
                when(isOn,
                     [&] {
                       return circle().filled(palette.ink)
                              | frame({.width = side * 0.5, .height = side * 0.5});
                     }))
         | frame({.width = side, .height = side}) | opacity(isEnabled ? 1 : 0.4)
         | accessibility({.isOn = isOn, .isOneOfSeveral = true});
}
