#include "TidewellUI/Session/RestorableMoves.h"

#include <algorithm>
#include <unordered_set>

RestorableMoves RestorableMoves::adding(const std::optional<CleanResult>& earlier,
                                        const std::optional<CleanupScope>& earlierScope, CleanResult latest,
                                        const CleanupScope& scope) {
  if (!earlier || std::ranges::none_of(earlier->cleanedItems, &CleanedItem::isRestoreAuthorized))
    return {std::move(latest), scope};

  const bool movedNothing = latest.cleanedItems.empty();
  std::unordered_set<std::string> movedAgain;
  for (const CleanedItem& item : latest.cleanedItems) movedAgain.insert(item.candidate.id);
  std::vector<CleanedItem> all;
  std::ranges::copy_if(earlier->cleanedItems, std::back_inserter(all),
                       [&](const CleanedItem& item) { return !movedAgain.contains(item.candidate.id); });
  std::ranges::move(latest.cleanedItems, std::back_inserter(all));
  latest.cleanedItems = std::move(all);

  if (!earlierScope) return {std::move(latest), scope};
  return {std::move(latest), movedNothing ? *earlierScope : earlierScope->widened(scope)};
}

std::optional<CleanResult> removingRestored(CleanResult moved, const RestoreResult& restored) {
  std::unordered_set<std::string> ids;
  for (const RestoredCleanedItem& item : restored.restoredItems) ids.insert(item.cleanedItem.candidate.id);
  std::erase_if(moved.cleanedItems, [&](const CleanedItem& item) { return ids.contains(item.candidate.id); });
  if (moved.cleanedItems.empty()) return std::nullopt;
  return moved;
}
