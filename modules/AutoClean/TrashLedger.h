#pragma once

#include <functional>
#include <vector>

#include "AutoClean/AutoCleanState.h"
#include "AutoClean/AutoCleanTarget.h"
#include "CleanerCore/Trash/TrashLook.h"

/// Rules for the list of what automatic cleanup moved to the Trash.
struct TrashLedger {
  /// So many are remembered at most: of what is still to be emptied, and of what left the Trash.
  static constexpr std::int64_t maximumEntryCount = 2000;

  /// How many more things may be moved to the Trash and emptied later.
  static std::int64_t roomIn(const std::vector<TrashLedgerEntry>& ledger);

  /// What people had their week to take out.
  static std::vector<TrashLedgerEntry> dueEntries(const std::vector<TrashLedgerEntry>& ledger, Date now);

  /// The ledger after the user took over: nothing in it is emptied any more.
  static std::vector<TrashLedgerEntry> handedToUser(std::vector<TrashLedgerEntry> ledger);

  /// Takes out of the ledger what isn't in the Trash any more, or isn't ours. It stays known as something
  /// that people may have put back, and when there are too many, those that lie back in their place stay.
  static void letGo(AutoCleanState& state, const std::function<bool(const TrashLedgerEntry&)>& hasLeft);

  /// The state after a look at what people did with the Trash. What lies on a volume that isn't there now has
  /// not left it.
  static AutoCleanState followingUser(AutoCleanState state);

  /// Whether `target` was in the Trash before, and nobody has worked with it since.
  static bool wasTakenBack(const AutoCleanTarget& target, const AutoCleanState& state);

  /// Whether the item, or a copy, lies where it came from: something is there, and nobody has built it since.
  static bool mayBeBack(const TrashLedgerEntry& entry);

  static TrashedState stateOf(const TrashLedgerEntry& entry);
  /// Whether somebody put or changed something in the item since it was moved.
  static bool wasUsedSince(const TrashLedgerEntry& entry);
};
