#pragma once

#include <cstdint>
#include <fmt/core.h>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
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

/// Puts texts into one language. A text stands where it is shown:
///
///     const TidewellCopy copy{language};
///     text(copy.text("항목 {}개 발견", "{} items found", count))
///
/// Sizes, dates and paths come as finished texts, and a value that has words of its own is translated before
/// it's put in.
///
/// The functions with names of their own hold phrases that are older than their screens. Most of them are
/// shown in one place only, so they are no model: a new one is for what several screens say.
struct TidewellCopy {
  AppLanguage language;

  /// For dates and sizes.
  std::string_view locale() const { return rawValue(language); }
  /// Between the parts of a line: ", ".
  std::string_view listSeparator() const;

  std::string text(std::string_view korean, std::string_view english) const {
    return copyText(korean, english, language);
  }
  /// With values, for which "{}" stands in both; "{1}" in Korean where their order differs.
  template <class... Values>
    requires(sizeof...(Values) > 0)
  std::string text(fmt::format_string<const Values&...> korean, fmt::format_string<const Values&...> english,
                   const Values&... values) const {
    return copySentence(korean, english, fmt::make_format_args(values...), language);
  }

  /// The English text for a single thing, and for any other number.
  template <class... Values>
  struct Counted {
    fmt::format_string<const Values&...> one, other;
  };
  /// With a count, which comes first among the values:
  ///
  ///     copy.text("{}개를 옮겼어요", {"Moved {} item", "Moved {} items"}, count)
  template <class... Values>
  std::string text(fmt::format_string<const std::int64_t&, const Values&...> korean,
                   std::type_identity_t<Counted<std::int64_t, Values...>> english, const std::int64_t& count,
                   const Values&... values) const {
    return copySentence(korean, formForCount(count, english.one, english.other, language),
                        fmt::make_format_args(count, values...), language);
  }

  static constexpr std::string_view appName = "Pebblo";

  // Pages

  std::string cancelOperationTitle() const;
  /// "Choice 1 of 2", for screen readers.
  std::string choiceAccessibilityLabel(std::int64_t position, std::int64_t count) const;
  std::string foundAcrossItemsText(std::int64_t count) const;
  /// The title of a page that shows the details of a check.
  std::string checkTitle(const MacCheckDetailRoute& route) const;
  std::string languageTitle() const;

  // What stands in the place of a size or another measurement

  std::string measuringText() const;
  std::string notMeasuredYetText() const;
  std::string couldNotMeasureText() const;
  std::string couldNotReadText() const;
  std::string noneText() const;

  // Exports

  std::string redactedExportNote() const;
  std::string fullExportNote() const;
  std::string scanExportPanelMessage() const;
  std::string cleanupHistoryExportPanelMessage() const;
  std::string exportFailedTitle() const;
  std::string scanExportFailed(std::string_view error) const;
  std::string cleanupHistorySaveFailed(std::string_view error) const;

  // The links between the records of the history

  std::string recordIntegrityText(const CleanupAuditChainReport& report) const;
  std::string recordIntegrityLimitTitle() const;
  std::string recordIntegrityLimitNote() const;

  // Lists that are kept, and access to folders

  std::string ignoreListLoadFailed(std::string_view error) const;
  std::string ignoreListSaveFailed(std::string_view error) const;
  /// While `Settings::hasUnsavedChanges`.
  std::string changesNotSavedWarning() const;
  std::string customFoldersLoadFailed(std::string_view error) const;
  std::string customFoldersSaveFailed(std::string_view error) const;
  std::string homeAccessSaveFailed(std::string_view error) const;
  std::string homeAccessLoadFailed(std::string_view error) const;
  std::string homeAccessResolveFailed(std::string_view error) const;
  std::string homeAccessExpiredMessage() const;
  std::string revokeAccessTitle() const;
  std::string selectHomeFolderTitle() const;
  std::string selectHomeFolderMessage() const;
  std::string deviceFolderSkipNote() const;
  std::string deviceFolderNotAllowedMessage() const;

  // What can be cleaned up: the list and its selection

  std::string moveSelectedToTrashTitle() const;
  std::string selectAllTitle() const;
  std::string clearSelectionTitle() const;
  std::string selectionSummary(std::int64_t count, std::string_view size, std::int64_t hidden = 0) const;
  std::string middleDotJoined(std::string_view first, std::string_view second) const;

  // Hiding and revealing

  std::string showInFinderTitle() const;
  std::string ignoreMenuTitle() const;
  std::string ignoreListTitle() const;
  std::string ignoreListExplanation() const;
  std::string ignoreListEmptyText() const;
  std::string showAgainTitle() const;
  std::string clearIgnoreListTitle() const;
  std::string openedParentFolderTitle() const;
  std::string couldNotOpenInFinderTitle() const;
  std::string okTitle() const;
  std::string revealOpenedParentFolder(std::string_view path) const;
  std::string revealFailed(std::string_view path) const;
  std::string ignoreDurationTitle(CleanupIgnoreDuration duration) const;
  std::string ignoredItemStatus(CleanupIgnoreDuration duration, std::optional<Date> expiresAt) const;

