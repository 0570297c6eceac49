#include "TidewellUI/Session/RestorableMoves.h"

#include <algorithm>

namespace {

auto isRestorableAmong(const std::vector<std::string>& candidateIDs) {
  return
      [ids = std::unordered_set<std::string_view>(candidateIDs.begin(), candidateIDs.end())](
          const CleanedItem& item) { return item.isRestoreAuthorized() && ids.contains(item.candidate.id); };
}

RestorableMoves without(const std::unordered_set<std::string_view>& candidateIDs, RestorableMoves moves) {
  for (MacTrashBatch::Shared& batch : moves.batches)
    batch = MacTrashBatch::withoutRestored(batch, candidateIDs);
  return moves;
}

}  // namespace

std::vector<CleanedItem> RestorableMoves::restorable(const std::vector<std::string>& candidateIDs) const {
  std::vector<CleanedItem> items;
  for (const MacTrashBatch::Shared& batch : batches)
    std::ranges::copy_if(batch->items, std::back_inserter(items), isRestorableAmong(candidateIDs));
  return items;
}

bool RestorableMoves::hasRestorable(const std::vector<std::string>& candidateIDs) const {
  const auto isAsked = isRestorableAmong(candidateIDs);
  return std::ranges::any_of(
      batches, [&](const auto& batch) { return std::ranges::any_of(batch->items, std::cref(isAsked)); });
}

RestorableMoves RestorableMoves::adding(const std::vector<CleanedItem>& moved,
                                        const CleanupScope& movedFrom) const {
  // What is moved again was back in the meantime.
  std::unordered_set<std::string_view> ids;
  for (const CleanedItem& item : moved) ids.insert(item.candidate.id);
  RestorableMoves all = without(ids, *this);
  std::erase_if(all.batches, [](const MacTrashBatch::Shared& batch) { return batch->identifiedCount == 0; });
  if (all.batches.empty()) {
    all.scope = movedFrom;
  } else if (!moved.empty()) {
    all.scope = scope.widened(movedFrom);
  }
  all.batches.push_back(MacTrashBatch::of(moved));
  return all;
}

RestorableMoves RestorableMoves::removing(const std::vector<RestoredCleanedItem>& restored) const {
  std::unordered_set<std::string_view> ids;
  for (const RestoredCleanedItem& item : restored) ids.insert(item.cleanedItem.candidate.id);
  return without(ids, *this);
}
