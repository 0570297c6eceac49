#include "TidewellUI/Session/MacTrashPurgeOutcome.h"

#include "foundation/SharedLarge.h"

MacTrashPurgeOutcome MacTrashPurgeOutcome::of(TrashPurgeResult result) {
  return {.requestedCount = std::ssize(result.requested),
          .deletedCount = std::ssize(result.purged),
          .deletedBytes = result.purgedBytes(),
          .isDeletedBytesLowerBound = result.isPurgedBytesLowerBound(),
          .leftAloneCount = std::ssize(result.leftAlone),
          .wasStopped = result.wasStopped,
          .failed = makeSharedLarge<std::vector<TrashPurgeFailure>>(std::move(result.failed))};
}
