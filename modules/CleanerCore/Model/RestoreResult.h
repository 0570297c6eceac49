#pragma once

#include "CleanerCore/Model/CleanResult.h"

/// Something that was put back from the Trash.
struct RestoredCleanedItem {
  CleanedItem cleanedItem = {};
  Path restoredURL = {};  ///< Where it lay before, and lies again.

  std::int64_t sizeBytes() const { return cleanedItem.sizeBytes(); }

  static constexpr auto fields() {
    return recordFields(field("cleanedItem", &RestoredCleanedItem::cleanedItem),
                        field("restoredURL", &RestoredCleanedItem::restoredURL));
  }
  bool operator==(const RestoredCleanedItem&) const = default;
};

/// Something that stayed in the Trash.
struct FailedRestoreItem {
  CleanedItem cleanedItem = {};
  std::string reason = {};  ///< The message of the error that stopped it, for the history.
  ItemCause cause = {};

  std::int64_t sizeBytes() const { return cleanedItem.sizeBytes(); }
  /// Its program has made a new one meanwhile, which serves as well. So nobody misses the old one, and it
  /// counts neither as requested nor as failed.
  bool isRemade() const {
    // Other caches hold things that a new one lacks, such as models that were downloaded.
    return cause == ItemCause::nameTaken && cleanedItem.candidate.category == CleanupCategory::userCaches;
  }

  static constexpr auto fields() {
    return recordFields(field("cleanedItem", &FailedRestoreItem::cleanedItem),
                        field("reason", &FailedRestoreItem::reason));
  }
  bool operator==(const FailedRestoreItem&) const = default;
};

/// What a restore did, in the order in which it was done.
struct RestoreResult {
  std::vector<RestoredCleanedItem> restoredItems = {};
  std::vector<FailedRestoreItem> failedItems = {};
  bool wasCancelled = false;  ///< It ended early; the lists hold what was handled before.

  std::int64_t restoredBytes() const {
    return saturatingTotal(restoredItems, &RestoredCleanedItem::sizeBytes);
  }

  static constexpr auto fields() {
    return recordFields(field("restoredItems", &RestoreResult::restoredItems),
                        field("failedItems", &RestoreResult::failedItems),
                        field("wasCancelled", &RestoreResult::wasCancelled));
  }
  bool operator==(const RestoreResult&) const = default;
};
