#pragma once

#include "CleanerCore/Trash/ManualTrashLedgerStore.h"

/// Writes into the ledger what the user moves to the Trash and takes back.
///
/// Calls return when it's written, so they belong off the main thread. They are false when that may succeed
/// another time, as on a full disk: it's logged, and the user's work goes on.
class ManualTrashLedgerRecorder {
 public:
  explicit ManualTrashLedgerRecorder(ManualTrashLedgerStore store) : store_(std::move(store)) {}

  bool recordMoves(const CleanResult& result, CleanupAuditSource source, Date movedAt) const;
  /// These items have left the Trash.
  bool forget(const std::vector<TrashItem>& gone) const;
  /// The purge has ended. What was deleted is forgotten; what is left of an item is known from now on as it
  /// is.
  bool settlePurge(const TrashPurgeResult& result) const;

  /// A power cut can take the place out of the notes of what was moved in the moments before, and with a new
  /// login name they name one that isn't there. The ledger knows it, and so file managers can put those
  /// things back again.
  void mendNotes() const;

 private:
  ManualTrashLedgerStore store_;
};
