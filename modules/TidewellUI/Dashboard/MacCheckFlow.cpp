/*
 * Runs the storage check and keeps the dashboard's state in step with it. A full check has two
 * halves: a cleanup scan, then, from its completion callback, an insight scan and a reading of the
 * disk that is saved as the last check. The public ways in ask ongoingWork for an obstacle before
 * they start a scan, and accessForScan decides whether there is enough access. The views read
 * where things stand from checkPhase, startGate and checkAccessRequirement, which compute it from
 * the models and the shared state each time.
 */
#include "TidewellUI/Dashboard/MacCheckFlow.h"

#include "TidewellUI/Check/MacCheckDeviceFiles.h"
#include "TidewellUI/Dashboard/MacCheckHistory.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/MacOtherAppDataConsent.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "desktop/FilePanels.h"
#include "desktop/SystemSettings.h"

namespace {

/// Whether the check has found anything of the group that the page shows.
bool hasFindsFor(const MacCheckDetailRoute& page, const ScanReport& report) {
  return std::ranges::any_of(report.candidates, [&](const CleanupCandidate& each) {
    if (const auto* bundle = std::get_if<MacCheckBundle>(&page)) return checkBundle(each) == *bundle;
    if (const auto* kind = std::get_if<MacDeviceFileKind>(&page)) return each.category == categoryOf(*kind);
    return page == MacCheckDetailRoute(MacCheckDetailPage::customFolders)
           && each.category == CleanupCategory::customFolder;
  });
}

/// The disk as it is now, noted as the end of a check.
DiskCapacitySnapshot recordLastCheck() {
  const DiskCapacitySnapshot disk = DiskCapacitySnapshot::read();
  MacCheckHistory{
      .usedBytes = disk.usedBytes(), .volumeIdentifier = disk.volumeIdentifier, .date = Date::now()}
      .save();
  return disk;
}

}  // namespace

MacCheckFlow::MacCheckFlow(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state)
    : models_(std::move(models)), state_(std::move(state)) {
  // A reminder of a full disk says how much is free at that moment. This window has to say the same.
  looksAtMachine_ = models_.status->snapshot.observe([this](auto&, auto&) { refreshDiskSnapshot(); });
}

// The order decides when several things hold at once: the follow-up of a move hides a running
// scan, and a running scan hides an older result.
MacCheckPhase MacCheckFlow::checkPhase() const {
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  if (*state_->trashFollowUp) return MacCheckPhase::afterMove;
  if (*cleaner.phase == CleanerViewModel::Phase::scanning) return MacCheckPhase::scanningCleanup;
  if (*models_.insightsViewModel->phase == MacInsightsViewModel::Phase::scanning)
    return MacCheckPhase::scanningInsights;
  // A cancelled scan leads back to the start, even if the report at hand is from a completed one.
  const bool hasResult = (*cleaner.report)->hasCompletedScan && !*cleaner.lastScanWasCancelled;
  return hasResult ? MacCheckPhase::result : MacCheckPhase::start;
}

// Only missing full disk access brings up the intro. A missing home folder leads to the start
// screen.
MacCheckStartGate MacCheckFlow::startGate() const {
  const bool needsIntro = checkAccessRequirement() == MacCheckAccessRequirement::fullDiskAccess
                          && !*models_.coordinator->isFullDiskAccessIntroSkipped;
  return needsIntro ? MacCheckStartGate::fullDiskAccessIntro : MacCheckStartGate::startScreen;
}

MacCheckAccessRequirement MacCheckFlow::checkAccessRequirement() const {
  using enum MacCheckAccessRequirement;
  if (!models_.isDeveloperID) return models_.homeAccessBookmarkStore->isAuthorized() ? none : homeFolder;
  // Any status but a passed probe counts as missing access.
  return *state_->fullDiskAccessStatus == MacFullDiskAccessStatus::probePassed ? none : fullDiskAccess;
}

void MacCheckFlow::beginStorageCheck() {
  if (models_.ongoingWork->obstacle(FileWork::check)) return;
  const bool needsHome = !models_.isDeveloperID && !models_.homeAccessBookmarkStore->resolvedBookmark();
  if (needsHome && !chooseHomeFolder()) return;
  // The report is taken before the scan starts, to be compared with the new one afterwards. The
  // callback holds the flow weakly, so a scan that ends late doesn't keep it alive.
  startCleanupScan([flow = weak_from_this(), before = *models_.cleanerViewModel->report] {
    const auto self = flow.lock();
    if (!self) return;
    self->leavePageOfGoneGroup(*before);
    self->beginSecondHalf();
  });
}

void MacCheckFlow::leavePageOfGoneGroup(const ScanReport& before) {
  const auto& page = *models_.coordinator->checkDetail;
  // Closes the page only if its group had finds before and has none now. A page that was already
  // empty stays open.
  if (page && hasFindsFor(*page, before) && !hasFindsFor(*page, **models_.cleanerViewModel->report))
    models_.coordinator->closeCheckDetail();
}

void MacCheckFlow::beginSecondHalf() {
  const ScanReport& report = **models_.cleanerViewModel->report;
  // A cleanup scan that didn't complete ends the check here: no insight scan, and no new record of
  // a last check.
  if (!report.hasCompletedScan) return;
  // In the same turn: nothing else may begin between the halves.
  scanInsights();
  // If no folder was scanned, the insights are still looked at, but the disk isn't noted as
  // checked.
  if (!report.scannedRoots.empty())
    readingDisk_.start(recordLastCheck,
                       [this](DiskCapacitySnapshot disk) { state_->diskSnapshot = std::move(disk); });
}

