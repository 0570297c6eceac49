#include "TidewellUI/Dashboard/Pages/CandidatePage.h"

#include "TidewellUI/Check/MacCheckBundleDetailView.h"
#include "TidewellUI/Dashboard/Pages/DetailPhases.h"
#include "TidewellUI/Dashboard/Pages/RevealNotice.h"
#include "TidewellUI/Dashboard/Pages/WarningsSeen.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Page/CustomFolderPanel.h"
#include "TidewellUI/Page/FolderAccessPanels.h"
#include "TidewellUI/Page/MacCheckBackButton.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Page/PageColumn.h"
#include "TidewellUI/Page/ProgressViews.h"
#include "TidewellUI/Page/ScanEmptyStates.h"
#include "TidewellUI/Review/CustomFoldersPage.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Session/StoragePermissionAdvisor.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "views/Views.h"

namespace {

/// What stands on the page.
MacCheckCandidates candidatesOf(MacDashboard& dashboard, const MacCheckDetailRoute& route) {
  const ScanReport& report = **dashboard.models.cleanerViewModel->report;
  if (const auto* bundle = std::get_if<MacCheckBundle>(&route))
    return dashboard.findings()->candidates(*bundle);
  if (const auto* kind = std::get_if<MacDeviceFileKind>(&route)) return deviceFileCandidates(*kind, report);
  return checkCandidates(report, CleanupCategory::customFolder);
}

/// What a page is made from, and what it does.
class Page {
 public:
  Page(MacDashboard& dashboard, const MacCheckDetailRoute& route, const TidewellCopy& copy)
      : dashboard_(dashboard), route_(route), copy_(copy) {}

  View content() const {
    if (dashboard_.checkFlow->checkPhase() == MacCheckPhase::scanningInsights)
      return belowBackButton(copy_, dashboard_.wayBack(),
                             progress({}, *dashboard_.models.insightsViewModel->scannedPlace));
    return detailPage(cleaner(),
                      {.ready = ReadyToScanEmptyState{copy_, check(), obstacle(FileWork::check)},
                       .scanning = progress(*cleaner().scanProgress, cleaner().scanProgress->currentURL),
                       .found = [&] { return result(); },
                       .onStop = [cleaner = dashboard_.models.cleanerViewModel] { cleaner->cancel(); }},
                      dashboard_, copy_);
  }

 private:
  CleanerViewModel& cleaner() const { return *dashboard_.models.cleanerViewModel; }
  const ScanReport& report() const { return **cleaner().report; }
  std::optional<std::string> obstacle(FileWork wanted) const {
    return dashboard_.models.ongoingWork->obstacleText(wanted, copy_);
  }
  std::function<void()> check() const {
    return [flow = dashboard_.checkFlow] { flow->beginStorageCheck(); };
  }
  /// To the skipped items and their reasons.
  std::function<void()> openRecords() const {
    return [coordinator = dashboard_.models.coordinator] {
      coordinator->select(MacDashboardSection::reviewEvidence);
    };
  }

  /// How far the check is. Its second half has no numbers.
  View progress(std::optional<StorageScanProgress> numbers, std::optional<Path> place) const {
    return ScanProgressView{std::move(numbers), copy_, [models = dashboard_.models] { models.stopScans(); },
                            std::move(place)};
  }
  View result() const;
  View nothingFound() const;
  View choices() const;
  View status() const;

  MacCheckBundleDetailActions actions() const;

