#pragma once

#include "AutoClean/AutoCleanStore.h"
#include "CleanerCore/History/CleanupAuditStore.h"

/// Brings what automatic cleanup does into the history of cleanups, each run once.
///
/// Before a run touches anything it notes that in the state, as a tally, and corrects the tally afterwards.
/// The history gets the entry at the end and the tally goes; when the program ended before, the tally stays
/// and is recorded later. So the history counts whatever was touched.
class AutoCleanHistory {
 public:
  AutoCleanHistory(AutoCleanStore store, CleanupAuditStore history)
      : store_(std::move(store)), history_(std::move(history)) {}

  /// Records the tallies that an earlier run left. False when one is still there.
  bool settleTallies();

  /// Adds the entry, unless the history has it, and drops the tally of the same id. It gets a date after
  /// that of the entry before. False when the tally is still there.
  bool record(CleanupAuditEntry entry);

 private:
  bool dropTally(const CleanupAuditEntry& recorded) const;

  AutoCleanStore store_;
  CleanupAuditStore history_;
  std::optional<Date> lastDate_;
};
