#pragma once

#include <map>

#include "CleanerCore/Trash/ManualTrashLedgerStore.h"
#include "TidewellUI/Session/MacTrashBatch.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// The pages from which things are moved to the Trash.
enum class MacTrashMoveOrigin { cleanup, insights };

/// What was moved since the program started and not put back, by the page that it was moved from.
using MacTrashMovesOfThisRun = std::map<MacTrashMoveOrigin, std::vector<MacTrashBatch::Shared>>;

/// What the user has moved to the Trash from here and what hasn't left it since.
struct MacTrashMovedByYouList {
  struct Thing {
    TrashItem item = {};
    TrashedState state = {};

    bool operator==(const Thing&) const = default;
  };
  std::map<std::string, Thing> things = {};  ///< By `TrashItem::key()`.

  bool operator==(const MacTrashMovedByYouList&) const = default;
};

/// Something that was moved to the Trash since the program started, and hasn't left it.
struct MacTrashListRow {
  std::string id = {};  ///< The `TrashItem::key()`.
  CleanedItem item = {};
  TrashedState state = {};
  std::int64_t bytes = 0;
  bool isLowerBound = false;
  MacTrashMoveOrigin origin = {};
  std::string place = {};  ///< Where it was, for people.
  std::string disk = {};   ///< The name of the one that it lies on.

  /// A backup has a number for a name, so people read what it is.
  std::string displayName(const TidewellCopy& copy) const;

  bool operator==(const MacTrashListRow&) const = default;
};

/// What else the user moved to the Trash from here, before the program started.
struct MacTrashEarlierSummary {
  std::int64_t count = 0;
  std::int64_t bytes = 0;
  bool isLowerBound = false;

  bool operator==(const MacTrashEarlierSummary&) const = default;
};

/// Those of them that aren't whole, by what they are.
struct MacTrashEarlierNote {
  TrashedState state = {};
  std::string disk = {};  ///< Only for those that are out of reach.
  std::int64_t count = 0;

  bool operator==(const MacTrashEarlierNote&) const = default;
};

/// What the Trash page lists under "Moved by you". There can be many thousands, so pages share it.
struct MacTrashListProjection {
  std::vector<MacTrashListRow> thisRunRows = {};  ///< The latest first.
  std::int64_t restorableCount = 0;               ///< How many of these can be put back now.
  std::optional<MacTrashEarlierSummary> earlier = {};
  std::vector<MacTrashEarlierNote> earlierNotes = {};

  /// Takes its time, so it belongs off the main thread.
  static MacTrashListProjection of(const MacTrashMovesOfThisRun& moves, const ManualTrashLedgerLoad& ledger,
                                   const MacTrashMovedByYouList& movedByYou);

  bool operator==(const MacTrashListProjection&) const = default;
};
