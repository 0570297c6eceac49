#include "TidewellUI/Session/RestorableMoves.h"

#include <numeric>
#include <ranges>

namespace {

/// Forgets the moves of which nothing is left, but for the latest.
void dropEmpty(std::vector<MacTrashBatch::Shared>& batches) {
  const auto latest = batches.back();
  std::erase_if(batches, [&](const auto& batch) { return batch != latest && batch->items.empty(); });
}

}  // namespace

std::int64_t RestorableMoves::itemCount() const {
  return std::transform_reduce(batches.begin(), batches.end(), std::int64_t{}, std::plus(),
                               [](const auto& batch) { return std::ssize(batch->items); });
}

std::int64_t RestorableMoves::restorableCount() const {
  return std::transform_reduce(batches.begin(), batches.end(), std::int64_t{}, std::plus(),
                               [](const auto& batch) { return batch->restorableCount; });
}

bool RestorableMoves::mayBeUndone() const {
  constexpr double day = 24 * 60 * 60;
  if (Date::now() - latestAt > day) return false;
  TrashLook look;
  const auto mayGoBack = [&](const CleanedItem& item) {
    const TrashedState state = look.at(item.trashItem());
    return canBePutBack(state) || state == TrashedState::outOfReach;
  };
  return std::ranges::any_of(batches | std::views::reverse,
                             [&](const auto& batch) { return std::ranges::any_of(batch->items, mayGoBack); });
}

RestorableMoves RestorableMoves::adding(const std::vector<CleanedItem>& moved,
                                        const CleanupScope& movedFrom) const {
  // What has the same key as something that is moved now was back in the meantime.
  MacTrashBatch::Keys keys;
  for (const CleanedItem& item : moved)
    if (item.wasMovedToTrash()) keys.insert(item.trashItem().key());
  RestorableMoves all = *this;
  for (MacTrashBatch::Shared& batch : all.batches) batch = MacTrashBatch::without(batch, keys, {});
  std::erase_if(all.batches, [](const MacTrashBatch::Shared& batch) { return batch->items.empty(); });
  if (all.batches.empty()) {
    all.scope = movedFrom;
  } else if (!moved.empty()) {
    all.scope = scope.widened(movedFrom);
  }
  all.batches.push_back(MacTrashBatch::of(moved));
  if (!moved.empty()) all.latestAt = Date::now();
  return all;
}

RestorableMoves RestorableMoves::after(const RestoreResult& restored) const {
  MacTrashBatch::Keys back, gone;
  for (const RestoredCleanedItem& item : restored.restoredItems)
    back.insert(item.cleanedItem.trashItem().key());
  for (const FailedRestoreItem& item : restored.failedItems)
    if (item.cause == ItemCause::missing) gone.insert(item.cleanedItem.trashItem().key());
  RestorableMoves left = *this;
  for (MacTrashBatch::Shared& batch : left.batches) batch = MacTrashBatch::without(batch, back, gone);
  dropEmpty(left.batches);
  return left;
}

RestorableMoves RestorableMoves::lookedAt(const std::vector<TrashPurgeFailure>& remains) const {
  TrashLook look;
  RestorableMoves now = *this;
  for (MacTrashBatch::Shared& batch : now.batches | std::views::reverse)
    batch = MacTrashBatch::lookedAt(MacTrashBatch::afterDeletion(batch, remains), look);
  dropEmpty(now.batches);
  return now;
}
