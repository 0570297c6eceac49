#include "TidewellUI/SystemData/MacSystemDataLegend.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

/// A colour with its name and its total, which goes below where there is no room.
struct LegendLine {
  MacSystemDataSummary::LegendItem item;

  View body(ViewContext& context) const {
    const Color tint = TidewellDesign::reducerTint(item.reducer, context[Environment::colorScheme]);
    const double side = scaledFontSize(10, context);
    const View title = text(item.title) | tidewellFont({14});
    const View total = when(item.totalText, [](const std::string& size) {
      return text(size) | tidewellFont({14, Weight::semibold}) | equalWidthDigits();
    });
    return hstack({.spacing = 6}, circle().filled(tint) | frame({.width = side, .height = side}),
                  firstThatFits(Axis::horizontal, hstack({.spacing = 6}, title, total),
                                vstack({.alignment = Alignment::leading, .spacing = 0}, title, total)))
           | accessibility({.children = Accessibility::Children::combined});
  }
};

}  // namespace

View MacSystemDataLegend::body(ViewContext& context) const {
  const View lines = forEach(items, &MacSystemDataSummary::LegendItem::reducer,
                             [](const MacSystemDataSummary::LegendItem& item) { return LegendLine{item}; });
  return firstThatFits(Axis::horizontal, hstack({.spacing = 20}, lines),
                       vstack({.alignment = Alignment::leading, .spacing = 6}, lines))
         | foreground(TidewellDesign::palette(context).ink);
}
