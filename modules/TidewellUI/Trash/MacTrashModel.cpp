#include "TidewellUI/Trash/MacTrashModel.h"

#include <ranges>
#include <unordered_set>

#include "CleanerCore/Trash/TrashContentsMeasurer.h"
#include "CleanerCore/Trash/TrashLook.h"
#include "CleanerCore/Trash/TrashPurgeRun.h"
#include "foundation/FileStatus.h"
#include "foundation/SharedLarge.h"
#include "foundation/Volume.h"

struct MacTrashModel::Look {
  bool isLedgerUnreadable = false;
  std::shared_ptr<const MacTrashListProjection> list = std::make_shared<const MacTrashListProjection>();
  MacTrashPurgeRequest deletable = {.scope = TrashPurgeScope::itemsMovedFromApp};
  MacTrashSizeState size = {.kind = MacTrashSizeState::unreadable};
};

namespace {

using Entries = ManualTrashLedger::Entries;

/// The ledger with what it doesn't know of the things that were moved since the program started. The rules of
/// the stored one don't hold here: several entries may be for one place, of which only the latest is still
/// there, and there may be any number.
Entries withItemsOfThisRun(Entries ledger, const MacTrashMovesOfThisRun& moves) {
  std::unordered_set<std::string> known;
  for (const ManualTrashLedgerEntry& entry : ledger) known.insert(entry.trashItem().key());
  for (const auto& [origin, batches] : moves)
    for (const MacTrashBatch::Shared& batch : batches)
      for (ManualTrashLedgerEntry& moved :
           ManualTrashLedger::entries(batch->items, CleanupAuditSource::cleanupDashboard, Date::now()))
        if (known.insert(moved.trashItem().key()).second) ledger.push_back(std::move(moved));
  return ledger;
}

MacTrashSizeState sizeOf(const std::vector<TrashItem>& items) {
  return {.kind = MacTrashSizeState::measured,
          .itemCount = std::ssize(items),
          .bytes = trashItemsTotalBytes(items),
          .isLowerBound = std::ranges::any_of(items, &TrashItem::isSizeLowerBound)};
}

std::vector<TrashItem> deletableOf(const MacTrashMovedByYouList& list) {
  std::vector<TrashItem> items;
  for (const auto& [key, thing] : list.things)
    if (canBeDeleted(thing.state)) items.push_back(thing.item);
  std::ranges::sort(items, {}, &TrashItem::url);
  return items;
}

MacTrashPurgeRequest withNewID(MacTrashPurgeRequest request) {
  request.id = Uuid::random();
  return request;
}

/// The disk with the home folder, once it counts as free what was deleted there.
DiskCapacitySnapshot settledDisk() {
  settleChanges(Trash::ofHome().folder());
  return DiskCapacitySnapshot::read();
}

bool isAnyInTrashOfHome(const std::vector<TrashItem>& items) {
  return std::ranges::any_of(items, [trash = Trash::ofHome().folder()](const TrashItem& item) {
    return item.url.parent() == trash;
  });
}

bool isDeviceBackup(std::string_view category) {
  return category == rawValue(CleanupCategory::deviceBackups);
}

/// Of the whole Trash.
struct Measurement {
  Date latestChange = MacTrashModel::latestChange();  ///< Before it.
  MacTrashPurgeRequest deletable = {.scope = TrashPurgeScope::wholeTrash};
  MacTrashSizeState size = {.kind = MacTrashSizeState::unreadable};

  static Measurement take() {
    TrashContentsReading contents = TrashContentsMeasurer().measure();
    Measurement measured;
    if (!contents) {
      measured.size.isAdministrators = Trash::ofHome().belongsToAdministrator();
      return measured;
    }
    measured.size = sizeOf(contents->items);
    measured.size.isLowerBound = contents->isTotalLowerBound();
    measured.deletable.trashRootIdentity = contents->rootIdentity;
    measured.deletable.items = makeSharedLarge<std::vector<TrashItem>>(std::move(contents->items));
    return measured;
  }
};

}  // namespace

MacTrashModel::MacTrashModel(Dependencies dependencies) : dependencies_(std::move(dependencies)) {
  watchesWork_ = dependencies_.ongoingWork->observe([this] { measureAfterWork(); });
}

void MacTrashModel::measureAfterWork() {
  const bool isChanging = dependencies_.ongoingWork->isChangingFiles();
  const bool hasEnded = std::exchange(isChanging_, isChanging) && !isChanging;
  if (hasEnded && wholeTrash->kind != MacTrashSizeState::notMeasured) startMeasuring();
}

