#pragma once

#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Safety/CleanupScope.h"
#include "TidewellUI/Session/MacTrashBatch.h"

/// What was moved to the Trash from a page and isn't back yet, with the places it may return to.
///
/// Like its batches it never changes. Each function gives what there is after something was done, and belongs
/// off the main thread.
struct RestorableMoves {
  /// One for each move, the latest last; never empty. Earlier ones stay for as long as anything of them is in
  /// the Trash.
  std::vector<MacTrashBatch::Shared> batches = {MacTrashBatch::of({})};
  CleanupScope scope = {};
  Date latestAt = {};  ///< When something was moved for the last time.

  const MacTrashBatch::Shared& latest() const { return batches.back(); }
  std::int64_t itemCount() const;
  std::int64_t restorableCount() const;
  /// Whether somebody may still want to put something back here, now or once its disk is there again. After a
  /// day the file manager's "Restore" is enough. Asks the disk until it finds one.
  bool mayBeUndone() const;

  RestorableMoves adding(const std::vector<CleanedItem>& moved, const CleanupScope& movedFrom) const;
  /// Without what was put back, and what had gone by then.
  RestorableMoves after(const RestoreResult& restored) const;
  /// Others change the Trash, too: finds out what of all this is still there. `remains` are what deletions
  /// left.
  RestorableMoves lookedAt(const std::vector<TrashPurgeFailure>& remains) const;
};
