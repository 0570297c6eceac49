#pragma once

#include <cstdint>
#include <fmt/core.h>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "TidewellUI/Language/Translation.h"
#include "TidewellUI/Wording/MacCheckDetailRoute.h"
#include "TidewellUI/Wording/SkippedItemSafetySummary.h"
#include "foundation/Date.h"

struct AppCacheContext;
struct CleanupAuditChainReport;
struct CleanupAuditEntry;
struct CleanupProofCheck;
struct DuplicateKeeperRecommendation;
struct StoragePermissionWizardStep;
enum class CandidateListGroupingMode;
enum class CleanupAuditOperation;
enum class CleanupAuditSource;
enum class CleanupCategory;
enum class CleanupIgnoreDuration;
enum class CleanupProofRecommendationState;
enum class CleanupSafety;
enum class DuplicateKeeperRecommendationReason;
enum class StoragePermissionIssueKind;

/// The words that several screens share, in one language:
///
///     const TidewellCopy copy{language};
///     text(copy.selectionSummary(selected.size(), size))
///
/// Sizes, dates and paths come as finished texts. Words that only one screen has stand beside it:
///
///     copy.text("항목 {}개 발견", "found across {} items", count)
///
/// The sentence is put together first and translated whole. A value that has words of its own is translated
/// before it's put in.
struct TidewellCopy {
  AppLanguage language;

  std::string text(std::string_view korean, std::string_view english) const {
    return copyText(korean, english, language);
  }
  /// With values, for which "{}" stands in both; "{1}" where their order differs.
  template <class... Values>
  requires(sizeof...(Values) > 0) std::string
      text(fmt::format_string<const Values&...> korean, fmt::format_string<const Values&...> english,
           const Values&... values)
  const { return composed(korean, english, fmt::make_format_args(values...)); }

  static constexpr std::string_view appName = "Pebblo";

  // Pages

  std::string cancelOperationTitle() const { return text("작업 취소", "Cancel Operation"); }
  std::string dashboardSubtitle() const {
    return text("재생성 가능한 캐시, 로그, 개발자 산출물을 안전하게 검토한 뒤 휴지통으로 이동합니다.",
                "Safely review regenerable cache, log, and developer artifacts before moving them to Trash.");
  }
  std::string platformScopeTitle() const { return text("플랫폼별 동작 범위", "Platform scope"); }
  std::string cleanupControlTitle() const { return text("정리 요약", "Cleanup Control"); }
  std::string foundAcrossItemsText(std::int64_t count) const;
  /// The title of a page that shows the details of a check.
  std::string checkTitle(const MacCheckDetailRoute& route) const;
  std::string languageTitle() const;

  // Exports

  std::string redactedExportNote() const {
    return text(
        "익명화 내보내기는 로컬 경로, 파일 이름, 경로 기반 ID를 토큰으로 바꿉니다. 완전한 익명성을 보장하지 "
        "않으므로 공유 전 파일을 검토하세요.",
        "Redacted exports replace local paths, file names, and path-based IDs with tokens. This is not a "
        "guarantee of anonymity; review the file before sharing.");
  }
  std::string fullExportNote() const {
    return text(
        "전체 내보내기는 로컬 경로, 파일 이름, 저장된 기록 세부 정보를 포함할 수 있습니다. 기기 안에서 "
        "검토하거나 의도적으로 공유해야 할 때만 사용하세요.",
        "Full exports may include local paths, file names, and retained history details. Use them only when "
        "you intend to review locally or share those details.");
  }
  std::string scanExportPanelMessage() const {
    return text("Pebblo 스캔 결과를 저장할 위치를 선택하세요.",
                "Choose where to save the Pebblo scan result export.");
  }
  std::string cleanupHistoryExportPanelMessage() const {
    return text("Pebblo 정리 기록을 저장할 위치를 선택하세요.",
                "Choose where to save the Pebblo cleanup history export.");
  }
  std::string exportFailedTitle() const { return text("내보내기 실패", "Export Failed"); }
  std::string scanExportFailed(std::string_view error) const;
  std::string cleanupHistorySaveFailed(std::string_view error) const;

  // The links between the records of the history