  MacDashboard& dashboard_;
  const MacCheckDetailRoute& route_;
  const TidewellCopy& copy_;
};

View Page::result() const {
  const std::int64_t blocked =
      std::ssize(StoragePermissionAdvisor::permissionBlockedItems(report().skippedItems));
  if (report().candidates.empty() && blocked > 0)
    return belowBackButton(copy_, dashboard_.wayBack(),
                           SkippedItemsEmptyState{.skippedCount = blocked,
                                                  .copy = copy_,
                                                  .onReview = openRecords(),
                                                  .onScanAgain = check(),
                                                  .obstacle = obstacle(FileWork::check)});
  if (report().candidates.empty()) return belowBackButton(copy_, dashboard_.wayBack(), nothingFound());
  return vstack(
      {.spacing = 8},
      when(blocked > 0,
           [&] {
             return inPageColumn(PermissionSkippedItemsPanel{.skippedCount = blocked,
                                                             .copy = copy_,
                                                             .onReview = openRecords(),
                                                             .onScanAgain = check(),
                                                             .obstacle = obstacle(FileWork::check)});
           }),
      choices());
}

View Page::nothingFound() const {
  const auto& folders = dashboard_.models.customFolderStore;
  const auto openScope = [&dashboard = dashboard_] {
    dashboard.openSettings(MacSettingsCategory::scanScope);
  };
  return vstack({},
                NoCandidatesEmptyState{.copy = copy_,
                                       .onAdjustScope = openScope,
                                       .onAddFolder =
                                           [folders, copy = copy_, check = check()] {
                                             if (addChosenScanFolders(*folders, copy)) check();
                                           },
                                       .obstacle = obstacle(FileWork::check)},
                when(wordsOf(*folders->lastErrorMessage, copy_),
                     [](const std::string& error) { return MessageLines{{error}}; }));
}

View Page::choices() const {
  if (route_ == MacCheckDetailRoute(MacCheckDetailPage::customFolders))
    return CustomFoldersPage{.report = *cleaner().report,
                             .selectedIDs = *cleaner().selectedIDs,
                             .actions = actions(),
                             .copy = copy_,
                             .obstacle = obstacle(FileWork::move),
                             .status = status()};

  using Facts = MacCheckBundleDetailFacts;
  const auto* kind = std::get_if<MacDeviceFileKind>(&route_);
  Facts facts =
      kind
          ? Facts::of(report(), *kind, *cleaner().deviceBackupDescriptions, *cleaner().selectedIDs, copy_)
          : Facts::of(dashboard_.findings(), std::get<MacCheckBundle>(route_), *cleaner().selectedIDs, copy_);
  facts.obstacle = obstacle(FileWork::move);
  return MacCheckBundleDetailView{std::move(facts), actions(), copy_, status()};
}

View Page::status() const {
  return vstack(
      {.alignment = Alignment::leading},
      MessageLines{dashboard_.models.news(cleaner(), copy_)}
          | notesWarningSeen(dashboard_.models.cleanerViewModel, wordsOf(*cleaner().errorMessage, copy_)),
      RevealNotice{dashboard_.state, copy_});
}

MacCheckBundleDetailActions Page::actions() const {
  const auto cleaner = dashboard_.models.cleanerViewModel;
  // There can be many thousands, and the page is drawn more often than anybody presses something.
  const auto shown = [&dashboard = dashboard_, route = route_] { return candidatesOf(dashboard, route); };
  return {.onBack = dashboard_.wayBack(),
          .onToggleAll =
              [=] {
                std::vector<std::string> ids;
                for (const CleanupCandidate* candidate : shown()) ids.push_back(candidate->id);
                cleaner->toggleSelection(ids);
              },
          .onMove = [=, &moves = dashboard_.moves] { moves.requestMoveToTrash(shown()); },
          .candidate = {.onToggle =
                            [=](const std::string& id) {
                              cleaner->setSelected(id, !cleaner->selectedIDs->contains(id));
                            },
                        .onReveal =
                            [=, &reveals = dashboard_.reveals](const std::string& id) {
                              if (const CleanupCandidate* candidate = cleaner->candidate(id))
                                reveals.reveal(candidate->url);
                            },
                        .ignoreDurations =
                            [=](const std::string& id) {
                              const CleanupCandidate* candidate = cleaner->candidate(id);
                              return candidate ? ignoreDurationOptions(*candidate)
                                               : std::vector<CleanupIgnoreDuration>();
                            },
                        .onIgnore =
                            [=](const std::string& id, CleanupIgnoreDuration duration) {
                              cleaner->ignoreCandidate(id, duration);
                            }}};
}

}  // namespace

View CandidatePage::body(ViewContext& context) const {
  context.observe(*dashboard->models.ongoingWork);
  context.observe(*dashboard->models.latestOutcome);
  context.observe(*dashboard->models.cleanerViewModel);
  context.observe(*dashboard->models.insightsViewModel);
  context.observe(*dashboard->models.customFolderStore);
  context.observe(*dashboard->state);
  return Page(*dashboard, route, copy).content();
}
