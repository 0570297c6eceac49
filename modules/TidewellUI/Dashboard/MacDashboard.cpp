#include "TidewellUI/Dashboard/MacDashboard.h"

#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/Check/MacCheckFindings.h"
#include "TidewellUI/Dashboard/MacCheckHistory.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/StoragePermissionAdvisor.h"

MacDashboard::MacDashboard(MacCleanerDashboardDependencies dependencies)
    : models(std::move(dependencies)),
      state(std::make_shared<MacDashboardState>(DiskCapacitySnapshot::read())),
      checkFlow(std::make_shared<MacCheckFlow>(models, state)),
      moves(models, state),
      insightMoves(models, state),
      purges(models, state),
      freshFindings(models, checkFlow),
      reveals(state),
      exports(models, state),
      news(models),
      covers([hasAgents = models.now != nullptr, autoClean = models.autoClean] {
        return OnboardingCoverOccasions{.hasAgents = hasAgents,
                                        .isAutoCleanOff = autoClean && !autoClean->config->isEnabled};
      }) {
  covers.open(*models.coordinator->selectedSection);
  openedSection_ = models.coordinator->selectedSection.observe(
      [this](MacDashboardSection, MacDashboardSection now) { covers.open(now); });
  openedPage_ = models.coordinator->observe([state = state] { state->leavePage(); });
  launchRequests_ = Settings::standard().observe(TidewellDashboardLaunchRequestStore::requestIDKey,
                                                 [coordinator = models.coordinator] {
                                                   if (coordinator->takePendingLaunchDestination())
                                                     coordinator->select(MacDashboardSection::dashboard);
                                                 });
}

void MacDashboard::open(MacDashboardSection section) {
  covers.open(section);
  models.coordinator->select(section);
}

std::function<void()> MacDashboard::wayBack() const {
  return [coordinator = models.coordinator] { coordinator->closeCheckDetail(); };
}

void MacDashboard::openSettings(MacSettingsCategory category) {
  state->settingsCategorySelection = category;
  open(MacDashboardSection::settings);
}

std::shared_ptr<const MacCheckFindings> MacDashboard::findings() {
  const auto sort = [](const CleanupReport& report, const InsightReport& insights,
                       MacAppCacheLookState look) {
    return std::make_shared<const MacCheckFindings>(report, insights.get(), look);
  };
  return findings_.of(sort, *models.cleanerViewModel->report, *models.insightsViewModel->report,
                      *models.cleanerViewModel->appCacheLookState);
}

const MacCheckLeftOut& MacDashboard::leftOut() {
  const auto sort = [](const CleanupReport& report, const InsightReport& insights, const auto& addedFolders) {
    return MacCheckLeftOut::of(*report, *insights, addedFolders);
  };
  return leftOut_.of(sort, *models.cleanerViewModel->report, *models.insightsViewModel->report,
                     *models.customFolderStore->folders);
}

std::shared_ptr<const std::vector<SkippedItem>> MacDashboard::skippedItems() {
  const auto join = [](const CleanupReport& report, const InsightReport& insights) {
    std::vector<SkippedItem> items = report->skippedItems;
    items.insert(items.end(), insights->skippedItems.begin(), insights->skippedItems.end());
    return std::make_shared<const std::vector<SkippedItem>>(
        StoragePermissionAdvisor::uniqueBlockedItems(items));
  };
  return skippedItems_.of(join, *models.cleanerViewModel->report, *models.insightsViewModel->report);
}

std::int64_t MacDashboard::permissionSkipCount() {
  const auto count = [](const SkippedItems& items) {
    return std::ssize(StoragePermissionAdvisor::permissionBlockedItems(*items));
  };
  return permissionSkipCount_.of(count, skippedItems());
}

const CleanupAuditChainReport& MacDashboard::historyChain() {
  return historyChain_.of(CleanupAuditChainReport::verifying, *models.history->entries);
}

MacCheckHistory MacDashboard::lastCheck() const {
  const MacCheckHistory last = MacCheckHistory::load();
  // Earlier versions didn't note the disk.
  const bool isOfThisDisk =
      !last.volumeIdentifier || last.volumeIdentifier == state->diskSnapshot->volumeIdentifier;
  return isOfThisDisk ? last : MacCheckHistory();
}

std::optional<Date> MacDashboard::lastActivityDate() {
  std::optional<Date> latest;
  // A clock that was wrong for a day would else be right for years.
  const auto consider = [&, now = Date::now()](std::optional<Date> date) {
    if (date <= now) latest = std::max(latest, date);
  };
  consider(lastCheck().date);
  const ScanReport& report = **models.cleanerViewModel->report;
  if (report.hasCompletedScan) consider(report.scannedAt);
  for (const CleanupAuditEntry& entry : *models.history->entries)
    if (!entry.trigger) consider(entry.occurredAt);
  return latest;
}
