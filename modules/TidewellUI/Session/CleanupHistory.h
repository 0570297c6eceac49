#pragma once

#include "CleanerCore/Trash/ManualTrashWorkRecorder.h"
#include "foundation/LatestWork.h"
#include "foundation/Observable.h"

/// What the history of cleanups says, for all models and pages at once.
///
/// Whoever moves, puts back or deletes something records that with a `recorder` on the thread that did the
/// work, and hands what became of it to `take`. What others write shows with the next `load`.
class CleanupHistory : public Observable {
 public:
  CleanupHistory(CleanupAuditStore store, std::optional<ManualTrashLedgerRecorder> trashLedger);

  Published<std::vector<CleanupAuditEntry>> entries{this};  ///< The newest 100, the latest first.
  Published<bool> isLoaded{this};
  Published<bool> isDamaged{this};  ///< There is a history, but nothing of it can be read.

  void load();
  ManualTrashWorkRecorder recorder(CleanupAuditSource source) const { return {store_, trashLedger_, source}; }
  void take(const ManualTrashAuditWrite& written);

 private:
  const CleanupAuditStore store_;
  const std::optional<ManualTrashLedgerRecorder> trashLedger_;
  LatestWork loading_;
};
