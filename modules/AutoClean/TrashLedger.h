#pragma once

#include <functional>
#include <set>
#include <vector>

#include "AutoClean/AutoCleanState.h"
#include "AutoClean/AutoCleanTarget.h"
#include "CleanerCore/Trash/TrashLook.h"

/// Rules for the list of what automatic cleanup moved to the Trash.
struct TrashLedger {
  /// So many are remembered at most: of what is still to be emptied, of what is left to the user, and of what
  /// left the Trash.
  static constexpr std::int64_t maximumEntryCount = 2000;

  /// How many more things may be moved to the Trash and emptied later.
  static std::int64_t roomIn(const std::vector<TrashLedgerEntry>& ledger);

  /// Counts today for all that lies in the Trash, once, however often somebody sets the clock. Days on which
  /// nobody could take it out don't count, be it that the computer was off, the program closed or the disk
  /// elsewhere.
  static void countDay(AutoCleanState& state, Date now);
  /// What people could take out on as many whole days as they are promised. Whoever comes back after longer
  /// than that has a day more, and doesn't find the Trash emptied at once.
  static std::vector<TrashLedgerEntry> dueEntries(const AutoCleanState& state, Date now);

  /// The ledger after the user took over: nothing in it is emptied any more.
  static std::vector<TrashLedgerEntry> handedToUser(std::vector<TrashLedgerEntry> ledger);

  /// Adds what was moved just now. Whatever the ledger had for the same places lies there no more.
  static void append(std::vector<TrashLedgerEntry> moved, AutoCleanState& state);

  /// Takes out of the ledger what isn't in the Trash any more, or isn't ours, though no run emptied it. It
  /// stays known as something that people may have taken back.
  static void letGo(AutoCleanState& state, const std::function<bool(const TrashLedgerEntry&)>& hasLeft);
  /// The same for what a run emptied. People may have copied it out before, so its content stays known. What
  /// is built in its old place is something else.
  static void letGoEmptied(AutoCleanState& state, const std::set<Uuid>& emptied);

  /// The state after a look at what people did with the Trash. What lies on a volume that isn't there now has
  /// not left it.
  static AutoCleanState followingUser(AutoCleanState state);

  /// Whether `target` was in the Trash before, or is a copy of what was, and nobody has worked with it since.
  static bool wasTakenBack(const AutoCleanTarget& target, const AutoCleanState& state);

  static TrashedState stateOf(const TrashLedgerEntry& entry);
  /// Whether somebody, or a program that still ran, put or changed something in the item since it was moved.
  static bool wasUsedSince(const TrashLedgerEntry& entry);
  /// Whether the item was thrown away once more after the entry was made. Then it's somebody else's.
  static bool isOutdated(const TrashLedgerEntry& entry);
};
