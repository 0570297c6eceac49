#include "CleanerCore/Trash/ManualTrashWorkRecorder.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <fmt/format.h>
#include <functional>
#include <mutex>
#include <set>

#include "foundation/Log.h"
#include "foundation/Trash.h"
#include "foundation/Volume.h"

namespace {

bool isSettled(const std::optional<ManualTrashAuditWrite>& record) {
  return !record || record->isWhole();
}

/// Before something is recorded: has the disks keep what was moved or deleted in these Trashes, so that no
/// record outlives it in a power cut, and makes room. The notes of this work may have taken all that there
/// was.
void prepareRecord(const SpareRoom& spareRoom, const auto& items, auto placeOf) {
  std::set<Path> folders;
  for (const auto& item : items) folders.insert(std::invoke(placeOf, item).parent());
  for (const Path& folder : folders) settleChanges(folder);
  spareRoom.useIfNeeded();
}

}  // namespace

std::optional<TrashWorkNote> ManualTrashWorkRecorder::note(UnfinishedTrashWork work) const {
  spareRoom().useIfNeeded(std::ssize(work.moving));
  settleUnfinished();
  work.id = runID;
  work.source = source;
  return TrashWorkNote::write(work, ownFolder());
}

void ManualTrashWorkRecorder::settle(const std::optional<TrashWorkNote>& note,
                                     const std::optional<ManualTrashAuditWrite>& record) const {
  if (note && isSettled(record)) note->remove();
  spareRoom().keep();
}

void ManualTrashWorkRecorder::settleUnfinished() const {
  // Whoever comes second reads the ledger and the history next, and needs what the first one records there.
  // A disk that never answers can keep the first one for ever.
  static std::timed_mutex& settling = *new std::timed_mutex;
  const std::unique_lock lock(settling, std::chrono::seconds(5));
  for (const TrashWorkNote& note : TrashWorkNote::leftovers(ownFolder())) settleUnfinished(note);
  spareRoom().keep();
}

void ManualTrashWorkRecorder::settleUnfinished(const TrashWorkNote& note) const {
  constexpr double longestWait = 30 * 24 * 60 * 60;
  auto work = note.work();
  if (!work) return note.remove();
  const auto away = work->takeOutOfReach();
  const bool mayWait = std::abs(Date::now() - work->startedAt) < longestWait;
  if (away && mayWait && work->isEmpty()) return;
  const bool isRecorded =
      ManualTrashWorkRecorder{auditStore, trashLedger, work->source, work->id}.record(*work);
  if (!isRecorded && mayWait) return;
  if (away && mayWait) return note.replace(*away);
  note.remove();
}

bool ManualTrashWorkRecorder::record(const UnfinishedTrashWork& work) const {
  std::vector<std::optional<ManualTrashAuditWrite>> records;
  if (const auto moved = work.moved(); !moved.cleanedItems.empty()) {
    for (const CleanedItem& item : moved.cleanedItems)
      Trash(item.destinationURL->parent()).mendNote(*item.destinationURL, item.candidate.url);
    records.push_back(recordClean(moved, work.moving, CleaningMode::moveToTrash, work.startedAt));
  }
  if (const auto restored = work.restored(); !restored.restoredItems.empty()) {
    for (const auto& [item, place] : restored.restoredItems)
      Trash(item.destinationURL->parent()).forget(*item.destinationURL);
    records.push_back(recordRestore(restored, work.restoring, work.startedAt));
  }
  const auto purged = work.purged();
  std::set<Path> folders;
  for (const TrashItem& item : purged.purged) {
    Trash(item.url.parent()).forget(item.url);
    folders.insert(item.url.parent());
  }
  for (const Path& folder : folders) Trash(folder).tidy();
  if (!purged.purged.empty() || !purged.failed.empty())
    records.push_back(recordPurge(purged, work.purgeScope, work.startedAt));
  return std::ranges::all_of(records, isSettled);
}

std::optional<ManualTrashAuditWrite> ManualTrashWorkRecorder::recordClean(
    const CleanResult& result, const std::vector<CleanupCandidate>& requested, CleaningMode mode,
    Date date) const {
  if (!result.wasCancelled && result.cleanedItems.empty() && result.failedItems.empty()) return std::nullopt;
  prepareRecord(spareRoom(), result.cleanedItems, &CleanedItem::lastPlace);
  const bool isInLedger =
      !trashLedger || mode != CleaningMode::moveToTrash || trashLedger->recordMoves(result, source, date);
  return appendAudit(CleanupAuditEntry::of(result, requested, source, mode, date), isInLedger);
}

std::optional<ManualTrashAuditWrite> ManualTrashWorkRecorder::recordRestore(
    const RestoreResult& result, const std::vector<CleanedItem>& requested, Date date) const {
  if (!result.wasCancelled && result.restoredItems.empty()
      && std::ranges::all_of(result.failedItems, &FailedRestoreItem::isRemade))
    return std::nullopt;
  spareRoom().useIfNeeded();  // The disks keep what was put back: nothing else counts as that.
  std::vector<TrashItem> gone;
  for (const auto& [item, restoredURL] : result.restoredItems)
    if (item.isRestoreAuthorized())
      gone.push_back({.url = item.destinationURL->standardized(), .identity = *item.restoreSourceIdentity});
  const bool isInLedger = !trashLedger || trashLedger->forget(gone);
  return appendAudit(CleanupAuditEntry::of(result, requested, source, date), isInLedger);
}

std::optional<ManualTrashAuditWrite> ManualTrashWorkRecorder::recordPurge(const TrashPurgeResult& result,
                                                                          TrashPurgeScope scope,
                                                                          Date date) const {
  prepareRecord(spareRoom(), result.requested, &TrashItem::url);
  const bool isInLedger = !trashLedger || trashLedger->settlePurge(result);
  if (result.notAttemptedCount() == std::ssize(result.requested)) return std::nullopt;
  return appendAudit(CleanupAuditEntry::of(result, scope, date), isInLedger);
}

ManualTrashAuditWrite ManualTrashWorkRecorder::appendAudit(CleanupAuditEntry entry, bool isInLedger) const {
  entry.id = runID;
  ManualTrashAuditWrite write = {.entry = entry.sanitizedForStorage(), .isInLedger = isInLedger};
  // The program may have been killed, or the ledger was full, after the history had it.
  auto stored = auditStore.loadEntries();
  if (std::ranges::find(stored, runID, &CleanupAuditEntry::id) != stored.end()) {
    write.persistedEntries = std::move(stored);
    return write;
  }
  auto appended = auditStore.appendReturningEntries(write.entry);
  if (appended.isWritten) {
    write.persistedEntries = std::move(appended.entries);
  } else {
    Log("ManualTrash")
        .error(fmt::format(
            "사람이 한 옮기기·되돌리기 기록을 정리 기록 파일에 쓰지 못했다: operation {} source {}",
            rawValue(entry.operation), rawValue(entry.source)));
  }
  return write;
}
