#include <functional>
#include <gmock/gmock.h>

#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "CleanerCore/Insights/DuplicateKeeperRecommendation.h"
#include "CleanerCore/Model/AppCacheContext.h"
#include "CleanerCore/Model/CleaningError.h"
#include "CleanerCore/Model/CleanupCategory.h"
#include "CleanerCore/Safety/CleanupProofCard.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "CleanerCore/Trash/TrashTreeRemover.h"
#include "TidewellUI/Wording/CandidateListGroupingMode.h"
#include "TidewellUI/Wording/CleanupIgnoreDuration.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "TidewellUI/Wording/StoragePermissionWizardStep.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "foundation/FileError.h"

namespace {

const TidewellCopy english = {AppLanguage::english};
const TidewellCopy korean = {AppLanguage::korean};
const TidewellCopy german = {AppLanguage::german};
const TidewellCopy japanese = {AppLanguage::japanese};

using Text = std::function<std::string(const TidewellCopy&)>;

/// Each text once, with sample values.
std::vector<Text> allTexts() {
  std::vector<Text> texts = {&TidewellCopy::cancelOperationTitle,
                             &TidewellCopy::dashboardSubtitle,
                             &TidewellCopy::platformScopeTitle,
                             &TidewellCopy::cleanupControlTitle,
                             &TidewellCopy::languageTitle,
                             &TidewellCopy::redactedExportNote,
                             &TidewellCopy::fullExportNote,
                             &TidewellCopy::scanExportPanelMessage,
                             &TidewellCopy::cleanupHistoryExportPanelMessage,
                             &TidewellCopy::exportFailedTitle,
                             &TidewellCopy::recordIntegrityLimitTitle,
                             &TidewellCopy::recordIntegrityLimitNote,
                             &TidewellCopy::homeAccessExpiredMessage,
                             &TidewellCopy::grantAccessTitle,
                             &TidewellCopy::revokeAccessTitle,
                             &TidewellCopy::selectHomeFolderTitle,
                             &TidewellCopy::selectHomeFolderMessage,
                             &TidewellCopy::deviceFolderSkipNote,
                             &TidewellCopy::deviceFolderNotAllowedMessage,
                             &TidewellCopy::cleanupCandidatesTitle,
                             &TidewellCopy::moveSelectedToTrashTitle,
                             &TidewellCopy::selectAllTitle,
                             &TidewellCopy::clearSelectionTitle,
                             &TidewellCopy::someSelectedTitle,
                             &TidewellCopy::selectVisibleTitle,
                             &TidewellCopy::clearVisibleTitle,
                             &TidewellCopy::deselectHiddenTitle,
                             &TidewellCopy::selectedLabel,
                             &TidewellCopy::candidateFilterPlaceholder,
                             &TidewellCopy::filtersAndGroupingTitle,
                             &TidewellCopy::categoryFilterTitle,
                             &TidewellCopy::safetyFilterTitle,
                             &TidewellCopy::groupingTitle,
                             &TidewellCopy::allCategoriesTitle,
                             &TidewellCopy::allSafetyLevelsTitle,
                             &TidewellCopy::resetFiltersTitle,
                             &TidewellCopy::noMatchingCandidatesTitle,
                             &TidewellCopy::noMatchingCandidatesMessage,
                             &TidewellCopy::showInFinderTitle,
                             &TidewellCopy::ignoreMenuTitle,
                             &TidewellCopy::ignoreListTitle,
                             &TidewellCopy::ignoreListExplanation,
                             &TidewellCopy::ignoreListEmptyText,
                             &TidewellCopy::showAgainTitle,
                             &TidewellCopy::clearIgnoreListTitle,
                             &TidewellCopy::openedParentFolderTitle,
                             &TidewellCopy::couldNotOpenInFinderTitle,
                             &TidewellCopy::okTitle,
                             &TidewellCopy::scanningDefaultLocationsText,
                             &TidewellCopy::preparingScanText,
                             &TidewellCopy::visitingLabel,
                             &TidewellCopy::scanProgressNote,
                             &TidewellCopy::progressLabel,
                             &TidewellCopy::scannedLabel,
                             &TidewellCopy::candidatesLabel,
                             &TidewellCopy::movingToTrashText,
                             &TidewellCopy::movedToTrashTitle,
                             &TidewellCopy::restoringFromTrashText,
                             &TidewellCopy::revealTrashTitle,
                             &TidewellCopy::restoreCompleteTitle,
                             &TidewellCopy::noCleanupCandidatesTitle,
                             &TidewellCopy::noCleanupCandidatesMessage,
                             &TidewellCopy::adjustScopeTitle,
                             &TidewellCopy::permissionSkippedAdvice,
                             &TidewellCopy::reviewSkippedItemsTitle,
                             &TidewellCopy::scanAgainTitle,
                             &TidewellCopy::skippedLabel,
                             &TidewellCopy::trashFirstNote,
                             &TidewellCopy::skipDefaultsNote,
                             &TidewellCopy::moveSelectionConfirmationTitle,
                             &TidewellCopy::cancelTitle,
                             &TidewellCopy::cleanupHistoryTitle,
                             &TidewellCopy::cleanupHistoryEmptyText,
                             &TidewellCopy::cleanupHistoryLoadingText,
                             &TidewellCopy::policyProofCardTitle,
                             &TidewellCopy::dashboardPolicyNote,
                             &TidewellCopy::accessGuidanceTitle,
                             &TidewellCopy::accessGuidanceMessage,
                             &TidewellCopy::copyPathsTitle};
  const auto add = [&](auto member, auto... values) {
    texts.push_back([=](const TidewellCopy& copy) { return (copy.*member)(values...); });
  };
  for (const auto member : {&TidewellCopy::scanExportFailed, &TidewellCopy::cleanupHistorySaveFailed,
                            &TidewellCopy::ignoreListLoadFailed, &TidewellCopy::ignoreListSaveFailed,
                            &TidewellCopy::customFoldersLoadFailed, &TidewellCopy::customFoldersSaveFailed,
                            &TidewellCopy::homeAccessSaveFailed, &TidewellCopy::homeAccessLoadFailed,
                            &TidewellCopy::homeAccessResolveFailed, &TidewellCopy::revealOpenedParentFolder,
                            &TidewellCopy::revealFailed})
    add(member, "~/x");
  for (const std::int64_t count : {1, 2})
    for (const auto member : {&TidewellCopy::foundAcrossItemsText, &TidewellCopy::hiddenSelectedItemsWarning,
                              &TidewellCopy::hiddenCountText, &TidewellCopy::permissionSkippedCount,
                              &TidewellCopy::itemsWillMoveToTrash, &TidewellCopy::itemCountText,
                              &TidewellCopy::notSelectedItemsNotice, &TidewellCopy::skippedItemsNotice,
                              &TidewellCopy::samplePathsText})
      add(member, count);
  for (const auto member : {&TidewellCopy::selectionStateText, &TidewellCopy::visibleSelectionStateText})
    for (const auto& [isPartial, isAll] : {std::pair(true, false), {false, true}, {false, false}})
      add(member, isPartial, isAll);
  for (const std::int64_t number : {0, 1, 2}) {
    add(&TidewellCopy::visibleCountText, number, 2);
    add(&TidewellCopy::selectionSummary, 3, "2 GB", number);
  }
  add(&TidewellCopy::selectionStatusText, false);
  add(&TidewellCopy::percentCompleteText, 30);
  add(&TidewellCopy::moveSelectionConfirmation, 3, "2 GB");
  add(&TidewellCopy::moveConfirmation, "film.mov", "2 GB");
  add(&TidewellCopy::wizardStepTitle, 1, 3);

  for (const auto mode : allCases<CandidateListGroupingMode>()) add(&TidewellCopy::groupingModeTitle, mode);
  for (const auto duration : allCases<CleanupIgnoreDuration>()) {
    add(&TidewellCopy::ignoreDurationTitle, duration);
    add(&TidewellCopy::ignoredItemStatus, duration, std::nullopt);
    add(&TidewellCopy::ignoredItemStatus, duration, Date{8e8});
  }
  for (const auto status : allCases<CleanupAuditChainStatus>())
    add(&TidewellCopy::recordIntegrityText, CleanupAuditChainReport{.status = status});
  for (const auto source : allCases<CleanupAuditSource>()) add(&TidewellCopy::auditSourceName, source);
  for (const auto trigger : allCases<CleanupAuditTrigger>())
    add(&TidewellCopy::auditEntryTitle, CleanupAuditEntry{.trigger = trigger});
  add(&TidewellCopy::auditActionSummary, CleanupAuditEntry{.wasCancelled = true}, "2 GB",
      "Jan 3, 2026, 4:05 PM");
  for (int kind = 0; kind <= static_cast<int>(SkippedItemSafetySummary::Bucket::Kind::other); ++kind) {
    add(&TidewellCopy::skippedBucketTitle, static_cast<SkippedItemSafetySummary::Bucket::Kind>(kind));
    add(&TidewellCopy::skippedBucketExplanation, static_cast<SkippedItemSafetySummary::Bucket::Kind>(kind));
  }
  using namespace StorageScannerSkipReason;
  for (const std::string_view reason : {folderDoesNotExist, scanRootIsNotCandidate, symbolicLinkSkipped,
                                        protectedUserDataPath, containsProtectedUserData, underVersionControl,
                                        recentlyModified, emptyItem, customFolderHoldsDeviceFiles})
    if (korean.skipReasonText(reason) != reason) add(&TidewellCopy::skipReasonText, reason);
  for (const auto category : allCases<CleanupCategory>())
    for (const auto member : {&TidewellCopy::categoryName, &TidewellCopy::categoryDescription,
                              &TidewellCopy::categoryFlagReason, &TidewellCopy::categoryRecommendedAction})
      add(member, category);
  for (const auto state : allCases<CleanupProofRecommendationState>())
    add(&TidewellCopy::policyCheckText, state);
  for (const auto kind : allCases<CleanupProofCheckKind>())
    for (const auto state : allCases<CleanupProofCheckState>())
      add(&TidewellCopy::proofCheckLine, CleanupProofCheck{kind, state});
  for (const auto kind : allCases<StoragePermissionIssueKind>()) {
    add(&TidewellCopy::permissionIssueCountTitle, kind, 3);
    add(&TidewellCopy::permissionIssueGuidance, kind);
  }
  for (const auto role : allCases<StoragePermissionWizardStepRole>()) {
    add(&TidewellCopy::permissionWizardActionTitle, StoragePermissionWizardStep{role});
    add(&TidewellCopy::permissionWizardGuidance, StoragePermissionWizardStep{role});
  }
  for (const auto page :
       {MacCheckDetailPage::customFolders, MacCheckDetailPage::trash, MacCheckDetailPage::systemData})
    add(&TidewellCopy::checkTitle, page);
  for (const auto section : allCases<MacInsightFileSection>()) add(&TidewellCopy::checkTitle, section);
  for (const auto reason : allCases<DuplicateKeeperRecommendationReason>())
    add(&TidewellCopy::keeperReasonPhrase, reason);
  return texts;
}

TEST(TidewellCopy, PutsValuesIntoBothTextsAndTranslatesTheWhole) {
  const auto shown = [](AppLanguage language) {
    return TidewellCopy{language}.text("{1}개 중 {0}개 표시", "{} of {} items shown", 3, 5);
  };
  EXPECT_EQ(shown(AppLanguage::korean), "5개 중 3개 표시");
  EXPECT_EQ(shown(AppLanguage::english), "3 of 5 items shown");
  EXPECT_EQ(shown(AppLanguage::french), translateCopy("3 of 5 items shown", AppLanguage::french));
  EXPECT_NE(shown(AppLanguage::french), shown(AppLanguage::english));
}

}  // namespace

