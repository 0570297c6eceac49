#pragma once

#include <vector>

#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Safety/CleanupScope.h"

/// Puts what a cleanup moved to the Trash back where it came from.
///
/// It takes back only the very item that was moved there, unchanged, and only to a folder that is there and
/// that a cleanup may touch. Nothing is replaced, and no folder is made. What it refuses stays in the Trash.
/// Of two things from one place, the first of the list goes back: let it be the latest.
struct TrashRestoreService {
  /// `scope` is that of the cleanup. When the task is cancelled, the items
  /// that it didn't come to are in neither list.
  static RestoreResult restore(const std::vector<CleanedItem>& items, const CleanupScope& scope);
};
