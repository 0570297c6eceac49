#include "TidewellUI/Trash/MacTrashModel.h"

#include <unordered_set>

#include "CleanerCore/Trash/TrashContentsMeasurer.h"
#include "CleanerCore/Trash/TrashPresence.h"
#include "CleanerCore/Trash/TrashPurgeRun.h"
#include "foundation/SharedLarge.h"
#include "foundation/Trash.h"

struct MacTrashModel::Measurement {
  bool isLedgerUnreadable = false;
  std::shared_ptr<const TrashContents> contents = {};  ///< Null when it can't be read.
  std::shared_ptr<const MacTrashMovedByYouList> movedByYou = std::make_shared<const MacTrashMovedByYouList>();
  std::shared_ptr<const MacTrashListProjection> list = std::make_shared<const MacTrashListProjection>();
  MacTrashSizeState movedByYouSize = {.kind = MacTrashSizeState::unreadable};
  MacTrashSizeState wholeTrashSize = {.kind = MacTrashSizeState::unreadable};
  std::vector<std::string> goneKeys = {};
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

MacTrashSizeState sizeOf(const TrashContents& contents) {
  return {.kind = MacTrashSizeState::measured,
          .itemCount = std::ssize(contents.items),
          .bytes = contents.totalBytes(),
          .isLowerBound = contents.isTotalLowerBound()};
}

MacTrashSizeState sizeOf(const MacTrashMovedByYouList& list) {
  MacTrashSizeState size = {.kind = MacTrashSizeState::measured, .itemCount = std::ssize(list.items)};
  for (const auto& [key, item] : list.items) {
    size.bytes = saturatingSum(size.bytes, item.sizeBytes);
    size.isLowerBound |= item.isSizeLowerBound;
  }
  return size;
}

bool isDeviceBackup(std::string_view category) {
  return category == rawValue(CleanupCategory::deviceBackups);
}

/// Pages tell how much was deleted, and name only what wasn't. The result stays until the next deletion, and
/// the names of many thousands of things would keep the memory around them, too.
TrashPurgeResult withoutNamesOfGone(const TrashPurgeResult& result) {
  const auto withoutNames = [](const std::vector<TrashItem>& items) {
    std::vector<TrashItem> nameless(items.size());
    for (size_t index = 0; index < items.size(); ++index) {
      nameless[index].sizeBytes = items[index].sizeBytes;
      nameless[index].isSizeLowerBound = items[index].isSizeLowerBound;
      nameless[index].excludesBytesCountedElsewhere = items[index].excludesBytesCountedElsewhere;
    }
    return nameless;
  };
  return {.requested = withoutNames(result.requested),
          .purged = withoutNames(result.purged),
          .leftAlone = withoutNames(result.leftAlone),
          .failed = result.failed,
          .wasStopped = result.wasStopped};
}

}  // namespace

void MacTrashModel::refresh(MacTrashMovesOfThisRun moves) {
  take(std::move(moves));
  startMeasuring();
}

void MacTrashModel::startMeasuring() {
  // What is known stays meanwhile, and so do the buttons: the click that brought the window forward may be on
  // one of them.
  for (Published<MacTrashSizeState>* size : {&movedByYou, &wholeTrash})
    if ((*size)->kind != MacTrashSizeState::measured) *size = {.kind = MacTrashSizeState::measuring};
  measuring_.start([dependencies = dependencies_, moves = moves_,
                    remains = remains_] { return measure(dependencies, moves, remains); },
                   [this](Measurement measured) { apply(std::move(measured)); });
}