// One changed letter in an English text, and six languages fall back to it.
TEST(TidewellCopy, FindsItsTextsInEveryLanguage) {
  for (const Text& text : allTexts()) {
    const std::string original = text(english);
    if (original == "OK") continue;
    for (const AppLanguage language : allCases<AppLanguage>()) {
      if (language == AppLanguage::english || (language == AppLanguage::german && original == "Downloads"))
        continue;
      EXPECT_NE(text({language}), original) << rawValue(language);
    }
  }
}

TEST(TidewellCopy, CountsOneAsOne) {
  EXPECT_EQ(english.hiddenCountText(1), "1 hidden item");
  EXPECT_EQ(english.hiddenCountText(0), "0 hidden items");
  EXPECT_EQ(english.selectionSummary(3, "2 GB", 1), "3 selected, 2 GB in total, including 1 hidden item");
  EXPECT_EQ(english.selectionSummary(3, "2 GB", -1), "3 selected, 2 GB in total");
  EXPECT_EQ(english.hiddenSelectedItemsWarning(0), "");
  EXPECT_EQ(korean.visibleCountText(1, 3), "3개 중 1개 표시");
}

TEST(TidewellCopy, TellsWhatARunDidWithAllItsNamesTranslated) {
  const CleanupAuditEntry entry = {
      .succeededItemCount = 3, .wasCancelled = true, .trigger = CleanupAuditTrigger::emptyTrash};
  EXPECT_EQ(english.auditActionSummary(entry, "2 GB", "4:05 PM"),
            "Clean, Empty Trash, 4:05 PM, 3 succeeded, 0 failed, 2 GB, cancelled");
  EXPECT_EQ(korean.auditActionSummary(entry, "2GB", "오후 4:05"),
            "정리, 휴지통 비우기, 오후 4:05, 3개 성공, 0개 실패, 2GB, 취소됨");
  EXPECT_EQ(german.auditActionSummary(entry, "2 GB", "16:05"),
            "Bereinigen, Papierkorb leeren, 16:05, 3 erfolgreich, 0 fehlgeschlagen, 2 GB, abgebrochen");
}

