#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/AutoClean/MacLoginItemModel.h"
#include "TidewellUI/Dashboard/OutcomeNews.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/MenuBar/MacMainAnimalBundleIcon.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/MacOtherAppDataConsent.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Session/TidewellLaunchScanProbe.h"
#include "TidewellUI/SystemData/MacSystemDataModel.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "desktop/SuddenTermination.h"
#include "foundation/Log.h"

namespace {

/// Nothing where there is no daily cleanup.
std::shared_ptr<MacAutoCleanSettingsModel> autoCleanModel(const CleanupAuditStore& history) {
  constexpr Log log("AutoCleanScheduler");
  if (TidewellLaunchScanProbe::configuration()) {
    log.error("auto-clean not configured: launch scan probe requested");
    return nullptr;
  }
  const auto store = AutoCleanStore::applicationSupport();
  if (!store) {
    log.error("auto-clean not configured: application support directory unavailable");
    return nullptr;
  }
  const auto notices = NoticeStorage::defaultDirectory().transform(
      [](const Path& folder) { return NoticeStorage{.directory = folder}; });
  return std::make_shared<MacAutoCleanSettingsModel>(
      AutoCleanRunner{.store = *store, .noticeStorage = notices, .auditStore = history});
}

}  // namespace

MacCleanerDashboardDependencies MacCleanerDashboardDependencies::live(bool isDeveloperID) {
  const auto guard = [] { return MacAutoCleanRunGuard(SuddenTermination::setAllowed); };
  const CleanupAuditStore auditStore = CleanupAuditStore(CleanupAuditStore::defaultFileURL());
  const std::optional<ManualTrashLedgerStore> ledger = ManualTrashLedgerStore::standard();
  const auto history = std::make_shared<CleanupHistory>(
      auditStore,
      ledger.transform([](const ManualTrashLedgerStore& store) { return ManualTrashLedgerRecorder(store); }));
  const auto coordinator = std::make_shared<MacDashboardCoordinator>();
  const auto ongoingWork = std::make_shared<OngoingFileWork>();
  const auto latestOutcome = std::make_shared<LatestOutcome>(coordinator);
  const ManualCleanupModel::Shared shared = {history, ongoingWork, latestOutcome};

  const auto cleaner = std::make_shared<CleanerViewModel>(TidewellRuntimeDependencies::live(), shared,
                                                          std::make_shared<CleanupIgnoreStore>(), guard());
  const auto insights =
      std::make_shared<MacInsightsViewModel>(TidewellRuntimeDependencies::live(), shared, guard());
  const auto trash =
      std::make_shared<MacTrashModel>(MacTrashModel::Dependencies{.auditStore = auditStore,
                                                                  .ledgerStore = ledger,
                                                                  .runGuard = guard(),
                                                                  .ongoingWork = ongoingWork,
                                                                  .latestOutcome = latestOutcome});
  const auto agentNotice = isDeveloperID ? MacAgentNoticeSettingsModel::live() : nullptr;
  const auto consent = std::make_shared<MacOtherAppDataConsent>();
  consent->isGranted = true;  // Nobody has to be asked on this desktop.
  return {.isDeveloperID = isDeveloperID,
          .history = history,
          .ongoingWork = ongoingWork,
          .latestOutcome = latestOutcome,
          .cleanerViewModel = cleaner,
          .insightsViewModel = insights,
          .trash = trash,
          .systemData = std::make_shared<MacSystemDataModel>(
              std::make_shared<SystemDataBreakdownScanner>(HostFolders().home()), consent),
          .autoClean = isDeveloperID ? autoCleanModel(auditStore) : nullptr,
          .agentNotice = agentNotice,
          .now = MacNowModel::live(agentNotice),
          .customFolderStore = std::make_shared<CustomScanFolderStore>(),
          .homeAccessBookmarkStore = std::make_shared<HomeAccessBookmarkStore>(),
          .otherAppDataConsent = consent,
          .coordinator = coordinator,
          .status = std::make_shared<TidewellMenuBarStatusModel>(TidewellMenuBarStatusModel::Options{})};
}

void MacCleanerDashboardDependencies::stopScans() const {
  for (ManualCleanupModel* model :
       std::initializer_list<ManualCleanupModel*>{cleanerViewModel.get(), insightsViewModel.get()})
    if (*model->phase == ManualCleanupModel::Phase::scanning) model->cancel();
}

std::vector<MacAutoCleanRunGuard> MacCleanerDashboardDependencies::runGuards() const {
  return {cleanerViewModel->runGuard, insightsViewModel->runGuard, trash->runGuard()};
}

std::vector<std::string> MacCleanerDashboardDependencies::news(const ManualCleanupModel& model,
                                                               const TidewellCopy& copy) const {
  std::vector<std::string> lines = outcomeNews(latestOutcome->on(*coordinator->checkDetail), copy);
  if (*model.errorMessage) lines.push_back((*model.errorMessage)->in(copy));
  return lines;
}
