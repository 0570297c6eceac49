#include "TidewellUI/Dashboard/MacCheckFlow.h"

#include "TidewellUI/Dashboard/MacCheckHistory.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "desktop/FilePanels.h"
#include "desktop/SystemSettings.h"

namespace {

/// The disk as it is now, noted as the end of a check.
DiskCapacitySnapshot recordLastCheck() {
  const DiskCapacitySnapshot disk = DiskCapacitySnapshot::read();
  MacCheckHistory{.usedBytes = disk.usedBytes(), .date = Date::now()}.save();
  return disk;
}

}  // namespace

MacCheckFlow::MacCheckFlow(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state)
    : models_(std::move(models)), state_(std::move(state)) {
  // A reminder of a full disk says how much is free at that moment. This window has to say the same.
  looksAtMachine_ = models_.status->snapshot.observe([this](auto&, auto&) { refreshDiskSnapshot(); });
}

MacCheckPhase MacCheckFlow::checkPhase() const {
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  if (*state_->trashFollowUp) return MacCheckPhase::afterMove;
  if (*cleaner.phase == CleanerViewModel::Phase::scanning) return MacCheckPhase::scanningCleanup;
  if (*models_.insightsViewModel->phase == MacInsightsViewModel::Phase::scanning
      || *cleaner.isStorageCheckRunning)
    return MacCheckPhase::scanningInsights;
  const bool hasResult = (*cleaner.report)->hasCompletedScan && !*cleaner.lastScanWasCancelled;
  return hasResult ? MacCheckPhase::result : MacCheckPhase::start;
}

MacCheckStartGate MacCheckFlow::startGate() const {
  const bool needsIntro = checkAccessRequirement() == MacCheckAccessRequirement::fullDiskAccess
                          && !*models_.coordinator->isFullDiskAccessIntroSkipped;
  return needsIntro ? MacCheckStartGate::fullDiskAccessIntro : MacCheckStartGate::startScreen;
}

MacCheckAccessRequirement MacCheckFlow::checkAccessRequirement() const {
  using enum MacCheckAccessRequirement;
  if (!models_.isDeveloperID) return models_.homeAccessBookmarkStore->isAuthorized() ? none : homeFolder;
  return *state_->fullDiskAccessStatus == MacFullDiskAccessStatus::probePassed ? none : fullDiskAccess;
}

void MacCheckFlow::beginStorageCheck() {
  if (models_.obstacle(FileWork::check)) return;
  const bool needsHome = !models_.isDeveloperID && !models_.homeAccessBookmarkStore->resolvedBookmark();
  if (needsHome && !chooseHomeFolder()) return;
  startCleanupScan();
  if (*models_.cleanerViewModel->phase != CleanerViewModel::Phase::scanning) return;
  models_.cleanerViewModel->isStorageCheckRunning = true;
  check_ = run(weak_from_this(), models_.cleanerViewModel, state_);
}

Task MacCheckFlow::run(std::weak_ptr<MacCheckFlow> flow, std::shared_ptr<CleanerViewModel> cleaner,
                       std::shared_ptr<MacDashboardState> state) {
  const auto phases = cleaner->phase.values();
  while (const auto phase = co_await phases.next())
    if (*phase != CleanerViewModel::Phase::scanning) break;

  const std::shared_ptr<const ScanReport> report = *cleaner->report;
  const bool isComplete = report->hasCompletedScan && !*cleaner->lastScanWasCancelled;
  if (isComplete && !report->scannedRoots.empty() && !Task::isCancelled())
    state->diskSnapshot = co_await Task::detached(TaskPriority::utility, recordLastCheck);
  if (Task::isCancelled()) co_return;  // Whoever stopped it has tidied up, and another one may go on already.
  const auto self = flow.lock();
  if (self && isComplete) self->scanInsights();
  cleaner->isStorageCheckRunning = false;
}

