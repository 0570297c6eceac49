#include "TidewellUI/Page/MacSettingsDisclosureRow.h"

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

View MacSettingsDisclosureRow::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const bool isOpen = isExpanded.get();
  const View chevron = symbol(TidewellSymbol::chevronRight) | tidewellFont({12})
                       | foreground(palette.secondaryText) | rotated(isOpen ? 90 : 0);
  const View header =
      hstack({.spacing = 12}, MacSettingsRowText{title, detail}, chevron) | frame({.minHeight = 36});
  const View line =
      palette.separator | frame({.height = 1}) | padding({.vertical = 8}) | accessibilityHidden();
  return vstack({.alignment = Alignment::leading, .spacing = 0},
                button(header, [isExpanded = isExpanded] { isExpanded.set(!isExpanded.get()); })
                    | buttonStyle(MacCheckBundlePressableStyle()) | withoutFocusRing()
                    | accessibility({.value = expansionStateText(isOpen)}),
                when(isOpen,
                     [&] {
                       return group(line, content | fillWidth(Alignment::leading) | padding({.bottom = 4}));
                     }))
         | settingsRowFrame();
}