MacTrashModel::Measurement MacTrashModel::measure(const Dependencies& dependencies,
                                                  const MacTrashMovesOfThisRun& moves,
                                                  const Remains& remains) {
  const auto& store = dependencies.ledgerStore;
  // A missing folder reads like one that is locked, but it is just an empty Trash.
  static_cast<void>(Trash::ofHome().ensure());
  const ManualTrashLedgerLoad ledger = store ? store->load() : std::nullopt;
  Measurement measured = {.isLedgerUnreadable = store && !ledger};
  TrashContentsReading contents = TrashContentsMeasurer().measure();
  if (!contents) return measured;

  MacTrashMovedByYouList movedByYou;
  TrashPresence presence;
  std::vector<TrashItem> gone;
  for (const ManualTrashLedgerEntry& entry : withItemsOfThisRun(ledger.value_or(Entries()), moves)) {
    const std::string key = entry.trashItem().key();
    const auto rest = remains.find(key);
    const TrashItem item =
        (rest == remains.end() ? entry : entry.withRemainingIdentity(rest->second)).trashItem();
    switch (presence.of(item.url, item.identity)) {
      case TrashItemPresence::unknown:
        ++movedByYou.unconfirmedCount;
        break;
      case TrashItemPresence::gone:
        measured.goneKeys.push_back(key);
        gone.push_back(item);
        break;
      case TrashItemPresence::present:
        movedByYou.items.emplace(key, item);
        movedByYou.deviceBackupCount += isDeviceBackup(entry.categoryRawValue);
        break;
    }
  }
  // Without an identity nobody can say which item in the Trash it is.
  for (const auto& [origin, batches] : moves)
    for (const MacTrashBatch::Shared& batch : batches)
      movedByYou.unconfirmedCount += std::ssize(batch->items) - batch->identifiedCount;
  if (store && ledger && !gone.empty()) ManualTrashLedgerRecorder(*store).forget(gone);

  measured.movedByYouSize = sizeOf(movedByYou);
  measured.wholeTrashSize = sizeOf(*contents);
  measured.list =
      makeSharedLarge<MacTrashListProjection>(MacTrashListProjection::of(moves, ledger, movedByYou));
  measured.movedByYou = makeSharedLarge<MacTrashMovedByYouList>(std::move(movedByYou));
  measured.contents = makeSharedLarge<TrashContents>(*std::move(contents));
  return measured;
}

void MacTrashModel::apply(Measurement measured) {
  for (const std::string& key : measured.goneKeys) remains_.erase(key);
  isLedgerUnreadable = measured.isLedgerUnreadable;
  contents_ = std::move(measured.contents);
  movedByYouList = std::move(measured.movedByYou);
  list = std::move(measured.list);
  movedByYou = measured.movedByYouSize;
  wholeTrash = measured.wholeTrashSize;
}

std::optional<MacTrashPurgeRequest> MacTrashModel::purgeRequest(const std::vector<CleanedItem>& batch) const {
  MacTrashPurgeRequest request = {.id = Uuid::random(), .scope = TrashPurgeScope::itemsMovedFromApp};
  std::set<std::string> asked;
  for (const CleanedItem& item : batch) {
    if (!item.isRestoreAuthorized()) continue;
    // Right after a move nobody has measured it yet. Each is looked at again before it goes.
    const TrashItem moved = {.url = *item.destinationURL,
                             .identity = *item.restoreSourceIdentity,
                             .sizeBytes = item.sizeBytes(),
                             .isSizeLowerBound = item.candidate.hasUnreadContent};
    const std::string key = moved.key();
    if (!asked.insert(key).second) continue;
    const auto measured = (*movedByYouList)->items.find(key);
    request.items.push_back(measured == (*movedByYouList)->items.end() ? moved : measured->second);
    request.deviceBackupCount += item.candidate.category == CleanupCategory::deviceBackups;
  }
  if (request.items.empty()) return std::nullopt;
  if (contents_) request.trashRootIdentity = contents_->rootIdentity;
  return request;
}

std::optional<MacTrashPurgeRequest> MacTrashModel::movedByYouPurgeRequest() const {
  if (!canPurgeMovedByYou()) return std::nullopt;
  MacTrashPurgeRequest request = {.id = Uuid::random(),
                                  .scope = TrashPurgeScope::itemsMovedFromApp,
                                  .trashRootIdentity = contents_->rootIdentity,
                                  .deviceBackupCount = (*movedByYouList)->deviceBackupCount};
  for (const auto& [key, item] : (*movedByYouList)->items) request.items.push_back(item);
  std::ranges::sort(request.items, {}, &TrashItem::url);
  return request;
}

std::optional<MacTrashPurgeRequest> MacTrashModel::wholeTrashPurgeRequest() const {
  if (!canPurgeWholeTrash()) return std::nullopt;
  return MacTrashPurgeRequest{.id = Uuid::random(),
                              .scope = TrashPurgeScope::wholeTrash,
                              .items = contents_->items,
                              .trashRootIdentity = contents_->rootIdentity};
}