TEST(TidewellCopy, LeavesReasonsThatNobodyKnowsAsTheyAre) {
  EXPECT_EQ(korean.skipReasonText("Recently modified"), "최근에 수정되어 건너뜁니다.");
  EXPECT_EQ(korean.skipReasonText("Out of fish"), "Out of fish");
  EXPECT_EQ(german.skipReasonText("Out of fish"), "Out of fish");
}

TEST(TidewellCopy, TellsWhyARunLeftSomethingInTheUsersLanguage) {
  for (int kind = 0; kind < int(CleaningError::moveToTrashUnavailable); ++kind) {  // Nobody meets that one.
    const std::string reason = CleaningError{CleaningError::Kind(kind), Path("/home/a: b")}.message();
    for (const AppLanguage language : allCases<AppLanguage>()) {
      const std::string shown = TidewellCopy{language}.skipReasonText(reason);
      if (language != AppLanguage::english) EXPECT_NE(shown, reason);
      EXPECT_THAT(shown, testing::EndsWith("/home/a: b"));
    }
  }
  for (const auto problem : allCases<TrashRemovalProblem>()) {
    if (problem > TrashRemovalProblem::itemStillPresent) break;  // The system says why.
    for (const AppLanguage language : allCases<AppLanguage>())
      EXPECT_NE(TidewellCopy{language}.skipReasonText(rawValue(problem)), rawValue(problem));
  }
  EXPECT_EQ(TidewellCopy{AppLanguage::french}.skipReasonText(std::string(onlyPartDeleted.text)
                                                             + "Recently modified"),
            "Une partie seulement du dossier a pu être supprimée : "
                + TidewellCopy{AppLanguage::french}.skipReasonText("Recently modified"));
  EXPECT_EQ(TidewellCopy{AppLanguage::french}.skipReasonText(FileError{EACCES}.message()),
            "Autorisation refusée");
  EXPECT_EQ(korean.customFoldersSaveFailed("Selected item is not an accessible folder: /x"),
            "사용자 지정 스캔 폴더를 저장하지 못했습니다: 열 수 있는 폴더가 아닙니다: /x");
}

