#pragma once

#include <algorithm>

#include "CleanerCore/Model/ItemReason.h"
#include "CleanerCore/Model/TrashItem.h"

/// What of the Trash is deleted.
enum class TrashPurgeScope {
  itemsMovedFromApp,  ///< Only what this app moved there.
  wholeTrash,
};
constexpr auto enumNames(TrashPurgeScope) {
  return caseNames("itemsMovedFromApp", "wholeTrash");
}

/// Why the removal of an item ended before all of it was gone.
enum class TrashRemovalInterruption {
  movedDuringRemoval,  ///< Somebody moved it or a folder in it meanwhile.
  stopped,             ///< The user asked for it.
};
constexpr auto enumNames(TrashRemovalInterruption) {
  return caseNames("movedDuringRemoval", "stopped");
}

/// An item that could not be deleted, or not all of it.
struct TrashPurgeFailure {
  TrashItem item = {};
  std::string reason = {};  ///< In English, for the history.
  /// As it lies there now, if it still does: an attempt to delete it can change it without removing anything.
  std::optional<FileResourceIdentity> remainingIdentity = {};
  bool isPartlyDeleted = false;
  std::optional<TrashRemovalInterruption> interruption = {};
  ItemCause cause = {};

  static constexpr auto fields() {
    return recordFields(field("item", &TrashPurgeFailure::item), field("reason", &TrashPurgeFailure::reason),
                        field("remainingIdentity", &TrashPurgeFailure::remainingIdentity),
                        fieldOrDefault("isPartlyDeleted", &TrashPurgeFailure::isPartlyDeleted),
                        field("interruption", &TrashPurgeFailure::interruption));
  }
  bool operator==(const TrashPurgeFailure&) const = default;
};

/// What became of each requested item; the lists keep the order of the request.
struct TrashPurgeResult {
  std::vector<TrashItem> requested = {};
  std::vector<TrashItem> purged = {};
  std::vector<TrashItem> leftAlone = {};  ///< Gone already, or no longer what was asked for.
  std::vector<TrashPurgeFailure> failed = {};
  bool wasStopped = false;

  std::int64_t requestedBytes() const { return trashItemsTotalBytes(requested); }
  std::int64_t purgedBytes() const { return trashItemsTotalBytes(purged); }
  std::int64_t failedBytes() const {
    return saturatingTotal(failed, [](const TrashPurgeFailure& failure) { return failure.item.sizeBytes; });
  }
  bool isPurgedBytesLowerBound() const {
    return std::ranges::any_of(purged, [](const TrashItem& item) {
      return item.isSizeLowerBound || item.excludesBytesCountedElsewhere;
    });
  }
  /// The items that a stop left untouched.
  std::int64_t notAttemptedCount() const {
    const size_t attempted = purged.size() + leftAlone.size() + failed.size();
    return attempted < requested.size() ? static_cast<std::int64_t>(requested.size() - attempted) : 0;
  }

  bool operator==(const TrashPurgeResult&) const = default;
};
