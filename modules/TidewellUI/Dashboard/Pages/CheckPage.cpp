#include "TidewellUI/Dashboard/Pages/CheckPage.h"

#include <ranges>

#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/Check/MacCheckAfterMoveView.h"
#include "TidewellUI/Check/MacCheckFindings.h"
#include "TidewellUI/Check/MacCheckResultView.h"
#include "TidewellUI/Check/MacCheckStartView.h"
#include "TidewellUI/Dashboard/MacCheckHistory.h"
#include "TidewellUI/Dashboard/Pages/WarningsSeen.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/MacFullDiskAccessIntroView.h"
#include "TidewellUI/Page/ProgressViews.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "TidewellUI/Trash/MacTrashTexts.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/ReviewTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/Numbers.h"
#include "views/Views.h"

namespace {

/// What the pages of a check are made from, and what they do.
class CheckPages {
 public:
  CheckPages(MacDashboard& dashboard, const TidewellLook& look)
      : dashboard_(dashboard), look_(look), copy_{look.language} {}

  MacCleanColumn column() const {
    MacCleanColumn column = page();
    column.trashLinkNote = trashNoteText(*dashboard_.models.trash->wholeTrash, copy_);
    column.onOpenTrash = open(MacCheckDetailPage::trash);
    column.onOpenSystemData = open(MacCheckDetailPage::systemData);
    return column;
  }
  /// What a store says, if that stands on this page.
  std::optional<std::string> warning() const {
    const MacCheckPhase phase = dashboard_.checkFlow->checkPhase();
    const bool tellsNews = phase == MacCheckPhase::result || phase == MacCheckPhase::afterMove;
    return tellsNews && !cleaner().isMoving() ? wordsOf(*cleaner().errorMessage, copy_) : std::nullopt;
  }

 private:
  MacCleanColumn page() const {
    using Phase = CleanerViewModel::Phase;
    const Phase phase = *cleaner().phase;
    if (phase == Phase::cleaning) return working(copy_.movingToTrashText(), copy_.moveSelectedToTrashTitle());
    if (phase == Phase::restoring)
      return working(copy_.restoringFromTrashText(), copy_.text("되돌리기", "Undo"));
    switch (dashboard_.checkFlow->checkPhase()) {
      case MacCheckPhase::start:
        return start();
      case MacCheckPhase::scanningCleanup:
        return scanning(*cleaner().scanProgress, cleaner().scanProgress->currentURL);
      case MacCheckPhase::scanningInsights:
        return scanning(std::nullopt, *dashboard_.models.insightsViewModel->scannedPlace);
      case MacCheckPhase::result:
        return result();
      case MacCheckPhase::afterMove:
        return afterMove();
    }
    return {};
  }

  CleanerViewModel& cleaner() const { return *dashboard_.models.cleanerViewModel; }
  std::function<void()> open(MacCheckDetailPage page) const {
    return [coordinator = dashboard_.models.coordinator, page] { coordinator->openCheckDetail(page); };
  }
  std::function<void()> beginCheck() const {
    return [flow = dashboard_.checkFlow] { flow->beginStorageCheck(); };
  }
  std::optional<std::string> obstacle(FileWork wanted) const {
    return dashboard_.models.ongoingWork->obstacleText(wanted, copy_);
  }

  MacCleanColumn start() const;
  /// Both halves of a check are one page, on which only the notes change.
  MacCleanColumn scanning(std::optional<StorageScanProgress> progress, std::optional<Path> place) const;
  /// While things are moved or put back, which `pressed` began.
  MacCleanColumn working(const std::string& title, const std::string& pressed) const;
  /// The main button takes the focus, so that a second press doesn't stop what the first one began.
  MacCleanColumn busy(const std::string& title, const std::string& primaryTitle,
                      std::function<void()> stop) const;
  MacCleanColumn result() const;
  MacCleanColumn afterMove() const;
  std::optional<std::string> trendLine() const;
  std::optional<std::string> agentLine() const;
  std::vector<std::string> news() const { return dashboard_.models.news(cleaner(), copy_); }

