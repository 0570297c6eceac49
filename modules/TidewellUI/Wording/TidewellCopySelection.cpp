#include <fmt/format.h>

#include "TidewellUI/Wording/CandidateListGroupingMode.h"
#include "TidewellUI/Wording/CleanupIgnoreDuration.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "text/DateTexts.h"

// What can be cleaned up: the list, its selection and its filters

std::string TidewellCopy::cleanupCandidatesTitle() const {
  return text("정리할 항목", "Cleanup Candidates");
}

std::string TidewellCopy::moveSelectedToTrashTitle() const {
  return text("선택 항목을 휴지통으로 이동", "Move Selected to Trash");
}

std::string TidewellCopy::selectAllTitle() const {
  return text("전체 선택", "Select All");
}

std::string TidewellCopy::clearSelectionTitle() const {
  return text("선택 해제", "Clear");
}

std::string TidewellCopy::someSelectedTitle() const {
  return text("일부 선택됨", "Some selected");
}

std::string TidewellCopy::selectVisibleTitle() const {
  return text("보이는 항목 선택", "Select Visible");
}

std::string TidewellCopy::clearVisibleTitle() const {
  return text("보이는 항목 선택 해제", "Clear Visible");
}

std::string TidewellCopy::deselectHiddenTitle() const {
  return text("숨겨진 선택 해제", "Deselect Hidden");
}

std::string TidewellCopy::selectedLabel() const {
  return text("선택됨", "Selected");
}

std::string TidewellCopy::candidateFilterPlaceholder() const {
  return text("이름, 경로, 분류로 필터", "Filter by name, path, or category");
}

std::string TidewellCopy::filtersAndGroupingTitle() const {
  return text("필터와 그룹화", "Filters and grouping");
}

std::string TidewellCopy::categoryFilterTitle() const {
  return text("분류", "Category");
}

std::string TidewellCopy::safetyFilterTitle() const {
  return text("안전 등급", "Safety");
}

std::string TidewellCopy::groupingTitle() const {
  return text("그룹", "Group");
}

std::string TidewellCopy::allCategoriesTitle() const {
  return text("모든 분류", "All categories");
}

std::string TidewellCopy::allSafetyLevelsTitle() const {
  return text("모든 안전 등급", "All safety levels");
}

std::string TidewellCopy::resetFiltersTitle() const {
  return text("필터 초기화", "Reset Filters");
}

std::string TidewellCopy::noMatchingCandidatesTitle() const {
  return text("필터와 일치하는 항목 없음", "No matching candidates");
}

std::string TidewellCopy::noMatchingCandidatesMessage() const {
  return text("현재 스캔 결과 안에서 필터를 조정해 검토할 항목을 다시 표시하세요.",
              "Adjust filters to review candidates from the current scan results.");
}

std::string TidewellCopy::selectionStateText(bool isPartial, bool isAll) const {
  if (isPartial) return text("일부 항목 선택됨", "Some items selected");
  if (isAll) return text("모든 항목 선택됨", "All items selected");
  return text("선택된 항목 없음", "No items selected");
}

std::string TidewellCopy::visibleSelectionStateText(bool isPartial, bool isAll) const {
  if (isPartial) return text("보이는 항목 일부 선택됨", "Some visible items selected");
  if (isAll) return text("보이는 항목 모두 선택됨", "All visible items selected");
  return text("보이는 항목이 선택되지 않음", "No visible items selected");
}

std::string TidewellCopy::selectionStatusText(bool isSelected) const {
  return isSelected ? selectedLabel() : text("선택되지 않음", "Not selected");
}

std::string TidewellCopy::groupingModeTitle(CandidateListGroupingMode mode) const {
  switch (mode) {
    case CandidateListGroupingMode::flat:
      return text("그룹 없음", "No grouping");
    case CandidateListGroupingMode::category:
      return text("분류별", "By category");
    case CandidateListGroupingMode::safety:
      return text("안전 등급별", "By safety");
  }
  return {};
}

std::string TidewellCopy::visibleCountText(std::int64_t shown, std::int64_t total) const {
  if (shown == total) return text("총 {}개 항목", "{} items", shown);
  return text("{1}개 중 {0}개 표시", "{} of {} items shown", shown, total);
}

std::string TidewellCopy::selectionSummary(std::int64_t count, std::string_view size,
                                           std::int64_t hidden) const {
  if (hidden < 1) return text("{}개 선택, 모두 {}", "{} selected, {} in total", count, size);
  return text("{1}개 선택, 모두 {2}, 숨겨진 선택 {0}개 포함",
              {"{1} selected, {2} in total, including 1 hidden item",
               "{1} selected, {2} in total, including {0} hidden items"},
              hidden, count, size);
}

