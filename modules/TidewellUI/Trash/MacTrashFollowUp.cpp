#include "TidewellUI/Trash/MacTrashFollowUp.h"

MacTrashFollowUpStage MacTrashFollowUp::stage(const MacTrashBatch& batch,
                                              const MacTrashSizeState& trash) const {
  const bool hasGone = batch.items.empty();
  const auto isTold = [&](const MacTrashPurgeOutcome& deletion) {
    const bool isOfBatch = deletion.requestID == purgeRequestID;
    if (!hasGone) return isOfBatch;
    // What it had left may have gone since. Any other may have left more than the batch.
    return deletion.leftCount() == 0 || (!isOfBatch && trash.itemCount > 0);
  };
  if (purgeOutcome && isTold(*purgeOutcome)) return *purgeOutcome;
  if (hasGone) return MacTrashEmptied{batch.backCount, batch.movedCount - batch.backCount};
  return MacTrashBagged();
}
