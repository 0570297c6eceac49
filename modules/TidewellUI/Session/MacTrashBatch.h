#pragma once

#include <memory>
#include <string_view>
#include <unordered_set>

#include "CleanerCore/Model/CleanResult.h"

/// What one move took to the Trash, as far as anybody knows what has become of it.
///
/// There can be many thousands of things, so nobody copies or changes it: whoever needs it shares it, and
/// every change makes another one, off the main thread.
struct MacTrashBatch {
  using Shared = std::shared_ptr<const MacTrashBatch>;

  std::vector<CleanedItem> items = {};  ///< Those that lie in the Trash.
  std::int64_t bytes = 0;
  bool isBytesLowerBound = false;
  /// How many of them can be told from everything else there. The others are neither put back nor deleted.
  std::int64_t identifiedCount = 0;
  std::int64_t blockedCount = 0;  ///< Those of them in whose places there is something new.

  std::int64_t movedCount = 0;  ///< With what has left the Trash.
  std::int64_t backCount = 0;   ///< Of that, what is in its place again.

  std::int64_t restorableCount() const { return identifiedCount - blockedCount; }
  std::vector<std::string> candidateIDs() const;

  static Shared of(const std::vector<CleanedItem>& moved);

  // What there is after a change, or the same batch when it has none of that

  static Shared withoutRestored(const Shared& batch,
                                const std::unordered_set<std::string_view>& candidateIDs);
  /// Others put things back and delete them, too. Asks the disk about each.
  static Shared lookedAt(const Shared& batch);
};
