#include "TidewellUI/Session/CleanerViewModel.h"

#include <algorithm>
#include <unordered_set>

#include "TidewellUI/Session/Choosing.h"
#include "TidewellUI/Session/SkippedItemSummary.h"
#include "foundation/FileStatus.h"
#include "foundation/SharedLarge.h"

namespace {

std::vector<std::string> idsOf(const std::vector<CleanupCandidate>& candidates) {
  std::vector<std::string> ids;
  for (const CleanupCandidate& each : candidates) ids.push_back(each.id);
  return ids;
}

/// Whether what is listed of the thing no longer holds: it was written to, or its program was started.
bool isOutdated(const FailedCleanItem& item) {
  return item.cause == ItemCause::changed || item.cause == ItemCause::inUse;
}

using IDs = std::unordered_set<std::string_view>;
using AllMoves = std::vector<std::shared_ptr<const RestorableMoves>>;

/// The candidates without those that have gone, and with what was seen again.
std::vector<CleanupCandidate> listedAfter(const ScanReport& before, IDs gone, const ScanReport& seenAgain) {
  for (const CleanupCandidate& each : seenAgain.candidates) gone.insert(each.id);
  std::vector<CleanupCandidate> listed = seenAgain.candidates;
  std::ranges::copy_if(before.candidates, std::back_inserter(listed),
                       [&](const CleanupCandidate& each) { return !gone.contains(each.id); });
  return listed;
}

/// The report without what has left its place, and with what was found there of the things that had changed.
ScanReport afterMove(const ScanReport& before, const CleanResult& result, const ScanReport& seenAgain) {
  IDs left;
  for (const CleanedItem& item : result.cleanedItems) left.insert(item.candidate.id);
  for (const CleanupCandidate& item : result.goneItems) left.insert(item.id);
  if (seenAgain.hasCompletedScan)
    for (const FailedCleanItem& item : result.failedItems)
      if (isOutdated(item)) left.insert(item.candidate.id);
  return before.replacingCandidates(listedAfter(before, std::move(left), seenAgain));
}

/// From where things were moved in one of them alone: they left since, or came back.
std::vector<Path> differentPlaces(const AllMoves& before, const AllMoves& now) {
  if (before == now) return {};
  const auto places = [](const AllMoves& all) {
    std::set<Path> places;
    for (const auto& moves : all)
      for (const MacTrashBatch::Shared& batch : moves->batches)
        for (const CleanedItem& item : batch->items) places.insert(item.candidate.url);
    return places;
  };
  std::vector<Path> different;
  std::ranges::set_symmetric_difference(places(before), places(now), std::back_inserter(different));
  return different;
}

/// Where its disk isn't there, nobody knows.
bool hasLeft(const Path& place, const CleanupScope& scope) {
  const auto status = FileStatus::of(place);
  return !status && status.error().isMissing() && !scope.policy().hasLostFolderOf(place);
}

/// The skipped items with what was said of the same places later.
std::vector<SkippedItem> skippedAfter(std::vector<SkippedItem> before, const ScanReport& seenAgain) {
  std::unordered_set<Path> seen;
  for (const CleanupCandidate& each : seenAgain.candidates) seen.insert(each.url);
  for (const SkippedItem& each : seenAgain.skippedItems) seen.insert(each.url);
  std::erase_if(before, [&](const SkippedItem& each) { return seen.contains(each.url); });
  before.insert(before.end(), seenAgain.skippedItems.begin(), seenAgain.skippedItems.end());
  return before;
}

/// The report as the disk is now: without what has left its place, and with what lies at `changed`. Nothing
/// when it still holds.
std::optional<ScanReport> asOfNow(const ScanReport& before, const std::vector<Path>& changed,
                                  const CleanupScope& scope, const TidewellRuntimeDependencies& runtime) {
  const ScanReport seenAgain = scanAgain(changed, scope, runtime);
  std::unordered_set<Path> around;  // The folders in which something has changed.
  if (seenAgain.hasCompletedScan)
    for (Path place : changed)
      while (around.insert(place).second) place = place.parent();
  IDs gone;
  for (const CleanupCandidate& each : before.candidates)
    if (around.contains(each.url) || hasLeft(each.url, scope)) gone.insert(each.id);
  ScanReport now = before.replacingCandidates(listedAfter(before, std::move(gone), seenAgain),
                                              skippedAfter(withoutFreedRoom(before.skippedItems), seenAgain));
  return now == before ? std::nullopt : std::optional(std::move(now));
}

/// The report with what is back in its place.
ScanReport afterRestore(const ScanReport& before, const RestoreResult& result) {
  std::unordered_set<std::string_view> known;
  for (const CleanupCandidate& each : before.candidates) known.insert(each.id);
  std::vector<CleanupCandidate> listed = before.candidates;
  for (const RestoredCleanedItem& item : result.restoredItems)
    if (const CleanupCandidate& back = item.cleanedItem.candidate; !known.contains(back.id))
      listed.push_back(back);
  return before.replacingCandidates(std::move(listed));
}

}  // namespace

