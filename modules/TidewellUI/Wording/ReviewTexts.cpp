#include "TidewellUI/Wording/ReviewTexts.h"

#include "CleanerCore/Model/CleanupSelectionPreview.h"

std::string cleanupItemCountText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("{}개 항목", {"{} item", "{} items"}, count);
}

std::string confidenceSummaryText(const CleanupSafetyBreakdown& breakdown, const TidewellCopy& copy) {
  const auto& [safe, caution, manualReview] = breakdown;
  return copy.text("등급 요약: {}, {}, {}", "Confidence summary: {}, {}, {}",
                   copy.text("안전 {}개", {"{} safe item", "{} safe items"}, safe),
                   copy.text("주의 {}개", {"{} review item", "{} review items"}, caution),
                   copy.text("수동 확인 {}개", {"{} manual item", "{} manual items"}, manualReview));
}

std::string previewLineText(std::string_view summary, const TidewellCopy& copy) {
  return copy.text("미리보기: {}. 정리는 휴지통으로 이동만 수행합니다.",
                   "Preview: {}. Cleanup moves items to Trash only.", summary);
}

std::string restoreScopeText(std::int64_t restorable, std::int64_t inTrash, const TidewellCopy& copy) {
  if (restorable < inTrash)
    return copy.text("{1}개 중 {0}개만 되돌릴 수 있습니다. 나머지는 휴지통에 남습니다.",
                     "Only {} of {} can be restored; the rest stay in the Trash.", restorable, inTrash);
  return copy.text("옮긴 {}개를 모두 제자리로 되돌립니다.",
                   {"Restores the moved item.", "Restores all {} moved items."}, inTrash);
}
