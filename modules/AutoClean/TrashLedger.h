#pragma once

#include <vector>

#include "AutoClean/AutoCleanState.h"
#include "AutoClean/AutoCleanTarget.h"
#include "CleanerCore/Trash/TrashLook.h"

/// Rules for the list of what automatic cleanup moved to the Trash.
struct TrashLedger {
  /// With so many entries nothing more is moved to the Trash.
  static constexpr size_t maximumEntryCount = 2000;

  /// What has been in the Trash long enough to be emptied now.
  static std::vector<TrashLedgerEntry> dueEntries(const std::vector<TrashLedgerEntry>& ledger, Date now);

  /// The ledger after the user took over: nothing in it is emptied any more.
  static std::vector<TrashLedgerEntry> handedToUser(std::vector<TrashLedgerEntry> ledger);

  /// The ledger with what was moved just now. Whatever it had for the same places lies there no more.
  static std::vector<TrashLedgerEntry> appending(std::vector<TrashLedgerEntry> moved,
                                                 std::vector<TrashLedgerEntry> ledger);

  /// The state after a look at what people did with the Trash: without what is gone, and with what they took
  /// back. What lies on a volume that isn't there now is not gone.
  static AutoCleanState followingUser(AutoCleanState state, Date now);

  /// Whether `target` was in the Trash before, and nobody has worked with it since it came back.
  static bool wasTakenBack(const AutoCleanTarget& target, const AutoCleanState& state);

  static TrashedState stateOf(const TrashLedgerEntry& entry);
  /// Whether somebody, or a program that still ran, put or changed something in the item since it was moved.
  static bool wasUsedSince(const TrashLedgerEntry& entry);
  /// Whether the item was thrown away once more after the entry was made. Then it's somebody else's.
  static bool isOutdated(const TrashLedgerEntry& entry);
};
