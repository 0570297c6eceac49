#pragma once

#include <set>

#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Safety/CleanupScope.h"

/// What was moved to the Trash since there was last nothing to put back, with the places it may return to.
struct RestorableMoves {
  CleanResult result;  ///< The failures and the end are those of the last move.
  CleanupScope scope;

  /// After another move. `earlier` goes on with it for as long as any of it can be put back.
  static RestorableMoves adding(const std::optional<CleanResult>& earlier,
                                const std::optional<CleanupScope>& earlierScope, CleanResult latest,
                                const CleanupScope& scope);
};

/// What's left of a move once some of it is back; nothing when that was all.
std::optional<CleanResult> removingRestored(CleanResult moved, const RestoreResult& restored);
