/*
 * Builds the immutable batches that tell what a move took to the Trash. Every change goes through
 * `withStates`, which drops what has left, and then `shared`, which works out the sums anew. Where
 * nothing has changed, the very same pointer comes back, so callers can compare pointers.
 */
#include "TidewellUI/Session/MacTrashBatch.h"

#include <algorithm>
#include <unordered_map>

#include "foundation/SharedLarge.h"

namespace {

/// With its sums.
MacTrashBatch::Shared shared(MacTrashBatch batch) {
  // The sums are added to what the batch holds, so it must come in with `bytes` at 0 and the flag
  // unset.
  for (const CleanedItem& item : batch.items) {
    const TrashItem inTrash = item.trashItem();
    batch.bytes = saturatingSum(batch.bytes, inTrash.sizeBytes);
    batch.isBytesLowerBound |= inTrash.isSizeLowerBound;
  }
  batch.restorableCount = std::ranges::count_if(batch.states, canBePutBack);
  batch.deletableCount = std::ranges::count_if(batch.states, canBeDeleted);
  return makeSharedLarge<MacTrashBatch>(std::move(batch));
}

/// The same without what has left the Trash.
MacTrashBatch::Shared withStates(const MacTrashBatch& batch, const std::vector<TrashedState>& states) {
  // `movedCount` stays while the list shrinks. With 5 moved, 1 back earlier and 4 listed, of which
  // one is now back and one gone, `backCount` becomes 2 and 2 items remain.
  MacTrashBatch left = {.movedCount = batch.movedCount,
                        .backCount = batch.backCount + std::ranges::count(states, TrashedState::back)};
  for (size_t index = 0; index < states.size(); ++index) {
    if (hasLeftTrash(states[index])) continue;
    // Both lists grow together, because an item and its state are matched by index everywhere.
    left.items.push_back(batch.items[index]);
    left.states.push_back(states[index]);
  }
  return shared(std::move(left));
}

}  // namespace

MacTrashBatch::Shared MacTrashBatch::of(const std::vector<CleanedItem>& moved) {
  MacTrashBatch batch;
  std::ranges::copy_if(moved, std::back_inserter(batch.items), &CleanedItem::wasMovedToTrash);
  for (const CleanedItem& item : batch.items)
    batch.states.push_back(item.isRestoreAuthorized() ? TrashedState::whole : TrashedState::unidentified);
  batch.movedCount = std::ssize(batch.items);
  return shared(std::move(batch));
}

std::vector<CleanedItem> MacTrashBatch::Items::copied() const {
  std::vector<CleanedItem> copies;
  for (const CleanedItem* item : items) copies.push_back(*item);
  return copies;
}

MacTrashBatch::Items MacTrashBatch::itemsOf(const Shared& batch) {
  // `list` shares ownership of the batch, so the plain pointers stay valid even after a newer
  // batch has replaced it.
  Items all = {.list = batch};
  for (const CleanedItem& item : batch->items) all.items.push_back(&item);
  return all;
}

MacTrashBatch::Shared MacTrashBatch::without(const Shared& batch, const Keys& back, const Keys& gone) {
  std::vector<TrashedState> states = batch->states;
  for (size_t index = 0; index < states.size(); ++index) {
    const std::string key = batch->items[index].trashItem().key();
    if (back.contains(key)) states[index] = TrashedState::back;
    // Checked last, so a key in both sets counts as gone and doesn't raise `backCount`.
    if (gone.contains(key)) states[index] = TrashedState::gone;
  }
  return states == batch->states ? batch : withStates(*batch, states);
}

MacTrashBatch::Shared MacTrashBatch::afterDeletion(const Shared& batch,
                                                   const std::vector<TrashPurgeFailure>& remains) {
  std::unordered_map<std::string, const TrashPurgeFailure*> changed;
  // Failures without a remaining identity change nothing here. If a key comes twice, the last one
  // wins.
  for (const TrashPurgeFailure& each : remains)
    if (each.remainingIdentity) changed[each.item.key()] = &each;
  const auto find = [&](const CleanedItem& item) { return changed.find(item.trashItem().key()); };
  if (changed.empty()
      || std::ranges::none_of(batch->items, [&](const auto& item) { return find(item) != changed.end(); }))
    return batch;
  MacTrashBatch after = *batch;
  for (CleanedItem& item : after.items) {
    const auto found = find(item);
    if (found == changed.end()) continue;
    item.restoreSourceIdentity = found->second->remainingIdentity;
    item.isPartlyDeleted |= found->second->isPartlyDeleted;
  }
  // The copy still carries its old sums. `withStates` starts again from zero, whereas `shared`
  // alone would turn 100 bytes into 200.
  return withStates(after, after.states);
}

MacTrashBatch::Shared MacTrashBatch::lookedAt(const Shared& batch, TrashLook& look) {
  std::vector<TrashedState> states;
  for (const CleanedItem& item : batch->items) states.push_back(look.at(item.trashItem()));
  return states == batch->states ? batch : withStates(*batch, states);
}
