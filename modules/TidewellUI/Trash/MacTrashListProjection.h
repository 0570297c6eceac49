#pragma once

#include "CleanerCore/Model/CleanResult.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// The pages from which things are moved to the Trash.
enum class MacTrashMoveOrigin { cleanup, insights };

/// Something that was moved to the Trash since the program started, and is still there.
struct MacTrashListRow {
  std::string id = {};              ///< The `TrashItem::key()`.
  CleanupCandidate candidate = {};  ///< As it was before the move.
  std::int64_t bytes = 0;
  bool isLowerBound = false;
  MacTrashMoveOrigin origin = {};
  Path destinationURL = {};  ///< Where it lies in the Trash.

  /// A backup has a number for a name, so people read what it is, and where it was.
  std::string displayName(const TidewellCopy& copy) const;
  Path displayPath() const;

  bool operator==(const MacTrashListRow&) const = default;
};

/// What else the user moved to the Trash from here, before the program started.
struct MacTrashEarlierSummary {
  std::int64_t count = 0;
  std::int64_t bytes = 0;
  bool isLowerBound = false;

  bool operator==(const MacTrashEarlierSummary&) const = default;
};

/// What the Trash page lists under "Moved by you".
struct MacTrashListProjection {
  std::vector<MacTrashListRow> thisRunRows = {};  ///< The latest first.
  std::optional<MacTrashEarlierSummary> earlier = {};
  bool showsRestoreLimitLine = false;  ///< Not all of it can be put back from here.
  std::int64_t unconfirmedCount = 0;

  static MacTrashListProjection of(const std::optional<CleanResult>& cleanup,
                                   const std::optional<CleanResult>& insights,
                                   const ManualTrashLedgerLoad& ledger,
                                   const MacTrashMovedByYouList& movedByYou);

  bool operator==(const MacTrashListProjection&) const = default;
};
