#include "CleanerCore/Unused/RestoreCenter.h"

#include <algorithm>

namespace {

bool isFromDashboard(const CleanupAuditEntry& entry, CleanupAuditOperation operation) {
  return entry.operation == operation && entry.source == CleanupAuditSource::cleanupDashboard;
}

/// Whether it moved something that may still lie in the Trash.
bool hasMovedToTrash(const CleanupAuditEntry& entry) {
  if (std::ranges::any_of(entry.cleanedItems, &CleanedItem::wasMovedToTrash)) return true;
  return entry.mode == CleaningMode::moveToTrash && entry.succeededItemCount > 0
         && entry.cleanedItems.empty();
}

}  // namespace

CleanupRestoreCenterSnapshot restoreCenterSnapshot(const std::optional<CleanResult>& lastCleanResult,
                                                   const std::vector<CleanupAuditEntry>& entries) {
  if (lastCleanResult) return CleanupRestoreCenterSnapshot::of(lastCleanResult);
  for (const CleanupAuditEntry& entry : entries) {
    if (isFromDashboard(entry, CleanupAuditOperation::restore)) break;
    if (isFromDashboard(entry, CleanupAuditOperation::clean) && hasMovedToTrash(entry))
      return CleanupRestoreCenterSnapshot::of(entry);
  }
  return CleanupRestoreCenterSnapshot::of(lastCleanResult);
}