  std::string recordIntegrityText(const CleanupAuditChainReport& report) const;
  std::string recordIntegrityLimitTitle() const {
    return text("검증 방식과 한계", "What this checks and what it misses");
  }
  std::string recordIntegrityLimitNote() const {
    return text(
        "연결 정보를 지운 기록도 이렇게 보여, 그 자리에서 고치거나 뺀 기록은 드러나지 않고 예전 기록과 "
        "구분되지 않습니다.",
        "Records whose link information was deleted look the same, so an edit or removal there does not show "
        "up and cannot be told apart from older records.");
  }

  // Lists that are kept, and access to folders

  std::string ignoreListLoadFailed(std::string_view error) const;
  std::string ignoreListSaveFailed(std::string_view error) const;
  std::string customFoldersLoadFailed(std::string_view error) const;
  std::string customFoldersSaveFailed(std::string_view error) const;
  std::string homeAccessSaveFailed(std::string_view error) const;
  std::string homeAccessLoadFailed(std::string_view error) const;
  std::string homeAccessResolveFailed(std::string_view error) const;
  std::string homeAccessExpiredMessage() const {
    return text("홈 폴더 접근 권한이 만료되어 자동 해제됐습니다. 다시 허용하세요.",
                "Home folder access bookmark expired and was cleared. Grant access again.");
  }
  std::string grantAccessTitle() const { return text("접근 권한 허용", "Grant Access"); }
  std::string revokeAccessTitle() const { return text("접근 권한 해제", "Revoke Access"); }
  std::string selectHomeFolderTitle() const { return text("홈 폴더 선택", "Select Home Folder"); }
  std::string selectHomeFolderMessage() const {
    return text("Pebblo이 사용자의 캐시와 로그를 확인할 수 있도록 홈 폴더 또는 Library 폴더를 선택하세요.",
                "Select your home folder (or ~/Library) so Pebblo can scan user caches and logs.");
  }
  std::string deviceFolderSkipNote() const {
    return text("기기 파일 폴더라 점검하지 않아요.", "This is a device file folder, so the check skips it.");
  }
  std::string deviceFolderNotAllowedMessage() const {
    return text("기기 백업·업데이트 파일 폴더는 사용자 지정 폴더로 더할 수 없어요.",
                "Device backup and update folders can’t be added as custom folders.");
  }

  // What can be cleaned up: the list, its selection and its filters

  std::string cleanupCandidatesTitle() const { return text("정리할 항목", "Cleanup Candidates"); }
  std::string moveSelectedToTrashTitle() const {
    return text("선택 항목을 휴지통으로 이동", "Move Selected to Trash");
  }
  std::string selectAllTitle() const { return text("전체 선택", "Select All"); }
  std::string clearSelectionTitle() const { return text("선택 해제", "Clear"); }
  std::string someSelectedTitle() const { return text("일부 선택됨", "Some selected"); }
  std::string selectVisibleTitle() const { return text("보이는 항목 선택", "Select Visible"); }
  std::string clearVisibleTitle() const { return text("보이는 항목 선택 해제", "Clear Visible"); }
  std::string deselectHiddenTitle() const { return text("숨겨진 선택 해제", "Deselect Hidden"); }
  std::string selectedLabel() const { return text("선택됨", "Selected"); }
  std::string candidateFilterPlaceholder() const {
    return text("이름, 경로, 분류로 필터", "Filter by name, path, or category");
  }
  std::string filtersAndGroupingTitle() const { return text("필터와 그룹화", "Filters and grouping"); }
  std::string categoryFilterTitle() const { return text("분류", "Category"); }
  std::string safetyFilterTitle() const { return text("안전 등급", "Safety"); }
  std::string groupingTitle() const { return text("그룹", "Group"); }
  std::string allCategoriesTitle() const { return text("모든 분류", "All categories"); }
  std::string allSafetyLevelsTitle() const { return text("모든 안전 등급", "All safety levels"); }
  std::string resetFiltersTitle() const { return text("필터 초기화", "Reset Filters"); }
  std::string noMatchingCandidatesTitle() const {
    return text("필터와 일치하는 항목 없음", "No matching candidates");
  }
  std::string noMatchingCandidatesMessage() const {
    return text("현재 스캔 결과 안에서 필터를 조정해 검토할 항목을 다시 표시하세요.",
                "Adjust filters to review candidates from the current scan results.");
  }
  std::string selectionStateText(bool isPartial, bool isAll) const;
  std::string visibleSelectionStateText(bool isPartial, bool isAll) const;
  std::string selectionStatusText(bool isSelected) const;
  std::string groupingModeTitle(CandidateListGroupingMode mode) const;
  std::string visibleCountText(std::int64_t shown, std::int64_t total) const;
  std::string selectionSummary(std::int64_t count, std::string_view size, std::int64_t hidden = 0) const;
  /// Empty when nothing that is selected is hidden.
  std::string hiddenSelectedItemsWarning(std::int64_t hidden) const;
  std::string middleDotJoined(std::string_view first, std::string_view second) const;

