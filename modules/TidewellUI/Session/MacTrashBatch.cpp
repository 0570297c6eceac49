#include "TidewellUI/Session/MacTrashBatch.h"

#include <algorithm>

#include "CleanerCore/Trash/TrashPresence.h"
#include "foundation/FileStatus.h"
#include "foundation/SharedLarge.h"

namespace {

MacTrashBatch::Shared batchOf(std::vector<CleanedItem> items, std::int64_t movedCount, std::int64_t backCount,
                              std::int64_t blockedCount) {
  MacTrashBatch batch = {.items = std::move(items),
                         .blockedCount = blockedCount,
                         .movedCount = movedCount,
                         .backCount = backCount};
  for (const CleanedItem& item : batch.items) {
    batch.bytes = saturatingSum(batch.bytes, item.sizeBytes());
    batch.isBytesLowerBound |= item.candidate.hasUnreadContent;
    batch.identifiedCount += item.isRestoreAuthorized();
  }
  return makeSharedLarge<MacTrashBatch>(std::move(batch));
}

/// Whether the very thing is where it came from, changed or not.
bool isBack(const CleanedItem& item) {
  const auto found = FileResourceIdentity::of(item.candidate.url);
  return found && found->systemFileNumber == item.restoreSourceIdentity->systemFileNumber
         && found->systemNumber == item.restoreSourceIdentity->systemNumber;
}

}  // namespace

std::vector<std::string> MacTrashBatch::candidateIDs() const {
  std::vector<std::string> ids;
  for (const CleanedItem& item : items) ids.push_back(item.candidate.id);
  return ids;
}

MacTrashBatch::Shared MacTrashBatch::of(const std::vector<CleanedItem>& moved) {
  std::vector<CleanedItem> items;
  std::ranges::copy_if(moved, std::back_inserter(items), &CleanedItem::wasMovedToTrash);
  const std::int64_t count = std::ssize(items);
  return batchOf(std::move(items), count, 0, 0);
}

MacTrashBatch::Shared MacTrashBatch::withoutRestored(
    const Shared& batch, const std::unordered_set<std::string_view>& candidateIDs) {
  const auto isRestored = [&](const CleanedItem& item) { return candidateIDs.contains(item.candidate.id); };
  const std::int64_t count = std::ranges::count_if(batch->items, isRestored);
  if (count == 0) return batch;
  std::vector<CleanedItem> left;
  std::ranges::remove_copy_if(batch->items, std::back_inserter(left), isRestored);
  const std::int64_t blocked = std::min(batch->blockedCount, std::ssize(left));
  return batchOf(std::move(left), batch->movedCount, batch->backCount + count, blocked);
}

MacTrashBatch::Shared MacTrashBatch::lookedAt(const Shared& batch) {
  TrashPresence presence;
  const auto hasGone = [&](const CleanedItem& item) {
    return item.isRestoreAuthorized()
           && presence.of(*item.destinationURL, *item.restoreSourceIdentity) == TrashItemPresence::gone;
  };
  std::vector<const CleanedItem*> left;
  std::int64_t back = batch->backCount, blocked = 0;
  for (const CleanedItem& item : batch->items) {
    if (hasGone(item)) {
      back += isBack(item);
    } else {
      blocked += item.isRestoreAuthorized() && itemExists(item.candidate.url);
      left.push_back(&item);
    }
  }
  if (left.size() == batch->items.size() && blocked == batch->blockedCount) return batch;
  std::vector<CleanedItem> items;
  for (const CleanedItem* item : left) items.push_back(*item);
  return batchOf(std::move(items), batch->movedCount, back, blocked);
}
