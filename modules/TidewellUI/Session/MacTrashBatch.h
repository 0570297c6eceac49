#pragma once

#include <memory>
#include <unordered_set>

#include "CleanerCore/Model/CleanResult.h"
#include "CleanerCore/Model/TrashPurgeResult.h"
#include "CleanerCore/Trash/TrashLook.h"

/// What one move took to the Trash, as far as anybody knows what has become of it.
///
/// There can be many thousands of things, so nobody copies or changes it: whoever needs it shares it, and
/// every change makes another one, off the main thread.
struct MacTrashBatch {
  using Shared = std::shared_ptr<const MacTrashBatch>;
  using Keys = std::unordered_set<std::string>;
  /// Things of a list that never changes, for whoever wants to put them back.
  struct Items {
    std::shared_ptr<const void> list;
    std::vector<const CleanedItem*> items;

    /// Belongs off the main thread.
    std::vector<CleanedItem> copied() const;
  };

  std::vector<CleanedItem> items = {};    ///< Those that haven't left the Trash, as far as anybody knows.
  std::vector<TrashedState> states = {};  ///< Of each of them.
  std::int64_t bytes = 0;
  bool isBytesLowerBound = false;
  std::int64_t restorableCount = 0, deletableCount = 0;

  std::int64_t movedCount = 0;  ///< With what has left the Trash.
  std::int64_t backCount = 0;   ///< Of that, what is in its place again.

  static Shared of(const std::vector<CleanedItem>& moved);
  static Items itemsOf(const Shared& batch);

  // What there is after a change, or the same batch when it has none of that

  /// These have left the Trash. Things are known by `TrashItem::key()`.
  static Shared without(const Shared& batch, const Keys& back, const Keys& gone);
  /// With what a deletion left of things.
  static Shared afterDeletion(const Shared& batch, const std::vector<TrashPurgeFailure>& remains);
  /// Others put things back and delete them, too. Asks the disk about each.
  static Shared lookedAt(const Shared& batch, TrashLook& look);
};
