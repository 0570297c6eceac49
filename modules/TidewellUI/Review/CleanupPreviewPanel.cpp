#include "TidewellUI/Review/CleanupPreviewPanel.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/MacCheckWhyHereFold.h"
#include "TidewellUI/Wording/ReviewTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "views/Views.h"

namespace {

std::string summaryText(const CleanupSelectionPreview& preview, const TidewellCopy& copy) {
  if (preview.count < 1)
    return copy.text("선택한 항목이 없습니다. 항목을 선택하면 정리 전 검토 요약이 표시됩니다.",
                     "No selected items. Select items to see the review summary before cleanup.");
  return copy.text("{}({})을 휴지통으로 이동하기 전에 등급과 카테고리를 확인하세요.",
                   "Review confidence levels and categories before moving {} ({}) to Trash.",
                   cleanupItemCountText(preview.count, copy), formattedByteCount(preview.bytes, copy));
}

std::string plannedMoveText(const CleanupSelectionPreview& preview, const TidewellCopy& copy) {
  if (preview.count < 1)
    return copy.text(
        "아직 선택한 항목이 없습니다. 휴지통으로 옮긴 항목은 휴지통을 비울 때까지 공간을 차지합니다.",
        "Nothing is selected yet. What goes to the Trash takes up space until the Trash is emptied.");
  return copy.text(
      "선택한 {}({})은 먼저 휴지통으로 이동됩니다. 여유 공간은 사용자가 휴지통을 비운 뒤 실제로 반영됩니다.",
      "The selected {} ({}) will be moved to Trash first. Free space is only recovered after you empty "
      "Trash.",
      cleanupItemCountText(preview.count, copy), formattedByteCount(preview.bytes, copy));
}

/// What is said of one category, or of several together.
std::string categoryLine(const std::string& name, const CleanupPreviewCategorySummary& summary,
                         const TidewellCopy& copy) {
  const std::string count = copy.language == AppLanguage::korean ? fmt::format("{}개", summary.count)
                                                                 : cleanupItemCountText(summary.count, copy);
  return fmt::format("{} · {} · {}", name, count, formattedByteCount(summary.bytes, copy));
}

std::string moreCategoriesText(size_t count, const TidewellCopy& copy) {
  return copy.text("외 {}개 카테고리", {"{} more category", "{} more categories"},
                   static_cast<std::int64_t>(count));
}

/// Makes those in a row as high as the highest of them, if they can stretch.
View equallyHigh(View row) {
  return offering(
      [](const ProposedSize& proposal, const LayoutChild& child) {
        return ProposedSize{proposal.width, child.size({proposal.width, {}}).height};
      },
      std::move(row));
}

/// One amount of the report.
struct Amount {
  std::string title;
  std::string value;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    return vstack({.alignment = Alignment::leading, .spacing = 3},
                  text(title) | tidewellFont({11}) | foreground(palette.secondaryText), spacer(6),
                  text(value) | tidewellFont({14, Weight::semibold}) | equalWidthDigits()
                      | foreground(palette.ink) | lineLimit(1) | shrinkingTo(0.75))
           | padding({.horizontal = 9, .vertical = 8}) | fillWidth(Alignment::leading)
           | tidewellSurface(TidewellSurfaceLevel::base, 12);
  }
};

}  // namespace

View CleanupPreviewPanel::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const auto& levels = preview.safetyBreakdown;
  const bool isRated = levels.safeCount > 0 || levels.cautionCount > 0 || levels.manualReviewCount > 0;
  return vstack({.alignment = Alignment::leading, .spacing = 10},
                text(copy.text("정리 미리보기", "Cleanup Preview")) | tidewellFont({14, Weight::semibold})
                    | foreground(palette.ink) | accessibility({.isHeader = true}),
                text(summaryText(preview, copy)), spaceReport(context),
                text(isRated ? confidenceSummaryText(levels, copy)
                             : copy.text("선택된 항목의 등급 요약이 없습니다.",
                                         "No confidence summary until items are selected.")),
                text(copy.text("정리는 휴지통으로 이동만 수행하며 영구 삭제하지 않습니다.",
                               "Cleanup moves items to Trash only; it does not permanently delete them.")),
                MacCheckWhyHereFold{.title = copy.text("열기", "Open details"), .content = categories()})
         | tidewellFont({12}) | foreground(palette.secondaryText)
         | noteBox({.horizontal = 14, .vertical = 14});
}

View CleanupPreviewPanel::spaceReport(ViewContext& context) const {
  const std::string size = formattedByteCount(preview.bytes, copy);
  const View amounts =
      group(Amount{copy.text("휴지통 이동 예정", "Planned Trash move"), size},
            // Moving to the Trash frees nothing yet.
            Amount{copy.text("이미 확보된 공간", "Recovered now"), formattedByteCount(0, copy)},
            Amount{copy.text("휴지통 비운 뒤 반영", "After Trash is emptied"), size});
  return vstack({.alignment = Alignment::leading},
                text(copy.text("공간 반영 안내", "What it frees")) | tidewellFont({14, Weight::semibold})
                    | foreground(TidewellDesign::palette(context).ink),
                text(plannedMoveText(preview, copy)),
                firstThatFits(Axis::horizontal, equallyHigh(hstack({.alignment = Alignment::top}, amounts)),
                              vstack({}, amounts)))
         | accessibility({.children = Accessibility::Children::combined});
}

View CleanupPreviewPanel::categories() const {
  const auto& all = preview.categorySummaries;
  if (all.empty())
    return text(
        copy.text("선택 후 카테고리별 미리보기가 표시됩니다.", "Category preview appears after selection."));
  const size_t shownCount = std::min<size_t>(3, all.size());
  std::vector<View> lines;
  for (size_t index = 0; index < shownCount; ++index)
    lines.push_back(text(categoryLine(copy.categoryName(all[index].category), all[index], copy)));
  CleanupPreviewCategorySummary rest;
  for (size_t index = shownCount; index < all.size(); ++index) {
    rest.count += all[index].count;
    rest.bytes += all[index].bytes;
  }
  if (all.size() > shownCount)
    lines.push_back(text(categoryLine(moreCategoriesText(all.size() - shownCount, copy), rest, copy)));
  return vstack({.alignment = Alignment::leading, .spacing = 6}, View(std::move(lines)));
}