  // Hiding and revealing

  std::string showInFinderTitle() const { return text("Finder에서 보기", "Show in Finder"); }
  std::string ignoreMenuTitle() const { return text("숨기기", "Snooze/Hide Candidate"); }
  std::string ignoreListTitle() const { return text("숨긴 항목", "Ignore List"); }
  std::string ignoreListExplanation() const {
    return text(
        "잠시 숨기거나 다시 표시할 때까지 숨긴 항목입니다. 이 목록은 이 기기의 정리 항목 검토 화면에만 "
        "적용되며 파일을 삭제하거나 정리하지 않습니다. 항목을 해제하거나 기간이 지나면 다음 스캔부터 다시 "
        "표시됩니다.",
        "Snoozed or hidden cleanup candidates. This only filters cleanup review surfaces on this device; it "
        "does not delete or clean files. Remove an item or wait for its snooze to expire and it can appear "
        "again on the next scan.");
  }
  std::string ignoreListEmptyText() const {
    return text("숨긴 항목이 없습니다.", "No ignored cleanup candidates.");
  }
  std::string showAgainTitle() const { return text("다시 표시", "Show Again"); }
  std::string clearIgnoreListTitle() const { return text("숨긴 항목 목록 비우기", "Clear Ignore List"); }
  std::string openedParentFolderTitle() const {
    return text("상위 폴더를 열었습니다", "Opened Parent Folder");
  }
  std::string couldNotOpenInFinderTitle() const {
    return text("Finder에서 열 수 없음", "Could Not Open in Finder");
  }
  std::string okTitle() const { return text("확인", "OK"); }
  std::string revealOpenedParentFolder(std::string_view path) const;
  std::string revealFailed(std::string_view path) const;
  std::string hiddenCountText(std::int64_t count) const;
  std::string ignoreDurationTitle(CleanupIgnoreDuration duration) const;
  std::string ignoredItemStatus(CleanupIgnoreDuration duration, std::optional<Date> expiresAt) const;

  // Scanning, moving and restoring