CleanerViewModel::CleanerViewModel(TidewellRuntimeDependencies runtime, Shared shared,
                                   std::shared_ptr<CleanupIgnoreStore> ignoreStore,
                                   MacAutoCleanRunGuard guard)
    : ManualCleanupModel(std::move(runtime), std::move(shared), std::move(guard)),
      ignoreStore_(std::move(ignoreStore)) {
  install(ScanReport::empty());
  ignoredItems = ignoreStore_->activeItems();
  errorMessage = *ignoreStore_->lastErrorMessage;
  ignoreStoreErrors_ = ignoreStore_->lastErrorMessage.observe(
      [this](const auto& before, const auto& now) { showIgnoreStoreError(before, now); });
}

bool CleanerViewModel::isBusy() const {
  return ManualCleanupModel::isBusy() || *appCacheLookState == MacAppCacheLookState::looking;
}

const CleanupCandidate* CleanerViewModel::candidate(const std::string& id) const {
  const auto found = candidateByID_.find(id);
  return found == candidateByID_.end() ? nullptr : found->second;
}

void CleanerViewModel::noteErrorWasSeen() {
  ManualCleanupModel::noteErrorWasSeen();
  if (ignoreStore_->untoldLoss() == *errorMessage) ignoreStore_->noteLossWasTold();
}

// Finding things

void CleanerViewModel::startScan(ScanRequest request, std::function<void()> didFind) {
  if (isMoving()) return;
  if (*appCacheLookState == MacAppCacheLookState::looking) appCacheLookState = lookStateBefore_;
  begin(Phase::scanning);
  scanProgress = StorageScanProgress::idle();
  lastScanWasCancelled = false;
  scanning_.start<StorageScanProgress>(
      [request, runtime = runtime_](const StorageScanner::ProgressHandler& report) {
        return CleanupScanResult::of(request, runtime, report);
      },
      [this](const StorageScanProgress& progress) { scanProgress = progress; },
      [this, request, didFind = std::move(didFind)](CleanupScanResult result) {
        request_ = request;
        apply(std::move(result));
        didFind();
      });
}

void CleanerViewModel::apply(CleanupScanResult result) {
  scope_ = std::move(result.scope);
  customFolders_ = std::move(result.customFolders);
  hiddenIDs_.clear();
  install(visible(std::move(result.report)));
  std::set<std::string> selected;
  for (const CleanupCandidate& found : (*report)->candidates)
    if (found.isSelectedByDefault) selected.insert(found.id);
  if (const auto& loss = ignoreStore_->untoldLoss()) {
    selected.clear();
    errorMessage = loss;
  }
  selectedIDs = std::move(selected);
  appCacheLookState = result.appCacheLookState;
  deviceBackupDescriptions = std::move(result.deviceBackupDescriptions);
  scanProgress = StorageScanProgress::idle();
  enter(Phase::ready);
}

void CleanerViewModel::lookAtAppCaches(std::function<void()> didLook) {
  const bool hasResult = *phase == Phase::ready || *phase == Phase::finished;
  const bool isMissing = *appCacheLookState == MacAppCacheLookState::notLooked
                         || *appCacheLookState == MacAppCacheLookState::couldNotLook;
  if (!hasResult || !isMissing || !request_) return;
  lookStateBefore_ = *appCacheLookState;
  appCacheLookState = MacAppCacheLookState::looking;
  shared_.latestOutcome->begin(FileWork::check);
  token_ = shared_.ongoingWork->begin(FileWork::check);
  scanning_.start(
      [request = *request_, runtime = runtime_] { return AppCacheLookResult::of(request, runtime); },
      [this, didLook = std::move(didLook)](std::optional<AppCacheLookResult> result) {
        token_ = nullptr;
        if (!result) {
          appCacheLookState = MacAppCacheLookState::couldNotLook;
          return;
        }
        const bool didRead = result->didReadAnyLocation;
        apply(*std::move(result));
        if (didRead) didLook();
      });
}