std::string TidewellCopy::hiddenSelectedItemsWarning(std::int64_t hidden) const {
  if (hidden < 1) return {};
  return text(
      "현재 필터 때문에 보이지 않는 선택 항목 {}개도 함께 휴지통으로 이동됩니다. 필터를 조정해 "
      "숨겨진 항목을 표시하고 선택 해제하거나, 휴지통으로 이동하기 전 정리를 취소하세요.",
      {"1 hidden selected item is included because of the current filters. Adjust filters to reveal and "
       "deselect hidden items, or cancel cleanup before moving items to Trash.",
       "{} hidden selected items are included because of the current filters. Adjust filters to "
       "reveal and deselect hidden items, or cancel cleanup before moving items to Trash."},
      hidden);
}

std::string TidewellCopy::middleDotJoined(std::string_view first, std::string_view second) const {
  return fmt::format("{} · {}", first, second);
}

// Hiding and revealing

std::string TidewellCopy::showInFinderTitle() const {
  return text("Finder에서 보기", "Show in Finder");
}

std::string TidewellCopy::ignoreMenuTitle() const {
  return text("숨기기", "Snooze/Hide Candidate");
}

std::string TidewellCopy::ignoreListTitle() const {
  return text("숨긴 항목", "Ignore List");
}

std::string TidewellCopy::ignoreListExplanation() const {
  return text(
      "잠시 숨기거나 다시 표시할 때까지 숨긴 항목입니다. 이 목록은 이 기기의 정리 항목 검토 화면에만 "
      "적용되며 파일을 삭제하거나 정리하지 않습니다. 항목을 해제하거나 기간이 지나면 다음 스캔부터 다시 "
      "표시됩니다.",
      "Snoozed or hidden cleanup candidates. This only filters cleanup review surfaces on this device; it "
      "does not delete or clean files. Remove an item or wait for its snooze to expire and it can appear "
      "again on the next scan.");
}

std::string TidewellCopy::ignoreListEmptyText() const {
  return text("숨긴 항목이 없습니다.", "No ignored cleanup candidates.");
}

std::string TidewellCopy::showAgainTitle() const {
  return text("다시 표시", "Show Again");
}

std::string TidewellCopy::clearIgnoreListTitle() const {
  return text("숨긴 항목 목록 비우기", "Clear Ignore List");
}

std::string TidewellCopy::openedParentFolderTitle() const {
  return text("상위 폴더를 열었습니다", "Opened Parent Folder");
}

std::string TidewellCopy::couldNotOpenInFinderTitle() const {
  return text("Finder에서 열 수 없음", "Could Not Open in Finder");
}

std::string TidewellCopy::okTitle() const {
  return text("확인", "OK");
}

std::string TidewellCopy::revealOpenedParentFolder(std::string_view path) const {
  return text("항목이 더 이상 존재하지 않아 상위 폴더를 열었습니다.\n{}",
              "The item no longer exists, so the parent folder was opened.\n{}", path);
}

std::string TidewellCopy::revealFailed(std::string_view path) const {
  return text("Finder에서 이 항목을 열 수 없습니다.\n{}", "Finder could not open this item.\n{}", path);
}

std::string TidewellCopy::hiddenCountText(std::int64_t count) const {
  return text("{}개 숨김", "{} hidden {}", count, itemWord(count));
}

std::string TidewellCopy::ignoreDurationTitle(CleanupIgnoreDuration duration) const {
  switch (duration) {
    case CleanupIgnoreDuration::oneDay:
      return text("하루 동안 숨기기", "Snooze for 1 day");
    case CleanupIgnoreDuration::oneWeek:
      return text("일주일 동안 숨기기", "Snooze for 1 week");
    case CleanupIgnoreDuration::untilShownAgain:
      return text("다시 표시할 때까지 숨기기", "Hide until shown again");
  }
  return {};
}

std::string TidewellCopy::ignoredItemStatus(CleanupIgnoreDuration duration,
                                            std::optional<Date> expiresAt) const {
  if (duration == CleanupIgnoreDuration::untilShownAgain)
    return text("사용자가 다시 표시할 때까지 정리 항목 검토 화면에서 이 기기에서만 숨깁니다.",
                "Locally hidden from cleanup review until you show it again.");
  if (!expiresAt)
    return text("정리 항목 검토 화면에서 임시로 숨깁니다.",
                "Temporarily hidden from cleanup review on this device.");
  const std::string date = DateTexts(rawValue(language)).mediumWithTime(*expiresAt);
  return text("정리 항목 검토 화면에서 {}까지 이 기기에서만 숨깁니다.",
              "Locally hidden from cleanup review until {}.", date);
}
