#include "TidewellUI/Trash/MacTrashFollowUp.h"

#include <algorithm>
#include <map>

namespace {

/// Finds items by their place in the Trash, where no two are at the same time.
class ItemsInTrash {
 public:
  explicit ItemsInTrash(const std::vector<CleanedItem>& items) {
    for (const CleanedItem& item : items)
      if (item.destinationURL) items_.emplace(*item.destinationURL, &item);
  }

  bool contains(const CleanedItem& item) const {
    if (!item.destinationURL) return false;
    const auto [first, last] = items_.equal_range(*item.destinationURL);
    return std::any_of(first, last, [&](const auto& entry) { return *entry.second == item; });
  }

 private:
  std::multimap<Path, const CleanedItem*> items_;
};

}  // namespace

std::optional<MacTrashFollowUp> MacTrashFollowUp::of(const CleanResult& result,
                                                     const std::vector<CleanedItem>& movedBefore) {
  const bool isWhole = !result.wasCancelled && result.failedItems.empty()
                       && std::ranges::all_of(result.cleanedItems, &CleanedItem::wasMovedToTrash);
  if (!isWhole) return std::nullopt;

  const ItemsInTrash earlier(movedBefore);
  MacTrashFollowUp followUp = {.id = Uuid::random()};
  std::ranges::copy_if(result.cleanedItems, std::back_inserter(followUp.batch),
                       [&](const CleanedItem& item) { return !earlier.contains(item); });
  if (followUp.batch.empty()) return std::nullopt;
  return followUp;
}

MacTrashFollowUpStage MacTrashFollowUp::stage() const {
  if (purgeOutcome) return *purgeOutcome;
  if (emptied) return *emptied;
  return MacTrashBagged();
}

bool MacTrashFollowUp::isMovedBytesLowerBound() const {
  return std::ranges::any_of(batch, [](const CleanedItem& item) { return item.candidate.hasUnreadContent; });
}

void MacTrashFollowUp::noteUsedBytesAtMove(std::int64_t usedBytes, const Uuid& followUpID) {
  if (followUpID == id && !usedBytesAtMove) usedBytesAtMove = usedBytes;
}

void MacTrashFollowUp::update(std::optional<std::int64_t> usedBytes, MacTrashBatchPresence presence,
                              const Uuid& followUpID) {
  if (followUpID != id) return;
  usedBytesNow = usedBytes;
  batchPresence = presence;
  if (emptied || presence != MacTrashBatchPresence::leftTrash || !usedBytesAtMove || !usedBytes) return;

  // Other programs write and delete meanwhile, so the drop needn't be as large as what was moved.
  const std::int64_t leastDrop = std::min<std::int64_t>(movedBytes() / 2, 1'000'000'000);
  const std::int64_t drop = *usedBytesAtMove - *usedBytes;
  if (drop > 0 && drop >= leastDrop) emptied = MacTrashEmptied{*usedBytesAtMove, *usedBytes};
}

void MacTrashFollowUp::notePurgeStarted(const Uuid& requestID, const Uuid& followUpID) {
  if (followUpID == id && !purgeOutcome) purgeRequestID = requestID;
}

void MacTrashFollowUp::notePurgeFinished(const MacTrashPurgeOutcome& outcome, const Uuid& followUpID) {
  if (followUpID == id && !purgeOutcome && purgeRequestID == outcome.requestID) purgeOutcome = outcome;
}

std::vector<CleanedItem> MacTrashFollowUp::batchItems(const std::optional<CleanResult>& result) const {
  std::vector<CleanedItem> items;
  if (!result) return items;
  const ItemsInTrash ours(batch);
  std::ranges::copy_if(result->cleanedItems, std::back_inserter(items),
                       [&](const CleanedItem& item) { return ours.contains(item); });
  return items;
}
