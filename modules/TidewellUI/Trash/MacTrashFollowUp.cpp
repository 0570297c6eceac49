#include "TidewellUI/Trash/MacTrashFollowUp.h"

MacTrashFollowUpStage MacTrashFollowUp::stage(const MacTrashBatch& batch) const {
  const bool hasGone = batch.items.empty();
  const auto isTold = [&](const MacTrashPurgeOutcome& deletion) {
    // What a deletion of the batch had left may have gone since. Any other may have left the batch.
    return deletion.requestID == purgeRequestID ? !hasGone || deletion.leftCount() == 0 : hasGone;
  };
  if (purgeOutcome && isTold(*purgeOutcome)) return *purgeOutcome;
  if (hasGone) return MacTrashEmptied{batch.backCount, batch.movedCount - batch.backCount};
  return MacTrashBagged();
}
