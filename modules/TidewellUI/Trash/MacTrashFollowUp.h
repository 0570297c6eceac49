#pragma once

#include <variant>

#include "TidewellUI/Session/MacTrashBatch.h"
#include "TidewellUI/Session/MacTrashPurgeOutcome.h"
#include "TidewellUI/Trash/MacTrashSizeState.h"

/// They are in the Trash, as far as anybody knows, and still take their space.
struct MacTrashBagged {
  bool operator==(const MacTrashBagged&) const = default;
};
/// None of them is in the Trash any more, and this app hasn't deleted them.
struct MacTrashEmptied {
  std::int64_t backCount = 0;  ///< Those that are where they were before.
  std::int64_t deletedCount = 0;
  bool operator==(const MacTrashEmptied&) const = default;
};
/// What became of a move; with an outcome, its things were deleted by this app.
using MacTrashFollowUpStage = std::variant<MacTrashBagged, MacTrashEmptied, MacTrashPurgeOutcome>;

/// What this app does about a move after its end, beside the batch itself.
struct MacTrashFollowUp {
  Uuid id = Uuid::random();
  std::optional<std::int64_t> usedBytesAtMove = {};       ///< On the whole disk.
  std::optional<Uuid> purgeRequestID = {};                ///< Of the latest deletion of the batch alone.
  std::optional<MacTrashPurgeOutcome> purgeOutcome = {};  ///< Of the latest deletion, also of other things.

  /// `trash` is all that lies there.
  MacTrashFollowUpStage stage(const MacTrashBatch& batch, const MacTrashSizeState& trash) const;

  bool operator==(const MacTrashFollowUp&) const = default;
};