  MacDashboard& dashboard_;
  TidewellLook look_;
  TidewellCopy copy_;
};

std::optional<std::string> CheckPages::trendLine() const {
  const auto used = dashboard_.state->diskSnapshot->usedBytes(),
             usedBefore = dashboard_.lastCheck().usedBytes;
  if (!used || !usedBefore) return std::nullopt;
  return trendText(*used - *usedBefore, copy_);
}

/// What the agents have left, at the least.
std::optional<std::string> CheckPages::agentLine() const {
  const auto& now = dashboard_.models.now;
  if (!now) return std::nullopt;
  const std::int64_t bytes = saturatingTotal(*now->shelves, [](const MacNowModel::AgentShelf& shelf) {
    return shelf.piles ? shelf.piles->minimumTotalBytes.value_or(0) : 0;
  });
  return agentLineText(bytes > 0 ? std::optional(formattedByteCount(bytes, copy_)) : std::nullopt, true,
                       copy_);
}

MacCleanColumn CheckPages::start() const {
  return MacCheckStartView{
      .facts = {.disk = dashboard_.state->knownDiskSnapshot(),
                .lastCheckDate = dashboard_.lastActivityDate(),
                .trendLine = trendLine(),
                .didLastCheckStop = *cleaner().lastScanWasCancelled,
                .notice = wordsOf(*dashboard_.models.homeAccessBookmarkStore->lastErrorMessage, copy_),
                .agentLine = agentLine(),
                .obstacle = obstacle(FileWork::check)},
      .actions = {.onStart = beginCheck(),
                  .onOpenAgents = [&dashboard = dashboard_] { dashboard.open(MacDashboardSection::agents); }},
      .copy = copy_}
      .column();
}

MacCleanColumn CheckPages::busy(const std::string& title, const std::string& primaryTitle,
                                std::function<void()> stop) const {
  return {.stage = MacCleanStage::checking,
          .card = {.ring = MacCleanRingPlaceholder::scanning,
                   .centre = {.value = title, .accessibilityLabel = title},
                   .primaryTitle = primaryTitle,
                   .isPrimaryEnabled = false,
                   .inheritsFocusAtPrimary = true,
                   .actions = cancelOperationButton(copy_, std::move(stop))},
          .copy = copy_};
}

MacCleanColumn CheckPages::scanning(std::optional<StorageScanProgress> progress,
                                    std::optional<Path> place) const {
  MacCleanColumn column = busy(copy_.text("점검하는 중", "Checking"), copy_.text("점검하는 중…", "Checking…"),
                               [models = dashboard_.models] { models.stopScans(); });
  column.card.primaryPurpose = "check";
  const bool mayAsk =
      dashboard_.checkFlow->checkAccessRequirement() == MacCheckAccessRequirement::fullDiskAccess;
  column.card.notes = group(
      MacCheckScanningDetails{std::move(progress), copy_, std::move(place)}, when(mayAsk, [&] {
        return MacCleanCardNote{copy_.text("macOS가 접근을 물으면 답할 때까지 점검이 기다려요.",
                                           "If macOS asks for access, the check waits until you answer.")};
      }));
  return column;
}

MacCleanColumn CheckPages::working(const std::string& title, const std::string& pressed) const {
  MacCleanColumn column =
      busy(title, pressed, [cleaner = dashboard_.models.cleanerViewModel] { cleaner->cancel(); });
  column.stage = MacCleanStage::quiet;  // Nobody is taking a look.
  column.card.notes =
      when(cleaner().runNote(copy_), [](const std::string& note) { return MacCleanCardNote{note}; });
  column.card.primaryObstacle = title;
  column.card.primaryPurpose = "work";  // The page after this has a main button that deletes.
  return column;
}

MacCleanColumn CheckPages::result() const {
  const auto findings = dashboard_.findings();
  const auto accessSettings = dashboard_.checkFlow->accessSettings();
  const bool lacksAccess =
      accessSettings
      && dashboard_.checkFlow->checkAccessRequirement() == MacCheckAccessRequirement::fullDiskAccess;
  const MacCheckResultView view = {
      .facts = {.projection = findings->projection(*cleaner().selectedIDs),
                .checkedAt = findings->report().scannedAt,
                .news = news(),
                .accessNote = lacksAccess
                                  ? std::optional(copy_.text("전체 디스크 접근을 켜면 더 찾을 수 있어요",
                                                             "Turn on Full Disk Access to find more"))
                                  : std::nullopt,
                .leftOut = dashboard_.leftOut().lines(copy_),
                .obstacle = obstacle(FileWork::move),
                .checkObstacle = obstacle(FileWork::check),
                .returnedBundles = *dashboard_.state->returnedBundles},
      .actions = {.onToggleBundle =
                      [&dashboard = dashboard_](MacCheckBundle bundle) {
                        dashboard.models.cleanerViewModel->toggleGroup(
                            dashboard.findings()->candidates(bundle));
                      },
                  .onLookAtAppCaches = [flow = dashboard_.checkFlow] { flow->startAppCacheLook(); },
                  .onOpenDetail = [coordinator = dashboard_.models.coordinator](
                                      MacCheckDetailRoute route) { coordinator->openCheckDetail(route); },
                  .onMove =
                      [&dashboard = dashboard_] {
                        dashboard.moves.requestMoveToTrash(dashboard.findings()->candidates());
                      },
                  .onCheckAgain = beginCheck(),
                  .onOpenAccessSettings = accessSettings},
      .copy = copy_};
  return view.column();
}

MacCleanColumn CheckPages::afterMove() const {
  using Availability = MacCheckAfterMoveFacts::PurgeAvailability;
  MacDashboardState& state = *dashboard_.state;
  const MacTrashFollowUp& followUp = **state.trashFollowUp;
  const MacTrashBatch::Shared batch = dashboard_.moves.batch();
  const MacTrashModel& trash = *dashboard_.models.trash;

  const auto availability = [&] {
    switch (trash.movedByYou->kind) {
      case MacTrashSizeState::notMeasured:
      case MacTrashSizeState::measuring:
        return Availability::checking;
      case MacTrashSizeState::unreadable:
        return Availability::unreadable;
      case MacTrashSizeState::measured:
        break;
    }
    return batch->deletableCount > 0 ? Availability::available : Availability::nothingToPurge;
  };
  const auto& progress = *trash.purge;
  const bool isPurgingBatch = progress && progress->requestID == followUp.purgeRequestID;

  const MacCheckAfterMoveView view = {
      .facts = {.batch = batch,
                .followUp = followUp,
                .disk = state.knownDiskSnapshot(),
                .undoHint = restoreScopeText(batch->restorableCount, std::ssize(batch->items), copy_),
                .trash = *trash.wholeTrash,
                .purgeAvailability = availability(),
                .purgeProgress =
                    isPurgingBatch ? std::optional(purgeProgressText(*progress, copy_)) : std::nullopt,
                .news = news(),
                .undoObstacle = obstacle(FileWork::restore),
                .purgeObstacle = obstacle(FileWork::purge),
                .checkObstacle = obstacle(FileWork::check)},
      .actions = {.onUndo = [&dashboard = dashboard_] { dashboard.moves.restoreFollowUpItems(); },
                  .onPurge = [&dashboard = dashboard_, look = look_] { dashboard.purges.confirmBatch(look); },
                  .onStopPurge = [trash = dashboard_.models.trash] { trash->stopPurge(); },
                  .onDone = [&dashboard = dashboard_] { dashboard.moves.finishAfterMove(); },
                  .onCheckAgain = beginCheck(),
                  .onOpenTrashInFinder = [batch, &reveals = dashboard_.reveals] { reveals.reveal(*batch); },
                  .onOpenFullDiskAccessSettings = dashboard_.checkFlow->accessSettings()},
      .copy = copy_};
  return view.column();
}

bool needsAccessIntroduction(const MacDashboard& dashboard) {
  return dashboard.checkFlow->checkPhase() == MacCheckPhase::start
         && dashboard.checkFlow->startGate() == MacCheckStartGate::fullDiskAccessIntro;
}

View accessIntroduction(const MacDashboard& dashboard, const TidewellCopy& copy) {
  return MacFullDiskAccessIntroView{
      .copy = copy,
      .onOpenSettings = [flow = dashboard.checkFlow] { flow->openPrivacySettings(); },
      .onSkip = [coordinator = dashboard.models.coordinator] { coordinator->skipFullDiskAccessIntro(); }};
}

}  // namespace

View CheckPage::body(ViewContext& context) const {
  const TidewellLook look = storedLook(context);
  context.observe(*dashboard->models.ongoingWork);
  context.observe(*dashboard->models.latestOutcome);
  context.observe(*dashboard->models.history);
  context.observe(*dashboard->models.cleanerViewModel);
  context.observe(*dashboard->models.insightsViewModel);
  context.observe(*dashboard->models.trash);
  if (dashboard->models.now) context.observe(*dashboard->models.now);
  context.observe(*dashboard->models.homeAccessBookmarkStore);
  context.observe(*dashboard->state);
  if (needsAccessIntroduction(*dashboard)) return accessIntroduction(*dashboard, {look.language});
  const CheckPages pages(*dashboard, look);
  return View(pages.column()) | notesWarningSeen(dashboard->models.cleanerViewModel, pages.warning());
}