  std::string scanningDefaultLocationsText() const {
    return text("안전한 기본 위치를 스캔하는 중…", "Scanning safe default locations…");
  }
  std::string preparingScanText() const { return text("스캔 준비 중", "Preparing scan"); }
  std::string visitingLabel() const { return text("스캔 중", "Visiting"); }
  std::string scanProgressNote() const {
    return text(
        "큰 폴더는 시간이 걸릴 수 있습니다. 취소하면 현재 스캔만 중단됩니다. 파일은 정리되지 않고, 진행 "
        "중이던 결과도 적용되지 않습니다.",
        "Large folders can take time. Cancel stops only the current scan; no files are cleaned, and partial "
        "scan results are not applied.");
  }
  std::string progressLabel() const { return text("진행률", "Progress"); }
  std::string scannedLabel() const { return text("스캔 항목", "Scanned"); }
  std::string candidatesLabel() const { return text("찾은 항목", "Candidates"); }
  std::string percentCompleteText(int percent) const;
  std::string movingToTrashText() const {
    return text("선택 항목을 휴지통으로 이동하는 중…", "Moving selected items to Trash…");
  }
  std::string movedToTrashTitle() const { return text("휴지통으로 이동 완료", "Moved to Trash"); }
  std::string restoringFromTrashText() const {
    return text("휴지통에서 항목을 되돌리는 중…", "Restoring items from Trash…");
  }
  std::string revealTrashTitle() const { return text("휴지통 위치 보기", "Reveal Trash"); }
  std::string restoreCompleteTitle() const { return text("복원 완료", "Restore complete"); }
  std::string noCleanupCandidatesTitle() const { return text("정리할 항목 없음", "No cleanup candidates"); }
  std::string noCleanupCandidatesMessage() const {
    return text("안전한 기본 위치가 비어 있거나 최근 수정된 항목은 건너뛰었습니다.",
                "The safe default locations are empty or recently modified items were skipped.");
  }
  std::string adjustScopeTitle() const { return text("범위 조정", "Adjust Scope"); }
  std::string permissionSkippedCount(std::int64_t count) const;
  std::string permissionSkippedAdvice() const {
    return text(
        "건너뛴 경로와 이유는 기록에서 확인할 수 있습니다. 시스템 설정에서 필요한 권한을 직접 조정한 뒤 다시 "
        "스캔하세요.",
        "Review the skipped paths and reasons in Records. Adjust the needed access yourself in System "
        "Settings, then scan again.");
  }
  std::string reviewSkippedItemsTitle() const { return text("건너뛴 항목 검토", "Review Skipped Items"); }
  std::string scanAgainTitle() const { return text("다시 스캔", "Scan Again"); }
  std::string skippedLabel() const { return text("건너뜀", "Skipped"); }
  std::string trashFirstNote() const {
    return text("이 Mac에서 직접 시작한 정리는 영구 삭제가 아니라 휴지통 이동을 기본으로 합니다.",
                "Cleanup you start on this Mac moves files to Trash, not permanent delete.");
  }
  std::string skipDefaultsNote() const {
    return text("최근 수정 항목과 심볼릭 링크는 기본적으로 건너뜁니다.",
                "Recent items and symbolic links are skipped by default.");
  }
  std::string itemsWillMoveToTrash(std::int64_t count) const;
  std::string moveSelectionConfirmationTitle() const {
    return text("선택 항목을 휴지통으로 이동할까요?", "Move selected items to Trash?");
  }
  std::string moveSelectionConfirmation(std::int64_t count, std::string_view size) const;
  std::string cancelTitle() const { return text("취소", "Cancel"); }
  std::string restoreResultText(std::int64_t restored, std::int64_t failed) const;
  std::string cleanPartialFailureMessage() const {
    return text("일부 항목을 정리하지 못했습니다. 결과 세부사항을 확인하세요.",
                "Some items could not be cleaned. Review the result details.");
  }
  std::string cleanCancelledMessage() const {
    return text(
        "정리가 취소되었습니다. 이미 휴지통으로 이동한 항목은 기록에 남고 목록에서 제거되며, 남은 항목은 "
        "계속 검토할 수 있습니다.",
        "Cleaning was cancelled. Items already moved to Trash stay recorded and are removed from the list; "
        "remaining candidates stay available for review.");
  }
  std::string restorePartialFailureMessage() const {
    return text("일부 항목을 휴지통에서 되돌리지 못했습니다. 결과 세부사항을 확인하세요.",
                "Some items could not be restored from Trash. Review the result details.");
  }
  std::string restoreCancelledMessage() const {
    return text(
        "복원이 취소되었습니다. 이미 복원된 항목이 있다면 정리 목록에 다시 추가되며, 남은 기록 항목은 "
        "가능하면 나중에 다시 시도할 수 있습니다.",
        "Restore was cancelled. Any items already restored are added back to candidates; remaining recorded "
        "items can be tried again later when possible.");
  }

  // The history of cleanups

  std::string cleanupHistoryTitle() const { return text("정리 기록", "Cleanup History"); }
  std::string cleanupHistoryEmptyText() const {
    return text("아직 기록된 정리 작업이 없습니다.", "No cleanup activity has been recorded yet.");
  }
  std::string cleanupHistoryLoadingText() const {
    return text("정리 기록을 불러오는 중…", "Loading cleanup history…");
  }
  std::string auditOperationName(CleanupAuditOperation operation) const;
  std::string auditSourceName(CleanupAuditSource source) const;
  /// What an entry tells of.
  std::string auditEntryTitle(const CleanupAuditEntry& entry) const;
  std::string resultCountsText(const CleanupAuditEntry& entry, std::string_view size) const;
  std::string auditActionSummary(const CleanupAuditEntry& entry, std::string_view size,
                                 std::string_view time) const;

