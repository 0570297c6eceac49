#include <fmt/format.h>

#include "TidewellUI/Wording/CandidateListGroupingMode.h"
#include "TidewellUI/Wording/TidewellCopy.h"

// Texts that no screen shows yet: filters and groups of candidates, and the figures of a running scan.
// Nothing calls them, so no program holds this file.

std::string TidewellCopy::dashboardSubtitle() const {
  return text("재생성 가능한 캐시, 로그, 개발자 산출물을 안전하게 검토한 뒤 휴지통으로 이동합니다.",
              "Safely review regenerable cache, log, and developer artifacts before moving them to Trash.");
}

std::string TidewellCopy::platformScopeTitle() const {
  return text("플랫폼별 동작 범위", "Platform scope");
}

std::string TidewellCopy::cleanupControlTitle() const {
  return text("정리 요약", "Cleanup Control");
}

std::string TidewellCopy::scanProgressNote() const {
  return text(
      "큰 폴더는 시간이 걸릴 수 있습니다. 취소하면 현재 스캔만 중단됩니다. 파일은 정리되지 않고, 진행 "
      "중이던 결과도 적용되지 않습니다.",
      "Large folders can take time. Cancel stops only the current scan; no files are cleaned, and partial "
      "scan results are not applied.");
}

std::string TidewellCopy::grantAccessTitle() const {
  return text("접근 권한 허용", "Grant Access");
}

std::string TidewellCopy::cleanupCandidatesTitle() const {
  return text("정리할 항목", "Cleanup Candidates");
}

std::string TidewellCopy::progressLabel() const {
  return text("진행률", "Progress");
}

std::string TidewellCopy::percentCompleteText(int percent) const {
  return text("{}% 진행", "{}% complete", percent);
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
  if (shown == total) return text("총 {}개 항목", {"{} item", "{} items"}, shown);
  return text("{1}개 중 {0}개 표시", "{} of {} items shown", shown, total);
}

std::string TidewellCopy::hiddenSelectedItemsWarning(std::int64_t hidden) const {
  if (hidden < 1) return {};
  return text(
      "현재 필터 때문에 보이지 않는 선택 항목 {}개도 함께 휴지통으로 이동됩니다. 필터를 조정해 "
      "숨겨진 항목을 표시하고 선택 해제하거나, 휴지통으로 이동하기 전 정리를 취소하세요.",
      {"{} hidden selected item is included because of the current filters. Adjust filters to reveal and "
       "deselect hidden items, or cancel cleanup before moving items to Trash.",
       "{} hidden selected items are included because of the current filters. Adjust filters to "
       "reveal and deselect hidden items, or cancel cleanup before moving items to Trash."},
      hidden);
}

std::string TidewellCopy::hiddenCountText(std::int64_t count) const {
  return text("{}개 숨김", {"{} hidden item", "{} hidden items"}, count);
}

std::string TidewellCopy::examplesText(const std::vector<std::string>& paths) const {
  const std::string list = fmt::format("{}", fmt::join(paths, " · "));
  return text("예: {}", "Examples: {}", list);
}

std::string TidewellCopy::notSelectedItemsNotice(std::int64_t count) const {
  return text(
      "{}개 항목은 정리 대상으로 선택되지 않았습니다. 보호 경로, 최근 작업, 링크, "
      "접근/메타데이터 문제, 스캔 예산 초과를 먼저 이유별로 확인하세요.",
      {"{} item was not selected for cleanup. Review the safety reason before changing "
       "permissions, moving files, or rescanning.",
       "{} items were not selected for cleanup. Review the safety reasons "
       "before changing permissions, moving files, or rescanning."},
      count);
}
