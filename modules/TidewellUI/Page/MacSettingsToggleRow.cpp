#include "TidewellUI/Page/MacSettingsToggleRow.h"

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellCheckboxMark.h"
#include "TidewellUI/Design/TidewellRadioMark.h"
#include "TidewellUI/Page/MacSettingsInfoButton.h"
#include "views/Views.h"

View MacSettingsToggleRow::body(ViewContext& context) const {
  const bool isEnabled = context[Environment::isEnabled];
  const View drawing = mark.isSingleChoice()
                           ? View(TidewellRadioMark{isOn, isEnabled})
                           : View(TidewellCheckboxMark{.isOn = isOn, .isEnabled = isEnabled});
  const View label = hstack({.spacing = 12}, MacSettingsRowText{title, detail, detailEmphasis}, drawing)
                     | frame({.minHeight = 36});
  const View row = button(label, action) | buttonStyle(MacCheckBundlePressableStyle()) | withoutFocusRing()
                   | accessibility({.value = mark.accessibilityValue()});
  if (!info) return row | settingsRowFrame();
  return vstack({.alignment = Alignment::leading, .spacing = 6},
                hstack({.spacing = 12}, row, MacSettingsInfoButton{title, *info}), MacSettingsInfoText{*info})
         | settingsRowFrame();
}