  // What a scan has skipped

  std::string itemCountText(std::int64_t count) const;
  std::string notSelectedItemsNotice(std::int64_t count) const;
  std::string skippedItemsNotice(std::int64_t count) const;
  std::string skippedBucketTitle(SkippedItemSafetySummary::Bucket::Kind kind) const;
  std::string skippedBucketExplanation(SkippedItemSafetySummary::Bucket::Kind kind) const;
  /// A reason that isn't known, such as what the system said, stays as it is.
  std::string skipReasonText(std::string_view reason) const;

  // Categories and safety

  std::string categoryName(CleanupCategory category) const;
  std::string categoryDescription(CleanupCategory category) const;
  std::string categoryFlagReason(CleanupCategory category) const;
  std::string categoryRecommendedAction(CleanupCategory category) const;
  /// In English for all languages but Korean.
  std::string safetyName(CleanupSafety safety) const;

  // What stands behind offering a candidate

  std::string policyProofCardTitle() const { return text("정책 증명 카드", "Policy Proof Card"); }
  std::string dashboardPolicyNote() const {
    return text(
        "macOS 대시보드는 선택·검토한 항목을 휴지통 우선으로 정리하며, 이동 전 정책을 다시 검증합니다.",
        "This macOS dashboard uses Trash-first cleanup for selected reviewed items; Pebblo revalidates "
        "policy again before moving anything.");
  }
  std::string policyCheckText(CleanupProofRecommendationState state) const;
  std::string proofCheckLine(const CleanupProofCheck& check) const;

  /// What a row tells of a candidate, in the words of the row.
  struct Candidate {
    std::string name = {};
    std::string safety = {};
    std::string category = {};
    std::string size = {};
    std::string location = {};
    std::string reason = {};
    std::string recommendedAction = {};
    std::optional<std::string> appContext = {};
    std::optional<std::string> guidance = {};
  };
  /// `location` is the folder that holds the candidate.
  std::string candidateReviewBasis(const Candidate& candidate) const;
  std::string candidateDetailText(const Candidate& candidate) const;
  std::optional<std::string> appCacheContextLine(const std::optional<AppCacheContext>& context) const;

  // What to do about missing access

  std::string permissionIssueCountTitle(StoragePermissionIssueKind kind, std::int64_t count) const;
  std::string permissionIssueGuidance(StoragePermissionIssueKind kind) const;
  std::string permissionWizardActionTitle(const StoragePermissionWizardStep& step) const;
  std::string permissionWizardGuidance(const StoragePermissionWizardStep& step) const;
  std::string wizardStepTitle(int step, int total) const;
  std::string accessGuidanceTitle() const { return text("권한 해결 단계", "Access Guidance"); }
  std::string accessGuidanceMessage() const {
    return text(
        "권한은 직접 허용해야 합니다. 읽지 못한 경로를 확인하고, 필요한 macOS 권한 또는 폴더 접근을 허용한 "
        "뒤 다시 스캔하세요.",
        "Review skipped paths, update the needed macOS permission or folder bookmark yourself, then scan "
        "again. Pebblo cannot grant access automatically.");
  }
  std::string samplePathsText(std::int64_t count) const;
  std::string examplesText(const std::vector<std::string>& paths) const;
  std::string copyPathsTitle() const { return text("경로 복사", "Copy paths"); }
  std::string pathsClipboardText(const std::vector<std::string>& paths) const;

  // Duplicates

  /// Why this copy is the one to keep.
  std::string duplicateKeeperReason(const DuplicateKeeperRecommendation& recommendation) const;
  std::string keeperReasonPhrase(DuplicateKeeperRecommendationReason reason) const;

 private:
  std::string composed(fmt::string_view korean, fmt::string_view english, fmt::format_args values) const;
  /// How many items an entry handled, behind `start`.
  std::string outcomeText(std::string_view start, const CleanupAuditEntry& entry,
                          std::string_view size) const;
};
