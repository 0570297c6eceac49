/*
 * Builds the same snapshot of cleaned items from either a fresh result or a history entry.
 * `snapshotOf` sorts out the items, and each `of` adds what its own source knows.
 */
#include "CleanerCore/Unused/CleanupRestoreCenterSnapshot.h"

#include <algorithm>

namespace {

// The lists overlap: an item that was moved to the Trash and may be restored is in all three.
CleanupRestoreCenterSnapshot snapshotOf(const std::vector<CleanedItem>& items) {
  CleanupRestoreCenterSnapshot snapshot = {.recentItems = items};
  std::ranges::copy_if(items, std::back_inserter(snapshot.trashMovedItems), &CleanedItem::wasMovedToTrash);
  std::ranges::copy_if(items, std::back_inserter(snapshot.restoreAuthorizedItems),
                       &CleanedItem::isRestoreAuthorized);
  return snapshot;
}

}  // namespace

CleanupRestoreCenterSnapshot CleanupRestoreCenterSnapshot::of(const std::optional<CleanResult>& result) {
  if (!result) return {};
  auto snapshot = snapshotOf(result->cleanedItems);
  snapshot.failedItemCount = std::ssize(result->failedItems);
  snapshot.wasCancelled = result->wasCancelled;
  // Set only for a result at hand; a snapshot of a history entry keeps the default.
  snapshot.allowsRestoreAttempts = true;
  return snapshot;
}

CleanupRestoreCenterSnapshot CleanupRestoreCenterSnapshot::of(const CleanupAuditEntry& entry) {
  auto snapshot = snapshotOf(entry.cleanedItems);
  // A stored count may be negative, which is shown as 0.
  snapshot.failedItemCount = std::max<std::int64_t>(entry.failedItemCount, 0);
  snapshot.wasCancelled = entry.wasCancelled;
  snapshot.auditSource = entry.source;
  snapshot.recordedAt = entry.occurredAt;
  return snapshot;
}