TEST(TidewellCopy, MentionsOnlyNotesThatSaySomething) {
  TidewellCopy::Candidate candidate = {
      .safety = "Safe", .category = "Logs", .size = "2 GB", .location = "~/x", .appContext = " \n"};
  const std::string basis =
      "Review basis: Safety Safe · Logs · 2 GB · location ~/x. Only selected reviewed items move to Trash.";
  EXPECT_EQ(english.candidateReviewBasis(candidate), basis);
  candidate.guidance = "Quit it.";
  EXPECT_EQ(english.candidateReviewBasis(candidate), basis + " Developer guidance is included for review");
}

TEST(TidewellCopy, JoinsSentencesAsTheLanguageDoes) {
  const TidewellCopy::Candidate candidate = {.name = "N",
                                             .safety = "S",
                                             .category = "C",
                                             .size = "2 GB",
                                             .location = "L",
                                             .reason = "R",
                                             .recommendedAction = "A."};
  EXPECT_EQ(english.candidateDetailText(candidate),
            "Cleanup candidate N. Safety: S. Size: 2 GB. Location: L. Category: C. Reason: R. Recommended "
            "action: A.");
  EXPECT_THAT(japanese.candidateDetailText(candidate), testing::Not(testing::HasSubstr("。 ")));
}

TEST(TidewellCopy, NamesTheAppOfAContainerOnlyWhenItIsThatOfOneApp) {
  AppCacheContext context = {.containerKind = AppCacheContainerKind::appContainer,
                             .containerIdentifier = "com.example.Notes",
                             .possibleBundleIdentifier = "com.example.Notes",
                             .runningState = AppCacheRunningState::running};
  EXPECT_EQ(english.appCacheContextLine(context),
            "App container com.example.Notes · bundle com.example.Notes · Notes is running");
  context.containerKind = AppCacheContainerKind::groupContainer;
  EXPECT_EQ(english.appCacheContextLine(context),
            "Group identifier com.example.Notes · possible matching bundle com.example.Notes · matching app "
            "is running");
  EXPECT_EQ(english.appCacheContextLine(std::nullopt), std::nullopt);
}

TEST(TidewellCopy, GivesTheReasonsForTheCopyToKeepAsOneList) {
  using enum DuplicateKeeperRecommendationReason;
  const DuplicateKeeperRecommendation keeper = {.reasons = {olderModificationDate, preferredLocation}};
  EXPECT_EQ(english.duplicateKeeperReason(keeper), "Keeper recommendation: older copy and preferred folder");
  EXPECT_EQ(korean.duplicateKeeperReason(keeper), "남겨 둘 이유: 더 오래된 파일 및 권장 위치");
  EXPECT_THAT(german.duplicateKeeperReason(keeper), testing::Not(testing::HasSubstr("recommendation")));
}
