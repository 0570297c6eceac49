#include "TidewellUI/Page/MacSettingsCategoryRow.h"

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

View MacSettingsCategoryRow::body(ViewContext& context) const {
  const Color fill =
      isSelected ? TidewellDesign::subtleFill(context[Environment::colorScheme]) : Color::clear();
  const View label = hstack({.alignment = Alignment::firstTextBaseline, .spacing = 10},
                            symbol(symbolName) | tidewellFont({14, Weight::medium})
                                | frame({.width = scaledFontSize(20, context)}),
                            text(title) | tidewellFont({14, isSelected ? Weight::semibold : Weight::regular})
                                | idealHeight() | fillWidth(Alignment::leading))
                     | foreground(TidewellDesign::palette(context).ink)
                     | padding({.horizontal = 10, .vertical = 9})
                     | background(roundedRectangle(8).filled(fill));
  return button(label, action) | buttonStyle(MacCheckBundlePressableStyle{.ringRadius = 12})
         | withoutFocusRing() | accessibility({.isOn = isSelected, .isOneOfSeveral = true});
}