void CleanerViewModel::apply(AppCacheLookResult result) {
  scope_ = scope_.widened(result.scope);
  install((*report)->merging(visible(std::move(result.report))));
  appCacheLookState = MacAppCacheLookState::looked;
}

void CleanerViewModel::cancel() {
  if (*phase == Phase::scanning) {
    scanning_.cancel();
    lastScanWasCancelled = true;
    scanProgress = StorageScanProgress::idle();
    enter((*report)->candidates.empty() ? Phase::idle : Phase::ready);
  } else if (*appCacheLookState == MacAppCacheLookState::looking) {
    scanning_.cancel();
    token_ = nullptr;
    appCacheLookState = lookStateBefore_;
  } else {
    stopRun();
  }
}

void CleanerViewModel::lookAgain(std::shared_ptr<const RestorableMoves> elsewhere) {
  if (isBusy()) return;
  const AllMoves all = {*moves, std::move(elsewhere)};
  lookingAgain_.start(
      [before = *report, was = seenMoves_, all, scope = scope_, runtime = runtime_] {
        return asOfNow(*before, differentPlaces(was, all), scope, runtime);
      },
      [this, before = *report, all](std::optional<ScanReport> now) {
        if (*report != before || isBusy()) return;
        seenMoves_ = all;
        if (now) install(visible(*std::move(now)));
      });
}

ScanReport CleanerViewModel::visible(ScanReport found) {
  ignoreStore_->pruneExpired();
  ignoredItems = ignoreStore_->activeItems();
  const std::set<std::string> ignored = ignoreStore_->activeIDs();
  std::erase_if(found.candidates, [&](const CleanupCandidate& each) {
    const bool isHidden = ignored.contains(each.id);
    if (isHidden) hiddenIDs_.insert(each.id);
    return isHidden;
  });
  return found;
}

void CleanerViewModel::install(ScanReport installed) {
  const auto shared = makeSharedLarge<ScanReport>(std::move(installed));
  candidateByID_.clear();
  for (const CleanupCandidate& each : shared->candidates) candidateByID_.insert_or_assign(each.id, &each);
  report = shared;
  std::erase_if(selectedIDs.edit(), [&](const std::string& id) { return !candidate(id); });
}

// Choosing

void CleanerViewModel::setSelected(const std::string& id, bool isSelected) {
  if (!candidate(id) || selectedIDs->contains(id) == isSelected) return;
  if (isSelected) {
    selectedIDs.edit().insert(id);
  } else {
    selectedIDs.edit().erase(id);
  }
}

void CleanerViewModel::toggleSelection(const std::vector<std::string>& ids) {
  std::vector<std::string> known;
  std::ranges::copy_if(ids, std::back_inserter(known), [&](const std::string& id) { return candidate(id); });
  toggleAll(selectedIDs.edit(), known);
}

void CleanerViewModel::toggleGroup(const std::vector<const CleanupCandidate*>& group) {
  std::vector<std::string> all, fromStart;
  for (const CleanupCandidate* each : group) {
    if (!candidate(each->id)) continue;
    all.push_back(each->id);
    if (each->isSelectedByDefault) fromStart.push_back(each->id);
  }
  toggle(selectedIDs.edit(), fromStart.empty() ? all : fromStart, all);
}

SelectionSnapshot CleanerViewModel::selectionSnapshot(
    const std::vector<const CleanupCandidate*>& shown) const {
  SelectionSnapshot snapshot = {.report = *report};
  for (const CleanupCandidate* each : shown)
    if (selectedIDs->contains(each->id)) snapshot.candidates.push_back(candidate(each->id));
  snapshot.bytes = saturatingTotal(snapshot.candidates, &CleanupCandidate::sizeBytes);
  return snapshot;
}

// Hiding

void CleanerViewModel::ignoreCandidate(const std::string& id, CleanupIgnoreDuration duration) {
  const CleanupCandidate* hidden = candidate(id);
  if (!hidden) return;
  ignoreStore_->ignore(*hidden, duration);
  if (ignoreStore_->isIgnored(id)) install(visible(**report));
}

