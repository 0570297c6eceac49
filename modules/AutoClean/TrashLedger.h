#pragma once

#include <functional>
#include <vector>

#include "AutoClean/AutoCleanState.h"

/// Rules for the list of what automatic cleanup moved to the Trash.
struct TrashLedger {
  /// With so many entries nothing more is moved to the Trash.
  static constexpr size_t maximumEntryCount = 2000;

  /// What has been in the Trash long enough to be emptied now.
  static std::vector<TrashLedgerEntry> dueEntries(const std::vector<TrashLedgerEntry>& ledger, Date now);

  /// The ledger after the user took over: nothing in it is emptied any more.
  static std::vector<TrashLedgerEntry> handedToUser(std::vector<TrashLedgerEntry> ledger);

  /// The ledger without what was left to the user and is gone from the Trash.
  static std::vector<TrashLedgerEntry> pruned(
      std::vector<TrashLedgerEntry> ledger,
      const std::function<bool(const TrashLedgerEntry&)>& mayStillExist);
};
