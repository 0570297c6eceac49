#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"

/// What the latest cleanup moved, and what of it may be put back.
struct CleanupRestoreCenterSnapshot {
  std::vector<CleanedItem> recentItems = {};
  std::vector<CleanedItem> trashMovedItems = {};         ///< Those that went to the Trash.
  std::vector<CleanedItem> restoreAuthorizedItems = {};  ///< Those that can be recognised there.
  std::int64_t failedItemCount = 0;
  bool wasCancelled = false;
  std::optional<CleanupAuditSource> auditSource = {};  ///< Only from the history.
  std::optional<Date> recordedAt = {};                 ///< Only from the history.
  /// True for a cleanup of this run of the app. What the history tells is shown, not acted on.
  bool allowsRestoreAttempts = false;

  static CleanupRestoreCenterSnapshot of(const std::optional<CleanResult>& result);
  static CleanupRestoreCenterSnapshot of(const CleanupAuditEntry& entry);

  bool isEmpty() const { return recentItems.empty() && failedItemCount == 0; }
  std::int64_t recentItemCount() const { return std::ssize(recentItems); }
  std::int64_t trashMovedItemCount() const { return std::ssize(trashMovedItems); }
  std::int64_t restoreAuthorizedItemCount() const { return std::ssize(restoreAuthorizedItems); }
  std::int64_t trashMovedBytes() const { return saturatingTotal(trashMovedItems, &CleanedItem::sizeBytes); }
  std::int64_t restoreAuthorizedBytes() const {
    return saturatingTotal(restoreAuthorizedItems, &CleanedItem::sizeBytes);
  }

  bool operator==(const CleanupRestoreCenterSnapshot&) const = default;
};