bool CleanerViewModel::showIgnoredItemAgain(const std::string& id) {
  const bool isRemoved = ignoreStore_->removeItem(id);
  if (isRemoved) hiddenIDs_.erase(id);
  ignoredItems = ignoreStore_->activeItems();
  return isRemoved;
}

void CleanerViewModel::showAllIgnoredItemsAgain() {
  if (ignoreStore_->removeAll()) hiddenIDs_.clear();
  ignoredItems = ignoreStore_->activeItems();
}

void CleanerViewModel::showIgnoreStoreError(const std::optional<Message>& before,
                                            const std::optional<Message>& now) {
  if (now) {
    errorMessage = now;
  } else if (*errorMessage == before) {
    errorMessage = std::nullopt;
  }
}

// Moving and putting back

GuardedCleanup CleanerViewModel::guardedCleanup() const {
  GuardedCleanup cleanup = ManualCleanupModel::guardedCleanup(CleanupAuditSource::cleanupDashboard);
  cleanup.customFolders = customFolders_;
  if (request_) cleanup.homeAccess = request_->homeAccess;
  return cleanup;
}

/// What a run did, with the report as it is after that.
struct CleanerViewModel::Done : GuardedCleanup::Done {
  ScanReport report;
  std::vector<std::string> changedIDs = {};  ///< Of what was looked at anew, since it had changed.
};

void CleanerViewModel::clean(CleaningMode mode, const SelectionSnapshot& snapshot) {
  if (shared_.ongoingWork->obstacle(FileWork::move)) return refuse(OutcomeRefusal::busy);
  if (snapshot.report->scannedAt != (*report)->scannedAt) return refuse(OutcomeRefusal::outdated);
  std::vector<const CleanupCandidate*> selected;
  for (const CleanupCandidate* each : snapshot.candidates)
    if (const CleanupCandidate* found = candidate(each->id)) selected.push_back(found);
  if (selected.empty()) return refuse(OutcomeRefusal::nothingLeft);
  std::ranges::sort(selected);  // They lie one behind the other in the report, so this is its order.

  begin(Phase::cleaning);
  run(
      [cleanup = guardedCleanup(), before = *report, selected = std::move(selected), scope = scope_, mode] {
        std::vector<CleanupCandidate> candidates;
        for (const CleanupCandidate* each : selected) candidates.push_back(*each);
        auto cleaned = cleanup.clean(candidates, scope, mode);
        std::vector<Path> changed;
        for (const FailedCleanItem& item : cleaned.result.failedItems)
          if (isOutdated(item)) changed.push_back(item.candidate.url);
        const ScanReport seenAgain = scanAgain(changed, scope, cleanup.runtime);
        auto after = afterMove(*before, cleaned.result, seenAgain);
        return Done{std::move(cleaned), std::move(after), idsOf(seenAgain.candidates)};
      },
      [this](Done done) { apply(std::move(done)); });
}

void CleanerViewModel::restore(MacTrashBatch::Items items) {
  if (!canRestore(items)) return;
  begin(Phase::restoring);
  run(
      [cleanup = guardedCleanup(), before = *report, items = std::move(items)] {
        auto restored = cleanup.restore(items);
        auto after = afterRestore(*before, restored.result);
        return Done{std::move(restored), std::move(after)};
      },
      [this](Done done) { apply(std::move(done)); });
}

void CleanerViewModel::apply(Done done) {
  install(visible(std::move(done.report)));  // Something may have been hidden meanwhile.
  for (const std::string& id : done.changedIDs)
    if (const CleanupCandidate* changed = candidate(id)) setSelected(id, changed->isSelectedByDefault);
  enter(!done.wasCancelled ? Phase::finished : (*report)->candidates.empty() ? Phase::idle : Phase::ready);
  moves = std::move(done.moves);
}

void CleanerViewModel::forgetFindings() {
  scanning_.cancel();
  scanProgress = StorageScanProgress::idle();
  install(ScanReport::empty());
  appCacheLookState = MacAppCacheLookState::notLooked;
  deviceBackupDescriptions = {};
  hiddenIDs_.clear();
  request_ = std::nullopt;
  customFolders_.clear();
  scope_ = CleanupScope();
}
