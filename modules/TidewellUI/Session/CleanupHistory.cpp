/*
 * Reads the recorded cleanups through `LatestWork` and publishes the outcome, while a write that
 * already brings its new entries replaces them without another read.
 */
#include "TidewellUI/Session/CleanupHistory.h"

CleanupHistory::CleanupHistory(CleanupAuditStore store, std::optional<ManualTrashLedgerRecorder> trashLedger)
    : store_(std::move(store)), trashLedger_(std::move(trashLedger)) {
  load();
}

void CleanupHistory::load() {
  struct Loaded {
    std::vector<CleanupAuditEntry> entries;
    bool isDamaged = false;
  };
  loading_.start(
      [recorder = recorder({}), isStart = !*isLoaded] {
        recorder.settleUnfinished();
        if (isStart && recorder.trashLedger) recorder.trashLedger->mendNotes();
        Loaded loaded = {recorder.auditStore.loadEntries()};
        // One readable entry is enough to keep this false, as the store is asked about damage only
        // when the list came back empty.
        loaded.isDamaged = loaded.entries.empty() && recorder.auditStore.isDamaged();
        return loaded;
      },
      [this](Loaded loaded) {
        entries = std::move(loaded.entries);
        isDamaged = loaded.isDamaged;
        isLoaded = true;
      });
}

void CleanupHistory::take(const ManualTrashAuditWrite& written) {
  if (!written.persistedEntries) return;
  entries = *written.persistedEntries;
  isDamaged = false;
  isLoaded = true;
  if (loading_.isRunning()) load();  // It may have read the history before this was in it.
}
