#pragma once

#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Safety/CleanupScope.h"
#include "TidewellUI/Session/MacTrashBatch.h"

/// What was moved to the Trash from a page and isn't back yet, with the places it may return to.
///
/// Like its batches it never changes. Each function gives what there is after something was done, and belongs
/// off the main thread.
struct RestorableMoves {
  /// One for each move, the latest last; never empty. Earlier ones stay for as long as they hold anything
  /// that can come back.
  std::vector<MacTrashBatch::Shared> batches = {MacTrashBatch::of({})};
  CleanupScope scope = {};

  const MacTrashBatch::Shared& latest() const { return batches.back(); }

  // Those of the things with these ids that can be put back
  std::vector<CleanedItem> restorable(const std::vector<std::string>& candidateIDs) const;
  bool hasRestorable(const std::vector<std::string>& candidateIDs) const;  ///< Takes no time.

  RestorableMoves adding(const std::vector<CleanedItem>& moved, const CleanupScope& movedFrom) const;
  RestorableMoves removing(const std::vector<RestoredCleanedItem>& restored) const;
};
