#include "CleanerCore/Trash/ManualTrashWorkRecorder.h"

#include <algorithm>
#include <fmt/format.h>

#include "foundation/Log.h"

std::optional<TrashWorkNote> ManualTrashWorkRecorder::note(UnfinishedTrashWork work) const {
  settleUnfinished();
  work.id = runID;
  work.source = source;
  return TrashWorkNote::write(work, noteFile());
}

void ManualTrashWorkRecorder::settleUnfinished() const {
  const auto leftover = TrashWorkNote::leftover(noteFile());
  const auto work = leftover ? leftover->work() : std::nullopt;
  if (work && !isRecorded(*work))
    ManualTrashWorkRecorder{auditStore, trashLedger, work->source, work->id}.record(*work);
}

bool ManualTrashWorkRecorder::isRecorded(const UnfinishedTrashWork& work) const {
  return std::ranges::any_of(auditStore.loadEntries(),
                             [&](const CleanupAuditEntry& entry) { return entry.id == work.id; });
}

void ManualTrashWorkRecorder::record(const UnfinishedTrashWork& work) const {
  if (const auto moved = work.moved(); !moved.cleanedItems.empty())
    recordClean(moved, work.moving, CleaningMode::moveToTrash, work.startedAt);
  if (const auto restored = work.restored(); !restored.restoredItems.empty())
    recordRestore(restored, work.restoring, work.startedAt);
  if (const auto purged = work.purged(); !purged.purged.empty() || !purged.failed.empty())
    recordPurge(purged, work.purgeScope, work.startedAt);
}

ManualTrashAuditWrite ManualTrashWorkRecorder::recordClean(const CleanResult& result,
                                                           const std::vector<CleanupCandidate>& requested,
                                                           CleaningMode mode, Date date) const {
  if (trashLedger && mode == CleaningMode::moveToTrash) trashLedger->recordMoves(result, source, date);
  return appendAudit(CleanupAuditEntry::of(result, requested, source, mode, date));
}

ManualTrashAuditWrite ManualTrashWorkRecorder::recordRestore(const RestoreResult& result,
                                                             const std::vector<CleanedItem>& requested,
                                                             Date date) const {
  std::vector<TrashItem> gone;
  for (const auto& [item, restoredURL] : result.restoredItems)
    if (item.isRestoreAuthorized())
      gone.push_back({.url = item.destinationURL->standardized(), .identity = *item.restoreSourceIdentity});
  if (trashLedger) trashLedger->forget(gone);
  return appendAudit(CleanupAuditEntry::of(result, requested, source, date));
}

void ManualTrashWorkRecorder::beginPurge(const std::vector<TrashItem>& items) const {
  if (trashLedger) trashLedger->beginPurge(items);
}

std::optional<ManualTrashAuditWrite> ManualTrashWorkRecorder::recordPurge(const TrashPurgeResult& result,
                                                                          TrashPurgeScope scope,
                                                                          Date date) const {
  if (trashLedger) trashLedger->settlePurge(result);
  if (result.notAttemptedCount() == std::ssize(result.requested)) return std::nullopt;
  return appendAudit(CleanupAuditEntry::of(result, scope, date));
}

ManualTrashAuditWrite ManualTrashWorkRecorder::appendAudit(CleanupAuditEntry entry) const {
  entry.id = runID;
  ManualTrashAuditWrite write = {.entry = entry.sanitizedForStorage()};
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
