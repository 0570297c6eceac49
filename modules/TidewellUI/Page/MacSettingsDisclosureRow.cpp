#include "TidewellUI/Page/MacSettingsDisclosureRow.h"

#include "TidewellUI/Page/ExpandableRow.h"
#include "views/View.h"

View MacSettingsDisclosureRow::body(ViewContext&) const {
  return ExpandableRow{
             .label = MacSettingsRowText{title, detail}, .isExpanded = isExpanded, .content = content}
         | settingsRowFrame();
}
