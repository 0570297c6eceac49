#include "TidewellUI/Session/MacTrashBatch.h"

#include <algorithm>

std::shared_ptr<const MacTrashBatch> MacTrashBatch::of(const std::vector<CleanedItem>& moved) {
  MacTrashBatch batch;
  std::ranges::copy_if(moved, std::back_inserter(batch.items), &CleanedItem::wasMovedToTrash);
  for (const CleanedItem& item : batch.items) {
    batch.bytes = saturatingSum(batch.bytes, item.sizeBytes());
    batch.isBytesLowerBound |= item.candidate.hasUnreadContent;
    batch.restorableCount += item.isRestoreAuthorized();
  }
  return std::make_shared<const MacTrashBatch>(std::move(batch));
}