// An empty result means that no scan may start. Access with an empty home is different: a
// Developer ID build may scan without a bookmark.
std::optional<MacCheckFlow::Access> MacCheckFlow::accessForScan() {
  auto home = models_.homeAccessBookmarkStore->resolvedBookmark();
  if (home || models_.isDeveloperID) return Access{std::move(home)};
  forgetResults();
  return std::nullopt;
}

void MacCheckFlow::forgetResults() {
  // Results stay while files are being moved, since the move is still working with these models.
  if (models_.cleanerViewModel->isMoving() || models_.insightsViewModel->isMoving()) return;
  models_.cleanerViewModel->resetKeepingLastResults();
  models_.insightsViewModel->resetKeepingLastResults();
}

void MacCheckFlow::startCleanupScan(std::function<void()> didFind) {
  if (models_.ongoingWork->obstacle(FileWork::check)) return;
  refreshDiskSnapshot();
  auto access = accessForScan();
  if (!access) return;
  // Cleared only once access is certain, so a refused scan leaves the follow-up in view. It has to
  // go before the scan, or checkPhase would go on answering afterMove.
  state_->trashFollowUp = std::nullopt;
  models_.cleanerViewModel->startScan({.homeDirectory = HostFolders().home(),
                                       .scope = models_.isDeveloperID ? ScanScope::full : ScanScope::standard,
                                       .includesAppCaches = *models_.otherAppDataConsent->isGranted,
                                       .customFolders = *models_.customFolderStore->folders,
                                       .homeAccess = std::move(access->home)},
                                      std::move(didFind));
}

void MacCheckFlow::startInsightScan() {
  if (!models_.ongoingWork->obstacle(FileWork::check)) scanInsights();
}

// Doesn't ask for obstacles itself. startInsightScan does so first, while beginSecondHalf and
// grantHomeFolderAccess call this directly as part of a check under way.
void MacCheckFlow::scanInsights() {
  if (auto access = accessForScan()) models_.insightsViewModel->startScan(std::move(access->home));
}

void MacCheckFlow::startAppCacheLook() {
  if (models_.ongoingWork->obstacle(FileWork::check) || !accessForScan()) return;
  // Once the callback has set the consent, later cleanup scans include app caches, as
  // startCleanupScan reads the same flag.
  models_.cleanerViewModel->lookAtAppCaches(
      [consent = models_.otherAppDataConsent] { consent->isGranted = true; });
}

bool MacCheckFlow::grantHomeFolderAccess() {
  if (!chooseHomeFolder()) return false;
  startCleanupScan();
  // No callback goes with the cleanup scan here, so the insight scan is started directly instead
  // of as a second half.
  if (!models_.insightsViewModel->isBusy()) scanInsights();
  return true;
}

bool MacCheckFlow::chooseHomeFolder() {
  const TidewellCopy copy = storedCopy(Settings::standard());
  const auto chosen = FolderPanel{.message = copy.selectHomeFolderMessage(),
                                  .prompt = copy.selectHomeFolderTitle(),
                                  .start = HostFolders().home()}
                          .choose();
  // An empty choice means the panel was cancelled. False also covers a folder that the store
  // doesn't accept.
  return !chosen.empty() && models_.homeAccessBookmarkStore->grantAccess(chosen.front());
}

void MacCheckFlow::revokeHomeAccess() {
  if (models_.ongoingWork->obstacle(FileWork::check)) return;
  models_.homeAccessBookmarkStore->revokeAccess();
  models_.cleanerViewModel->reset();
  models_.insightsViewModel->reset();
  // Otherwise checkPhase would still answer afterMove for results that are gone.
  state_->trashFollowUp = std::nullopt;
  state_->pendingInsightSection = std::nullopt;
  refreshDiskSnapshot();
}

void MacCheckFlow::refreshFullDiskAccessStatus() {
  // Other builds leave the status alone; checkAccessRequirement doesn't read it for them.
  if (models_.isDeveloperID)
    state_->fullDiskAccessStatus =
        MacFullDiskAccessProbe::status(MacFullDiskAccessProbe::targets(HostFolders().home()));
}

void MacCheckFlow::openPrivacySettings() {
  // Read before the user can change anything, so a new grant shows only after another refresh.
  refreshFullDiskAccessStatus();
  SystemSettings::open(SystemSettings::Page::fullDiskAccess);
}

// The result may be empty and must be tested before it's called. Otherwise it owns the flow, which
// therefore has to be held by a shared_ptr.
std::function<void()> MacCheckFlow::accessSettings() {
  const bool isUseful = models_.isDeveloperID && SystemSettings::has(SystemSettings::Page::fullDiskAccess);
  if (!isUseful) return {};
  return [self = shared_from_this()] { self->openPrivacySettings(); };
}

// Only asks for a reading; the state changes when it arrives. Unlike recordLastCheck, this saves
// no history.
void MacCheckFlow::refreshDiskSnapshot() {
  readingDisk_.start(DiskCapacitySnapshot::read,
                     [this](DiskCapacitySnapshot disk) { state_->diskSnapshot = std::move(disk); });
}
