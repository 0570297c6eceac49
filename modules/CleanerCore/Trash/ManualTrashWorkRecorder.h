#pragma once

#include "CleanerCore/History/CleanupAuditStore.h"
#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Trash/ManualTrashLedgerRecorder.h"
#include "CleanerCore/Trash/SpareRoom.h"
#include "CleanerCore/Trash/UnfinishedTrashWork.h"

/// What became of an entry for the history of cleanups.
struct ManualTrashAuditWrite {
  CleanupAuditEntry entry = {};  ///< In its stored form.
  /// The history with it; absent when it could not be written.
  std::optional<std::vector<CleanupAuditEntry>> persistedEntries = {};
  bool isInLedger = true;  ///< Or the ledger needn't have it.

  bool isWhole() const { return persistedEntries && isInLedger; }
  bool operator==(const ManualTrashAuditWrite&) const = default;
};

/// Records one run in which the user cleaned up, put things back or deleted them from the Trash: in the
/// ledger of what lies in the Trash, and then in the history. So what the history has is settled, whenever
/// the program is killed.
///
/// Calls wait for the disk, so they belong to the task that did the work.
struct ManualTrashWorkRecorder {
  CleanupAuditStore auditStore;
  std::optional<ManualTrashLedgerRecorder> trashLedger;  ///< Absent when there is no place for one.
  CleanupAuditSource source;
  Uuid runID = Uuid::random();  ///< Its entry in the history has the same.

  /// To be held from before the work until `settle` knows that it's recorded: if the program is killed on the
  /// way, or can't write, `settleUnfinished` records what had been done.
  [[nodiscard]] std::optional<TrashWorkNote> note(UnfinishedTrashWork work) const;
  /// Nothing is to be recorded without a `record`.
  void settle(const std::optional<TrashWorkNote>& note,
              const std::optional<ManualTrashAuditWrite>& record) const;
  /// Records what earlier work did, and mends the notes in the Trash that it left unfinished. What can't be
  /// recorded yet, such as what it did on a disk that isn't there, waits for a month at most.
  void settleUnfinished() const;

  /// These two give nothing when there was nothing to do: all had gone, or had been made anew by its program.
  std::optional<ManualTrashAuditWrite> recordClean(const CleanResult& result,
                                                   const std::vector<CleanupCandidate>& requested,
                                                   CleaningMode mode, Date date = Date::now()) const;
  std::optional<ManualTrashAuditWrite> recordRestore(const RestoreResult& result,
                                                     const std::vector<CleanedItem>& requested,
                                                     Date date = Date::now()) const;

  /// Nothing when the purge was stopped before its first item.
  std::optional<ManualTrashAuditWrite> recordPurge(const TrashPurgeResult& result, TrashPurgeScope scope,
                                                   Date date = Date::now()) const;

  SpareRoom spareRoom() const { return {ownFolder()}; }

 private:
  Path ownFolder() const { return auditStore.fileURL().parent(); }
  void settleUnfinished(const TrashWorkNote& note) const;
  /// Whether all of it is recorded now.
  bool record(const UnfinishedTrashWork& work) const;
  ManualTrashAuditWrite appendAudit(CleanupAuditEntry entry, bool isInLedger) const;
};