  // Scanning, moving and restoring

  std::string scanningDefaultLocationsText() const;
  std::string preparingScanText() const;
  std::string visitingLabel() const;
  std::string scannedLabel() const;
  std::string candidatesLabel() const;
  std::string movingToTrashText() const;
  std::string movedToTrashTitle() const;
  std::string restoringFromTrashText() const;
  std::string revealTrashTitle() const;
  std::string restoreCompleteTitle() const;
  std::string noCleanupCandidatesTitle() const;
  std::string noCleanupCandidatesMessage() const;
  std::string adjustScopeTitle() const;
  std::string permissionSkippedCount(std::int64_t count) const;
  std::string permissionSkippedAdvice() const;
  std::string reviewSkippedItemsTitle() const;
  std::string scanAgainTitle() const;
  std::string skippedLabel() const;
  std::string trashFirstNote() const;
  std::string skipDefaultsNote() const;
  std::string itemsWillMoveToTrash(std::int64_t count) const;
  std::string moveSelectionConfirmationTitle() const;
  std::string moveSelectionConfirmation(std::int64_t count, std::string_view size) const;
  /// The same for a single item.
  std::string moveConfirmation(std::string_view name, std::string_view size) const;
  std::string cancelTitle() const;
  /// What screen readers say of something that can be unfolded.
  std::string expansionStateText(bool isExpanded) const;
  std::string noLongerEligibleMessage() const;

  // The history of cleanups

  std::string cleanupHistoryTitle() const;
  std::string cleanupHistoryEmptyText() const;
  std::string cleanupHistoryLoadingText() const;
  /// Why less space may come free than was deleted.
  std::string sharedStorageNote() const;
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
  /// Also for what became of a move or a restore, and of a folder that was to be added. What the system
  /// said comes in its own translation; anything else that isn't known stays as it is.
  std::string skipReasonText(std::string_view reason) const;

  // Categories and safety

  std::string categoryName(CleanupCategory category) const;
  std::string categoryDescription(CleanupCategory category) const;
  std::string categoryFlagReason(CleanupCategory category) const;
  std::string categoryRecommendedAction(CleanupCategory category) const;
  /// The word that rows bear, and that the question before a move quotes.
  std::string safetyName(CleanupSafety safety) const;

  // What stands behind offering a candidate

  std::string policyProofCardTitle() const;
  std::string dashboardPolicyNote() const;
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
  std::string accessGuidanceTitle() const;
  std::string accessGuidanceMessage() const;
  std::string samplePathsText(std::int64_t count) const;
  std::string copyPathsTitle() const;
  std::string pathsClipboardText(const std::vector<std::string>& paths) const;

  // Duplicates

  /// Why this copy is the one to keep.
  std::string duplicateKeeperReason(const DuplicateKeeperRecommendation& recommendation) const;
  std::string keeperReasonPhrase(DuplicateKeeperRecommendationReason reason) const;

  // What no screen shows yet

  std::string dashboardSubtitle() const;
  std::string platformScopeTitle() const;
  std::string cleanupControlTitle() const;
  std::string scanProgressNote() const;
  std::string grantAccessTitle() const;
  std::string cleanupCandidatesTitle() const;
  std::string progressLabel() const;
  std::string percentCompleteText(int percent) const;
  std::string someSelectedTitle() const;
  std::string selectVisibleTitle() const;
  std::string clearVisibleTitle() const;
  std::string deselectHiddenTitle() const;
  std::string selectedLabel() const;
  std::string candidateFilterPlaceholder() const;
  std::string filtersAndGroupingTitle() const;
  std::string categoryFilterTitle() const;
  std::string safetyFilterTitle() const;
  std::string groupingTitle() const;
  std::string allCategoriesTitle() const;
  std::string allSafetyLevelsTitle() const;
  std::string resetFiltersTitle() const;
  std::string noMatchingCandidatesTitle() const;
  std::string noMatchingCandidatesMessage() const;
  std::string selectionStateText(bool isPartial, bool isAll) const;
  std::string visibleSelectionStateText(bool isPartial, bool isAll) const;
  std::string selectionStatusText(bool isSelected) const;
  std::string groupingModeTitle(CandidateListGroupingMode mode) const;
  std::string visibleCountText(std::int64_t shown, std::int64_t total) const;
  /// Empty when nothing that is selected is hidden.
  std::string hiddenSelectedItemsWarning(std::int64_t hidden) const;
  std::string hiddenCountText(std::int64_t count) const;
  std::string examplesText(const std::vector<std::string>& paths) const;

 private:
  /// Behind the counts of an entry, when it was cancelled.
  std::string cancelledText(const CleanupAuditEntry& entry) const;
};
