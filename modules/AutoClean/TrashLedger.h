#pragma once

#include <vector>

#include "AutoClean/AutoCleanState.h"
#include "CleanerCore/Trash/TrashContents.h"

/// Rules for the list of what automatic cleanup moved to the Trash.
struct TrashLedger {
  /// With so many entries nothing more is moved to the Trash.
  static constexpr size_t maximumEntryCount = 2000;

  /// What has been in the Trash long enough to be emptied now.
  static std::vector<TrashLedgerEntry> dueEntries(const std::vector<TrashLedgerEntry>& ledger, Date now);

  /// The ledger after the user took over: nothing in it is emptied any more.
  static std::vector<TrashLedgerEntry> handedToUser(std::vector<TrashLedgerEntry> ledger);

  /// The ledger without what was left to the user and is gone from the Trash. What lies on a volume that
  /// isn't there now is not gone.
  static std::vector<TrashLedgerEntry> pruned(std::vector<TrashLedgerEntry> ledger);

  static TrashItemPresence presence(const TrashLedgerEntry& entry);
};