void MacCheckFlow::stopStorageCheck() {
  check_.cancel();
  models_.stopScans();
  models_.cleanerViewModel->isStorageCheckRunning = false;
}

std::optional<MacCheckFlow::Access> MacCheckFlow::accessForScan() {
  auto home = models_.homeAccessBookmarkStore->resolvedBookmark();
  if (home || models_.isDeveloperID) return Access{std::move(home)};
  forgetResults();
  return std::nullopt;
}

void MacCheckFlow::forgetResults() {
  if (models_.cleanerViewModel->isMoving() || models_.insightsViewModel->isMoving()) return;
  models_.cleanerViewModel->resetKeepingLastResults();
  models_.insightsViewModel->resetKeepingLastResults();
}

void MacCheckFlow::startCleanupScan() {
  if (models_.obstacle(FileWork::check)) return;
  refreshDiskSnapshot();
  auto access = accessForScan();
  if (!access) return;
  state_->trashFollowUp = std::nullopt;
  models_.cleanerViewModel->startScan({.homeDirectory = HostFolders().home(),
                                       .scope = models_.isDeveloperID ? ScanScope::full : ScanScope::standard,
                                       .includesAppCaches = *models_.otherAppDataConsent->isGranted,
                                       .customFolders = *models_.customFolderStore->folders,
                                       .homeAccess = std::move(access->home)});
}

void MacCheckFlow::startInsightScan() {
  if (!models_.obstacle(FileWork::check)) scanInsights();
}

void MacCheckFlow::scanInsights() {
  if (auto access = accessForScan()) models_.insightsViewModel->startScan(std::move(access->home));
}

void MacCheckFlow::startAppCacheLook() {
  if (!accessForScan()) return;
  models_.cleanerViewModel->lookAtAppCaches(
      [consent = models_.otherAppDataConsent] { consent->isGranted = true; });
}

bool MacCheckFlow::grantHomeFolderAccess() {
  if (!chooseHomeFolder()) return false;
  startCleanupScan();
  if (!models_.insightsViewModel->isBusy()) scanInsights();
  return true;
}

bool MacCheckFlow::chooseHomeFolder() {
  const TidewellCopy copy = storedCopy(Settings::standard());
  const auto chosen = FolderPanel{.message = copy.selectHomeFolderMessage(),
                                  .prompt = copy.selectHomeFolderTitle(),
                                  .start = HostFolders().home()}
                          .choose();
  return !chosen.empty() && models_.homeAccessBookmarkStore->grantAccess(chosen.front());
}

void MacCheckFlow::revokeHomeAccess() {
  if (models_.obstacle(FileWork::check)) return;
  models_.homeAccessBookmarkStore->revokeAccess();
  models_.cleanerViewModel->reset();
  models_.insightsViewModel->reset();
  state_->trashFollowUp = std::nullopt;
  state_->pendingInsightSection = std::nullopt;
  refreshDiskSnapshot();
}

void MacCheckFlow::refreshFullDiskAccessStatus() {
  if (models_.isDeveloperID)
    state_->fullDiskAccessStatus =
        MacFullDiskAccessProbe::status(MacFullDiskAccessProbe::targets(HostFolders().home()));
}

void MacCheckFlow::openPrivacySettings() {
  refreshFullDiskAccessStatus();
  SystemSettings::open(SystemSettings::Page::fullDiskAccess);
}

std::function<void()> MacCheckFlow::accessSettings() {
  const bool isUseful = models_.isDeveloperID && SystemSettings::has(SystemSettings::Page::fullDiskAccess);
  if (!isUseful) return {};
  return [self = shared_from_this()] { self->openPrivacySettings(); };
}

void MacCheckFlow::refreshDiskSnapshot() {
  readingDisk_.start(DiskCapacitySnapshot::read,
                     [this](DiskCapacitySnapshot disk) { state_->diskSnapshot = std::move(disk); });
}
