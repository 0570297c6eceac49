#include "TidewellUI/Page/MacSettingsGroup.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

View heading(const std::string& title, TidewellFontSpec font, Color color) {
  return text(title) | tidewellFont(font) | foreground(color) | idealHeight()
         | accessibility({.isHeader = true}) | padding({.horizontal = 18});
}

}  // namespace

View MacSettingsSectionHeader::body(ViewContext& context) const {
  return heading(title, {16, Weight::semibold}, TidewellDesign::palette(context).ink);
}

View MacSettingsGroup::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  return vstack({.alignment = Alignment::leading},
                when(title,
                     [&](const std::string& words) {
                       return heading(words, {12, Weight::medium}, palette.secondaryText);
                     }),
                vstack({.spacing = 1, .behindEach = palette.groupedBackground}, rows)
                    | background(palette.separator) | clipped(roundedRectangle(18)));
}
