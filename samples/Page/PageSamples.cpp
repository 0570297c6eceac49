#include "samples/Page/PageSamples.h"

#include "TidewellUI/Animals/MacNowAnimalChooser.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Page/FinderRevealNoticeView.h"
#include "TidewellUI/Page/FolderAccessPanels.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/MacFullDiskAccessIntroView.h"
#include "TidewellUI/Page/ProgressViews.h"
#include "TidewellUI/Page/ScanEmptyStates.h"
#include "TidewellUI/Page/SkippedItems.h"
#include "TidewellUI/Wording/FileWork.h"
#include "samples/Session/SampleCheck.h"
#include "views/Views.h"

namespace {

using Kind = SkippedItemSafetySummary::Bucket::Kind;
using Role = StoragePermissionWizardStepRole;

constexpr auto nothing = [] {};

const StorageScanProgress halfway = {
    .currentURL = SampleCheck::home / ".cache/mozilla/firefox/8k2hd1ls.default/cache2",
    .completedItems = 1'234'567,
    .foundCandidates = 214,
    .skippedItems = 3,
    .fractionCompleted = 0.42};

const std::vector<StoragePermissionWizardStep> steps = {
    {.role = Role::reviewBlockedItems,
     .issueKind = StoragePermissionIssueKind::readOrEnumerateAccess,
     .count = 5,
     .samplePaths = {"/var/log/private", "/home/mina/.cache/root-owned",
                     "/home/mina/.local/share/containers"}},
    {.role = Role::grantSystemAccess},
    {.role = Role::rescan}};

View skippedItems(AppLanguage language) {
  const TidewellCopy copy{language};
  const std::vector<SkippedItem> items = SampleCheck::report().skippedItems;
  const SkippedItemSafetySummary summary = {
      .totalCount = 1'310,
      .buckets = {{Kind::protectedData, 1}, {Kind::recentWork, 12}, {Kind::accessOrMetadata, 1'297}}};
  return vstack({.alignment = Alignment::leading, .spacing = 10},
                SkippedItemsSafetySummaryView{summary, copy},
                SkippedItemsDetailList{.items = items, .copy = copy, .limit = 3});
}

View missingAccess(AppLanguage language) {
  const TidewellCopy copy{language};
  return vstack({.alignment = Alignment::leading, .spacing = 16},
                PermissionSkippedItemsPanel{1'297, copy, nothing, nothing},
                FolderAccessGuidancePanel{.skippedCount = 1'297, .steps = steps, .copy = copy},
                FinderRevealNoticeView{{.title = copy.text("상위 폴더를 열었습니다", "Opened Parent Folder"),
                                        .message = copy.revealOpenedParentFolder("~/Downloads/notes.pdf")},
                                       copy,
                                       nothing},
                vstack({.alignment = Alignment::leading},
                       MacCheckScanningDetails{halfway, copy, halfway.currentURL},
                       MacCheckScanningDetails{.copy = copy, .place = Path("/home/ann/Videos/Holiday.mov")}))
         | padding(8);
}

View firstHalf(const TidewellCopy& copy) {
  return ScanProgressView{halfway, copy, nothing, halfway.currentURL};
}
View secondHalf(const TidewellCopy& copy) {
  return ScanProgressView{{}, copy, nothing, Path("/home/mina/Videos/Holiday.mov")};
}

/// The buttons that choose an animal.
View animals(AppLanguage language) {
  const TidewellCopy copy{language};
  const Binding<MacNowAnimal> elephant([] { return MacNowAnimal::elephant; }, [](MacNowAnimal) {});
  return hstack({.spacing = 16}, MacMainAnimalChooser{copy.text("메인 동물", "Main animal"), elephant, copy},
                MacNowAnimalChooser{symbol(TidewellSymbol::pawprint), "Codex", elephant, copy})
         | padding(8);
}

/// One that fills the pane.
Sample filling(std::string name, std::function<View(TidewellCopy)> content) {
  return {std::move(name), [content](AppLanguage language) { return content({language}) | fill(); },
          Sample::smallPane};
}

}  // namespace

std::vector<Sample> pageSamples() {
  return {{"Skipped items", skippedItems},
          {"Missing access", missingAccess},
          {"Animals", animals},
          filling("Not scanned yet", [](TidewellCopy copy) { return ReadyToScanEmptyState{copy, nothing}; }),
          filling("Home folder not chosen",
                  [](TidewellCopy copy) { return HomeFolderEmptyState{copy, nothing}; }),
          filling("Nothing found",
                  [](TidewellCopy copy) { return NoCandidatesEmptyState{copy, nothing, nothing}; }),
          filling("Nothing readable",
                  [](TidewellCopy copy) { return SkippedItemsEmptyState{12, copy, nothing, nothing}; }),
          filling("Scanning", firstHalf),
          filling("Scanning, second half", secondHalf),
          filling("Moving",
                  [](TidewellCopy copy) {
                    return OperationProgressView{.title = copy.movingToTrashText(),
                                                 .copy = copy,
                                                 .onCancel = nothing,
                                                 .note = awaitedPlaceText(Path("/home/ann/Server"), copy)};
                  }),
          filling("Moving, comparing copies",
                  [](TidewellCopy copy) {
                    return OperationProgressView{.title = copy.movingToTrashText(),
                                                 .copy = copy,
                                                 .onCancel = nothing,
                                                 .place = Path("/home/ann/Videos/Holiday.mov"),
                                                 .note = comparingCopiesText(copy)};
                  }),
          filling("Access introduction",
                  [](TidewellCopy copy) { return MacFullDiskAccessIntroView{copy, nothing, nothing}; })};
}
