#include "CleanerCore/Trash/ManualTrashWorkRecorder.h"

#include <fmt/format.h>

#include "foundation/Log.h"

ManualTrashAuditWrite ManualTrashWorkRecorder::recordClean(const CleanResult& result,
                                                           const std::vector<CleanupCandidate>& requested,
                                                           CleaningMode mode) const {
  auto write = appendAudit(CleanupAuditEntry::of(result, requested, source, mode, Date::now()));
  if (trashLedger && mode == CleaningMode::moveToTrash) trashLedger->recordMoves(result, source, Date::now());
  return write;
}

ManualTrashAuditWrite ManualTrashWorkRecorder::recordRestore(
    const RestoreResult& result, const std::vector<CleanedItem>& requested) const {
  auto write = appendAudit(CleanupAuditEntry::of(result, requested, source, Date::now()));
  std::vector<TrashItem> gone;
  for (const auto& [item, restoredURL] : result.restoredItems)
    if (item.isRestoreAuthorized())
      gone.push_back({.url = item.destinationURL->standardized(), .identity = *item.restoreSourceIdentity});
  if (trashLedger) trashLedger->forget(gone);
  return write;
}

void ManualTrashWorkRecorder::beginPurge(const std::vector<TrashItem>& items) const {
  if (trashLedger) trashLedger->beginPurge(items);
}

std::optional<ManualTrashAuditWrite> ManualTrashWorkRecorder::recordPurge(const TrashPurgeResult& result,
                                                                          TrashPurgeScope scope) const {
  std::optional<ManualTrashAuditWrite> write;
  if (result.notAttemptedCount() < std::ssize(result.requested))
    write = appendAudit(CleanupAuditEntry::of(result, scope, Date::now()));
  if (trashLedger) trashLedger->settlePurge(result);
  return write;
}

ManualTrashAuditWrite ManualTrashWorkRecorder::appendAudit(const CleanupAuditEntry& entry) const {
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
