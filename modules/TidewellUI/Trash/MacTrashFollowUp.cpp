#include "TidewellUI/Trash/MacTrashFollowUp.h"

MacTrashFollowUpStage MacTrashFollowUp::stage(const MacTrashBatch& batch) const {
  // What the deletion had left may have gone since.
  const bool isOutdated = batch.items.empty() && purgeOutcome && purgeOutcome->leftCount() > 0;
  if (purgeOutcome && !isOutdated) return *purgeOutcome;
  if (batch.items.empty()) return MacTrashEmptied{batch.backCount, batch.movedCount - batch.backCount};
  return MacTrashBagged();
}

void MacTrashFollowUp::notePurgeStarted(const Uuid& requestID) {
  if (!purgeOutcome) purgeRequestID = requestID;
}

void MacTrashFollowUp::notePurgeFinished(const MacTrashPurgeOutcome& outcome) {
  if (!purgeOutcome && purgeRequestID == outcome.requestID) purgeOutcome = outcome;
}
