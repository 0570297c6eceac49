#include <fmt/format.h>

#include "TidewellUI/Wording/CleanupIgnoreDuration.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "text/DateTexts.h"

// What can be cleaned up: the list and its selection

std::string TidewellCopy::moveSelectedToTrashTitle() const {
  return text("선택 항목을 휴지통으로 이동", "Move Selected to Trash");
}

std::string TidewellCopy::selectAllTitle() const {
  return text("전체 선택", "Select All");
}

std::string TidewellCopy::clearSelectionTitle() const {
  return text("선택 해제", "Deselect All");
}

std::string TidewellCopy::selectionStateText(bool isPartial, bool isAll) const {
  if (isPartial) return text("일부 항목 선택됨", "Some items selected");
  if (isAll) return text("모든 항목 선택됨", "All items selected");
  return text("선택된 항목 없음", "No items selected");
}

std::string TidewellCopy::selectionSummary(std::int64_t count, std::string_view size,
                                           std::int64_t hidden) const {
  if (hidden < 1) return text("{}개 선택, 모두 {}", "{} selected, {} in total", count, size);
  if (hidden == 1)
    return text("{}개 선택, 모두 {}, 숨겨진 선택 1개 포함",
                "{} selected, {} in total, including 1 hidden item", count, size);
  return text("{}개 선택, 모두 {}, 숨겨진 선택 {}개 포함",
              "{} selected, {} in total, including {} hidden items", count, size, hidden);
}

std::string TidewellCopy::middleDotJoined(std::string_view first, std::string_view second) const {
  return fmt::format("{} · {}", first, second);
}

// Hiding and revealing

std::string TidewellCopy::showInFinderTitle() const {
  return text("파일 관리자에서 보기", "Show in Files");
}

std::string TidewellCopy::ignoreMenuTitle() const {
  return text("숨기기", "Hide");
}

std::string TidewellCopy::ignoreListTitle() const {
  return text("숨긴 항목", "Hidden Items");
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
  return text("숨긴 항목이 없습니다.", "No hidden cleanup candidates.");
}

std::string TidewellCopy::showAgainTitle() const {
  return text("다시 표시", "Show Again");
}

std::string TidewellCopy::clearIgnoreListTitle() const {
  return text("숨긴 항목 목록 비우기", "Show All Again");
}

std::string TidewellCopy::openedParentFolderTitle() const {
  return text("상위 폴더를 열었습니다", "Opened Parent Folder");
}

std::string TidewellCopy::couldNotOpenInFinderTitle() const {
  return text("파일 관리자에서 열 수 없음", "Could Not Open in Files");
}

std::string TidewellCopy::okTitle() const {
  return text("확인", "OK");
}

std::string TidewellCopy::revealOpenedParentFolder(std::string_view path) const {
  return text("항목이 더 이상 존재하지 않아 상위 폴더를 열었습니다.\n{}",
              "The item no longer exists, so the parent folder was opened.\n{}", path);
}

std::string TidewellCopy::revealFailed(std::string_view path) const {
  return text("파일 관리자에서 이 항목을 열 수 없습니다.\n{}",
              "The file manager could not open this item.\n{}", path);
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