std::optional<MacTrashPurgeRefusal> MacTrashModel::refusal(const MacTrashPurgeRequest& request) const {
  if (isRunInProgress()) return MacTrashPurgeRefusal::alreadyPurging;
  if (dependencies_.ongoingWork->obstacle(FileWork::purge)) return MacTrashPurgeRefusal::otherWorkBusy;
  if (request.items.empty()) return MacTrashPurgeRefusal::nothingToDelete;
  return std::nullopt;
}

void MacTrashModel::startPurge(MacTrashPurgeRequest request) {
  const auto why = refusal(request);
  dependencies_.latestOutcome->begin(FileWork::purge);
  if (why) return dependencies_.latestOutcome->end(*why);
  measuring_.cancel();  // Its result would be out of date. The one after the deletion takes its place.
  stopFlag_ = std::make_shared<std::atomic<bool>>(false);
  const MacTrashPurgeProgress start = {request.id, request.scope, 0, std::ssize(request.items)};
  purge = start;
  purging_.start<std::int64_t>(
      [request = std::move(request), dependencies = dependencies_, stop = stopFlag_](const auto& report) {
        return run(request, dependencies, [stop] { return stop->load(); }, report);
      },
      [this, start](std::int64_t done) {
        MacTrashPurgeProgress progress = start;
        progress.done = done;
        purge = progress;
      },
      [this, token = dependencies_.ongoingWork->begin(FileWork::purge)](MacTrashPurgeOutcome outcome) {
        finish(std::move(outcome));
      });
}

void MacTrashModel::stopPurge() {
  if (stopFlag_) *stopFlag_ = true;
}

MacTrashPurgeOutcome MacTrashModel::run(const MacTrashPurgeRequest& request, const Dependencies& dependencies,
                                        const std::function<bool()>& isStopRequested,
                                        const std::function<void(std::int64_t)>& report) {
  using enum TrashedItemPurger::SymbolicLinkHandling;
  MacTrashPurgeOutcome outcome = {.requestID = request.id, .scope = request.scope};
  const auto freeBefore = dependencies.immediatelyFreeBytes();
  dependencies.runGuard.runProtected([&] {
    const auto shouldStop = [&] { return dependencies.runGuard.isStopRequested() || isStopRequested(); };
    const TrashedItemPurger purger(request.scope == TrashPurgeScope::wholeTrash ? removeLinkItself : refuse,
                                   request.trashRootIdentity);
    const ManualTrashWorkRecorder recorder = {
        dependencies.auditStore, dependencies.ledgerStore.transform([](const ManualTrashLedgerStore& store) {
          return ManualTrashLedgerRecorder(store);
        }),
        CleanupAuditSource::cleanupDashboard};
    const auto note = recorder.note({.purging = request.items, .purgeScope = request.scope});
    recorder.beginPurge(request.items);
    outcome.result = makeSharedLarge<TrashPurgeResult>(
        TrashPurgeRun{purger, shouldStop, [&](std::int64_t done, std::int64_t) { report(done); }}.run(
            request.items));
    const auto record = recorder.recordPurge(*outcome.result, request.scope);
    outcome.auditWriteFailed = record && !record->persistedEntries;
  });
  const auto freeAfter = dependencies.immediatelyFreeBytes();
  if (freeBefore && freeAfter) {
    outcome.freeBytesBefore = freeBefore;
    outcome.freeBytesAfter = freeAfter;
  }
  return outcome;
}

void MacTrashModel::finish(MacTrashPurgeOutcome outcome) {
  for (const std::vector<TrashItem>* settled : {&outcome.result->purged, &outcome.result->leftAlone})
    for (const TrashItem& item : *settled)
      if (!remains_.empty()) remains_.erase(item.key());  // Many thousands of keys take a while.
  for (const TrashPurgeFailure& failure : outcome.result->failed)
    if (failure.remainingIdentity) remains_[failure.item.key()] = *failure.remainingIdentity;
  stopFlag_ = nullptr;
  outcome.result = makeSharedLarge<TrashPurgeResult>(withoutNamesOfGone(*outcome.result));
  purge = std::nullopt;
  dependencies_.latestOutcome->end(std::move(outcome));
  for (Published<MacTrashSizeState>* size : {&movedByYou, &wholeTrash}) *size = {};  // It's another one now.
  startMeasuring();
}
