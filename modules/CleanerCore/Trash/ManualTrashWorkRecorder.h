#pragma once

#include "CleanerCore/History/CleanupAuditStore.h"
#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Trash/ManualTrashLedgerRecorder.h"

/// What became of an entry for the history of cleanups.
struct ManualTrashAuditWrite {
  CleanupAuditEntry entry = {};  ///< In its stored form.
  /// The history with it; absent when it could not be written.
  std::optional<std::vector<CleanupAuditEntry>> persistedEntries = {};

  bool operator==(const ManualTrashAuditWrite&) const = default;
};

/// Records what the user cleaned up, put back or deleted from the Trash: in the history, and then in the
/// ledger of what lies in the Trash, also when the history could not be written.
///
/// Calls wait for the disk, so they belong to the task that did the work.
struct ManualTrashWorkRecorder {
  CleanupAuditStore auditStore;
  std::optional<ManualTrashLedgerRecorder> trashLedger;  ///< Absent when there is no place for one.
  CleanupAuditSource source;

  ManualTrashAuditWrite recordClean(const CleanResult& result, const std::vector<CleanupCandidate>& requested,
                                    CleaningMode mode) const;
  ManualTrashAuditWrite recordRestore(const RestoreResult& result,
                                      const std::vector<CleanedItem>& requested) const;

  /// To be called before a purge: when the program is killed on the way, what is left of an item can still be
  /// told from others, and deleted.
  void beginPurge(const std::vector<TrashItem>& items) const;
  /// Nothing when the purge was stopped before its first item.
  std::optional<ManualTrashAuditWrite> recordPurge(const TrashPurgeResult& result,
                                                   TrashPurgeScope scope) const;

 private:
  ManualTrashAuditWrite appendAudit(const CleanupAuditEntry& entry) const;
};
