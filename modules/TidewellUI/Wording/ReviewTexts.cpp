/*
 * Words the counts shown before a cleanup and when its moves are taken back, in the language of
 * the copy passed in.
 */
#include "TidewellUI/Wording/ReviewTexts.h"

#include "CleanerCore/Model/CleanupSelectionPreview.h"

std::string cleanupItemCountText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("{}개 항목", {"{} item", "{} items"}, count);
}

std::string confidenceSummaryText(const CleanupSafetyBreakdown& breakdown, const TidewellCopy& copy) {
  // Binds by position, so the names hold only while the struct declares its counts in this order.
  const auto& [safe, caution, manualReview] = breakdown;
  return copy.text("등급 요약: {}, {}, {}", "Confidence summary: {}, {}, {}",
                   copy.text("안전 {}개", "{} Safe", safe), copy.text("주의 {}개", "{} Caution", caution),
                   copy.text("수동 확인 {}개", "{} Manual Review", manualReview));
}

std::string restoreScopeText(std::int64_t restorable, std::int64_t inTrash, const TidewellCopy& copy) {
  // Comes before the test for one item, so 0 of 1 reads "Only 0 of 1".
  if (restorable < inTrash)
    return copy.text("{1}개 중 {0}개만 되돌릴 수 있어요. 나머지는 휴지통에 남아요.",
                     "Only {} of {} can be restored; the rest stay in the Trash.", restorable, inTrash);
  if (inTrash == 1) return copy.text("옮긴 1개를 제자리로 되돌려요.", "Restores the moved item.");
  return copy.text("옮긴 {}개를 모두 제자리로 되돌려요.", "Restores all {} moved items.", inTrash);
}