void MacTrashModel::refresh(std::optional<Date> latestChange) {
  if (isRunInProgress()) return;
  startLooking();
  if (!latestChange || latestChange != measuredChange_) startMeasuring();
}

void MacTrashModel::take(MacTrashMovesOfThisRun moves) {
  moves_ = std::move(moves);
  startLooking();
  if (!dependencies_.ongoingWork->isGoingOn(FileWork::restore)) return;
  // It still counts what is back in its place, and is measured after the restore.
  measuring_.cancel();
  wholeTrash.edit().kind = MacTrashSizeState::measuring;
}

// What is known stays while somebody looks or measures, and so do the buttons: the click that brought the
// window forward may be on one of them.

void MacTrashModel::startLooking() {
  if (movedByYou->kind == MacTrashSizeState::notMeasured) movedByYou = {.kind = MacTrashSizeState::measuring};
  looking_.start(
      [dependencies = dependencies_, moves = moves_] { return look(dependencies, moves); },
      [this, token = dependencies_.ongoingWork->beginLook()](Look found) { apply(std::move(found)); });
}

MacTrashModel::Look MacTrashModel::look(const Dependencies& dependencies,
                                        const MacTrashMovesOfThisRun& moves) {
  const auto& store = dependencies.ledgerStore;
  const ManualTrashLedgerLoad ledger = store ? store->load() : std::nullopt;
  Look found = {.isLedgerUnreadable = store && !ledger};
  const auto root = TrashedItemPurger::rootAccess();
  if (!root) return found;
  found.deletable.trashRootIdentity = *root;

  MacTrashMovedByYouList movedByYou;
  TrashLook look;
  std::vector<TrashItem> gone;
  for (const ManualTrashLedgerEntry& entry :
       withItemsOfThisRun(ledger.value_or(Entries()), moves) | std::views::reverse) {
    const TrashItem item = entry.trashItem();
    const TrashedState state = look.at(item);
    if (hasLeftTrash(state)) {
      gone.push_back(item);
      continue;
    }
    movedByYou.things.emplace(item.key(), MacTrashMovedByYouList::Thing{item, state});
    found.deletable.deviceBackupCount += canBeDeleted(state) && isDeviceBackup(entry.categoryRawValue);
  }
  for (const auto& [origin, batches] : moves)
    for (const MacTrashBatch::Shared& batch : batches)
      for (const CleanedItem& item : batch->items)
        if (!item.isRestoreAuthorized())
          movedByYou.things.emplace(
              item.trashItem().key(),
              MacTrashMovedByYouList::Thing{item.trashItem(), TrashedState::unidentified});
  if (store && ledger && !gone.empty()) ManualTrashLedgerRecorder(*store).forget(gone);

  found.list = makeSharedLarge<MacTrashListProjection>(MacTrashListProjection::of(moves, ledger, movedByYou));
  found.deletable.items = makeSharedLarge<std::vector<TrashItem>>(deletableOf(movedByYou));
  found.size = sizeOf(*found.deletable.items);
  return found;
}

void MacTrashModel::apply(Look found) {
  isLedgerUnreadable = found.isLedgerUnreadable;
  list = std::move(found.list);
  movedByYouRequest_ = std::move(found.deletable);
  movedByYou = found.size;
}

Date MacTrashModel::latestChange() {
  const auto status = FileStatus::of(Trash::ofHome().folder());
  return status ? status->changed : Date();
}

void MacTrashModel::startMeasuring() {
  if (wholeTrash->kind == MacTrashSizeState::notMeasured) wholeTrash = {.kind = MacTrashSizeState::measuring};
  measuring_.start(Measurement::take, [this](Measurement measured) {
    measuredChange_ = measured.latestChange;
    wholeTrashRequest_ = std::move(measured.deletable);
    wholeTrash = measured.size;
  });
}

std::optional<MacTrashPurgeRequest> MacTrashModel::purgeRequest(const MacTrashBatch& batch) {
  if (batch.deletableCount == 0) return std::nullopt;
  MacTrashPurgeRequest request = {.scope = TrashPurgeScope::itemsMovedFromApp};
  std::vector<TrashItem> items;
  for (size_t index = 0; index < batch.items.size(); ++index) {
    if (!canBeDeleted(batch.states[index])) continue;
    items.push_back(batch.items[index].trashItem());
    request.deviceBackupCount += batch.items[index].candidate.category == CleanupCategory::deviceBackups;
  }
  request.items = makeSharedLarge<std::vector<TrashItem>>(std::move(items));
  return withNewID(std::move(request));
}

std::optional<MacTrashPurgeRequest> MacTrashModel::movedByYouPurgeRequest() const {
  if (!canPurgeMovedByYou()) return std::nullopt;
  return withNewID(movedByYouRequest_);
}

