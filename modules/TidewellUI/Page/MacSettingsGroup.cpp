#include "TidewellUI/Page/MacSettingsGroup.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/GroupTitle.h"
#include "views/Views.h"

View MacSettingsSectionHeader::body(ViewContext& context) const {
  return text(title) | tidewellFont({16, Weight::semibold}) | foreground(TidewellDesign::palette(context).ink)
         | idealHeight() | accessibility({.isHeader = true}) | padding({.horizontal = 18});
}

View MacSettingsGroup::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  return vstack({.alignment = Alignment::leading},
                when(title, [](const std::string& words) { return GroupTitle{words}; }),
                vstack({.spacing = 1, .behindEach = palette.groupedBackground}, rows)
                    | background(palette.separator) | clipped(roundedRectangle(18)));
}
