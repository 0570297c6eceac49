#pragma once

#include <map>

#include "CleanerCore/Trash/ManualTrashLedgerStore.h"
#include "TidewellUI/Session/MacTrashBatch.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// The pages from which things are moved to the Trash.
enum class MacTrashMoveOrigin { cleanup, insights };

/// What was moved since the program started and not put back, by the page that it was moved from.
using MacTrashMovesOfThisRun = std::map<MacTrashMoveOrigin, std::vector<MacTrashBatch::Shared>>;

/// What the user has moved to the Trash from here and what still lies there.
struct MacTrashMovedByYouList {
  std::map<std::string, TrashItem> items = {};  ///< By `TrashItem::key()`.
  std::int64_t unconfirmedCount = 0;            ///< Nobody can tell now whether these are still there.
  std::int64_t deviceBackupCount = 0;           ///< Backups of phones and tablets among the items.

  bool operator==(const MacTrashMovedByYouList&) const = default;
};

/// Something that was moved to the Trash since the program started, and is still there.
struct MacTrashListRow {
  std::string id = {};              ///< The `TrashItem::key()`.
  CleanupCandidate candidate = {};  ///< As it was before the move.
  std::int64_t bytes = 0;
  bool isLowerBound = false;
  MacTrashMoveOrigin origin = {};
  Path destinationURL = {};  ///< Where it lies in the Trash.
  std::string place = {};    ///< Where it was, for people.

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

/// What the Trash page lists under "Moved by you". There can be many thousands, so pages share it.
struct MacTrashListProjection {
  std::vector<MacTrashListRow> thisRunRows = {};  ///< The latest first.
  std::optional<MacTrashEarlierSummary> earlier = {};
  bool showsRestoreLimitLine = false;  ///< Not all of it can be put back from here.
  std::int64_t unconfirmedCount = 0;

  /// Takes its time, so it belongs off the main thread.
  static MacTrashListProjection of(const MacTrashMovesOfThisRun& moves, const ManualTrashLedgerLoad& ledger,
                                   const MacTrashMovedByYouList& movedByYou);

  bool operator==(const MacTrashListProjection&) const = default;
};