std::optional<MacTrashPurgeRequest> MacTrashModel::wholeTrashPurgeRequest() const {
  if (!canPurgeWholeTrash()) return std::nullopt;
  return withNewID(wholeTrashRequest_);
}

std::optional<MacTrashPurgeRefusal> MacTrashModel::refusal(const MacTrashPurgeRequest& request) const {
  if (isRunInProgress()) return MacTrashPurgeRefusal::alreadyPurging;
  if (dependencies_.ongoingWork->obstacle(FileWork::purge)) return MacTrashPurgeRefusal::otherWorkBusy;
  if (request.items->empty()) return MacTrashPurgeRefusal::nothingToDelete;
  return std::nullopt;
}

void MacTrashModel::startPurge(MacTrashPurgeRequest request) {
  const auto why = refusal(request);
  dependencies_.latestOutcome->begin(FileWork::purge);
  if (why) return dependencies_.latestOutcome->end(*why);
  // Their results would be out of date. Those after the deletion take their place.
  looking_.cancel();
  measuring_.cancel();
  stopFlag_ = std::make_shared<std::atomic<bool>>(false);
  purge = MacTrashPurgeProgress{request.id, request.scope, 0, std::ssize(*request.items)};
  purging_.start<MacTrashPurgeProgress>(
      [request = std::move(request), dependencies = dependencies_, stop = stopFlag_](const auto& report) {
        return run(request, dependencies, [stop] { return stop->load(); }, report);
      },
      [this](const MacTrashPurgeProgress& progress) { purge = progress; },
      [this, token = dependencies_.ongoingWork->begin(FileWork::purge)](MacTrashPurgeOutcome outcome) {
        finish(std::move(outcome));
      });
}

void MacTrashModel::stopPurge() {
  if (stopFlag_) *stopFlag_ = true;
}

MacTrashPurgeOutcome MacTrashModel::run(const MacTrashPurgeRequest& request, const Dependencies& dependencies,
                                        const std::function<bool()>& isStopRequested,
                                        const std::function<void(MacTrashPurgeProgress)>& report) {
  using enum TrashedItemPurger::SymbolicLinkHandling;
  MacTrashPurgeOutcome outcome;
  const DiskCapacitySnapshot diskBefore = settledDisk();
  dependencies.runGuard.runProtected([&] {
    const auto shouldStop = [&] { return dependencies.runGuard.isStopRequested() || isStopRequested(); };
    const TrashedItemPurger purger(request.scope == TrashPurgeScope::wholeTrash ? removeLinkItself : refuse,
                                   request.trashRootIdentity);
    const ManualTrashWorkRecorder recorder = {
        dependencies.auditStore, dependencies.ledgerStore.transform([](const ManualTrashLedgerStore& store) {
          return ManualTrashLedgerRecorder(store);
        }),
        CleanupAuditSource::cleanupDashboard};
    const auto note = recorder.note({.purging = *request.items, .purgeScope = request.scope});
    std::atomic<std::int64_t> doneCount = 0, fileCount = 0;
    const auto tell = [&] {
      report({request.id, request.scope, doneCount, std::ssize(*request.items), fileCount});
    };
    const auto countItems = [&](std::int64_t done, std::int64_t) {
      doneCount = done;
      tell();
    };
    const auto countFiles = [&](std::int64_t count) {
      fileCount += count;
      tell();
    };
    TrashPurgeResult result = TrashPurgeRun{purger, shouldStop, countItems, countFiles}.run(*request.items);
    const auto record = recorder.recordPurge(result, request.scope);
    recorder.settle(note, record);
    outcome = MacTrashPurgeOutcome::of(std::move(result));
    const bool hasDeleted =
        outcome.deletedCount > 0 || std::ranges::any_of(*outcome.failed, &TrashPurgeFailure::isPartlyDeleted);
    outcome.auditWriteFailed = hasDeleted && record && !record->persistedEntries;
  });
  outcome.requestID = request.id;
  outcome.scope = request.scope;
  outcome.diskAfter = settledDisk();
  const bool areDisksKnown = diskBefore.totalBytes > 0 && outcome.diskAfter.totalBytes > 0;
  if (areDisksKnown && isAnyInTrashOfHome(*request.items)) outcome.freeBytesBefore = diskBefore.freeBytes;
  return outcome;
}

void MacTrashModel::finish(MacTrashPurgeOutcome outcome) {
  stopFlag_ = nullptr;
  purge = std::nullopt;
  dependencies_.latestOutcome->end(std::move(outcome));
  // Both are others now.
  movedByYou = {};
  wholeTrash.edit().kind = MacTrashSizeState::measuring;
  startLooking();
}
