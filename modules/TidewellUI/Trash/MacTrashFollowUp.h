#pragma once

#include <memory>
#include <variant>

#include "TidewellUI/Session/MacTrashBatch.h"
#include "TidewellUI/Trash/MacTrashPurgeOutcome.h"

/// They are in the Trash, as far as anybody knows, and still take their space.
struct MacTrashBagged {
  bool operator==(const MacTrashBagged&) const = default;
};
/// None of them is in the Trash any more, and this app hasn't deleted them as a batch.
struct MacTrashEmptied {
  std::int64_t backCount = 0;  ///< Those that are where they were before.
  std::int64_t deletedCount = 0;
  bool operator==(const MacTrashEmptied&) const = default;
};
/// What became of a move; with an outcome, its things were deleted by this app.
using MacTrashFollowUpStage = std::variant<MacTrashBagged, MacTrashEmptied, MacTrashPurgeOutcome>;

/// What was read of a batch.
struct MacTrashBatchLook {
  std::shared_ptr<const MacTrashBatch> before = {};
  std::shared_ptr<const MacTrashBatch> inTrash = {};  ///< The same one when all of it is still there.
  std::int64_t backCount = 0;                         ///< How many of the others are back in their places.
  std::int64_t blockedCount = 0;               ///< Those in the Trash in whose places there is something new.
  std::optional<std::int64_t> usedBytes = {};  ///< On the whole disk.

  /// Asks the disk about each of the things, so it belongs off the main thread.
  static MacTrashBatchLook at(std::shared_ptr<const MacTrashBatch> batch);
};

/// Follows what one move put into the Trash until it is gone from there.
///
/// It looks at nothing by itself. Whoever keeps it tells it what was read or done meanwhile.
struct MacTrashFollowUp {
  Uuid id = {};
  std::shared_ptr<const MacTrashBatch> batch = {};  ///< What of it lies in the Trash; never null.
  std::int64_t movedCount = 0;
  std::int64_t backCount = 0;
  std::int64_t blockedCount = 0;
  std::optional<std::int64_t> usedBytesAtMove = {};  ///< On the whole disk.
  std::optional<std::int64_t> usedBytesNow = {};
  std::optional<Uuid> purgeRequestID = {};
  std::optional<MacTrashPurgeOutcome> purgeOutcome = {};

  /// Nothing when none of them went to the Trash.
  static std::optional<MacTrashFollowUp> of(std::shared_ptr<const MacTrashBatch> moved);

  MacTrashFollowUpStage stage() const;
  std::int64_t leftTrashCount() const { return movedCount - std::ssize(batch->items); }
  /// How many can still come back, as far as anybody knows.
  std::int64_t restorableCount() const { return batch->restorableCount - blockedCount; }

  /// A look at anything but the present batch is no news.
  void update(const MacTrashBatchLook& look);
  void noteRestored(const std::vector<CleanedItem>& restored);
  void notePurgeStarted(const Uuid& requestID);
  /// An outcome that belongs to another request is no news.
  void notePurgeFinished(const MacTrashPurgeOutcome& outcome);

  bool operator==(const MacTrashFollowUp&) const = default;
};
