#include "TidewellUI/Page/SkippedItems.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "views/Views.h"

namespace {

/// One kind of skipped items.
struct Tile {
  SkippedItemSafetySummary::Bucket bucket;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const View title = text(copy.skippedBucketTitle(bucket.kind)) | tidewellFont({12, Weight::semibold});
    const View count = text(copy.itemCountText(bucket.count))
                       | tidewellFont({11, Weight::medium, FontDesign::monospaced}) | lineLimit(1);
    return vstack({.alignment = Alignment::leading, .spacing = 4},
                  firstThatFits(Axis::horizontal,
                                hstack({.alignment = Alignment::firstTextBaseline, .spacing = 6}, title,
                                       spacer(4), count),
                                vstack({.alignment = Alignment::leading}, title, count))
                      | foreground(palette.ink),
                  text(copy.skippedBucketExplanation(bucket.kind)) | tidewellFont({11})
                      | foreground(palette.secondaryText))
           | padding(8) | frame({.maxWidth = unlimited, .minHeight = 86, .alignment = Alignment::topLeading})
           | tidewellSurface(TidewellSurfaceLevel::base, 8)
           | accessibility({.children = Accessibility::Children::combined});
  }
};

struct Line {
  MacSkippedItemDisplayRow row;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    return vstack({.alignment = Alignment::leading, .spacing = 2},
                  text(row.path) | tidewellFont({11, Weight::medium, FontDesign::monospaced})
                      | foreground(palette.ink) | lineLimit(1, Truncation::middle),
                  text(row.reason) | tidewellFont({11}) | foreground(palette.secondaryText) | lineLimit(2))
           | padding({.vertical = 6}) | fillWidth(Alignment::leading)
           | accessibility({.children = Accessibility::Children::combined});
  }
};

}  // namespace

View SkippedItemsSafetySummaryView::body(ViewContext& context) const {
  if (summary.totalCount < 1) return {};
  const auto& palette = TidewellDesign::palette(context);
  return vstack({.alignment = Alignment::leading, .spacing = 10},
                text(copy.text("안전을 위해 제외한 항목", "Skipped for safety"))
                    | tidewellFont({14, Weight::semibold}) | foreground(palette.ink),
                grid(AdaptiveGrid{.minimumColumnWidth = scaledFontSize(146, context),
                                  .cellAlignment = Alignment::top},
                     forEach(summary.buckets, [&](const auto& bucket) { return Tile{bucket, copy}; })))
         | noteBox({.horizontal = 12, .vertical = 12});
}

View SkippedItemsDetailList::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const auto rows = MacSkippedItemDisplayRow::rows(items, limit, copy);
  auto hiddenCount = static_cast<std::int64_t>(items.size());
  for (const MacSkippedItemDisplayRow& row : rows) hiddenCount -= row.itemCount;

  std::vector<View> lines;
  for (const MacSkippedItemDisplayRow& row : rows) {
    if (!lines.empty()) lines.push_back(palette.separator | frame({.height = 1}) | accessibilityHidden());
    lines.push_back(Line{row});
  }
  return vstack({.alignment = Alignment::leading, .spacing = 0}, View(std::move(lines)),
                when(hiddenCount > 0, [&] {
                  return text(moreSkippedItemsText(hiddenCount, copy))
                         | tidewellFont({11, Weight::regular, FontDesign::monospaced})
                         | foreground(palette.secondaryText);
                }));
}

bool SkippedItemsDetailList::showsSameAs(const SkippedItemsDetailList& other) const {
  return copy.language == other.copy.language && limit == other.limit && items == other.items;
}
