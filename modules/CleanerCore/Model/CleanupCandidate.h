#pragma once

#include <cstdint>
#include <vector>

#include "CleanerCore/Model/AppCacheContext.h"
#include "CleanerCore/Model/CleanupCategory.h"
#include "CleanerCore/Model/CleanupSafety.h"
#include "CleanerCore/Model/FileResourceIdentity.h"

/// A file or folder that a scan offers for cleanup.
///
///     auto candidate = CleanupCandidate::make(
///         {.url = item, .category = CleanupCategory::userCaches, .sizeBytes = size,
///          .safety = CleanupSafety::safe});
struct CleanupCandidate {
  /// The category and the place: the same thing has the same one in every scan.
  std::string id = {};
  Path url = {};
  std::string displayName = {};
  CleanupCategory category = {};
  std::int64_t sizeBytes = 0;
  std::optional<Date> lastModified = {};  ///< The latest date of anything in it.
  std::optional<FileResourceIdentity> resourceIdentity = {};
  bool isSelectedByDefault = false;
  CleanupSafety safety = CleanupSafety::manualReview;
  bool requiresManualReviewBySource = false;  ///< Whoever found it asks for a look by hand.
  std::optional<AppCacheContext> appCacheContext = {};
  bool hasUnreadContent = false;  ///< Part of it could not be read: the size is a lower bound.
  /// Its program was running during the scan. Never stored, since it's soon no longer so.
  bool isInUse = false;
  bool isSynced = false;  ///< Other devices may lose it, too. Never stored.

  /// A candidate with these fields and a fresh `id`. The path is standardized, a negative size is 0, and
  /// without a name it's called as its file is.
  static CleanupCandidate make(CleanupCandidate fields);
  /// The same candidate, made anew with another context.
  CleanupCandidate replacingAppCacheContext(std::optional<AppCacheContext> context) const;

  /// A stored candidate is read as it was stored.
  static constexpr auto fields() {
    return recordFields(
        field("id", &CleanupCandidate::id), field("url", &CleanupCandidate::url),
        field("displayName", &CleanupCandidate::displayName), field("category", &CleanupCandidate::category),
        field("sizeBytes", &CleanupCandidate::sizeBytes),
        field("lastModified", &CleanupCandidate::lastModified),
        field("resourceIdentity", &CleanupCandidate::resourceIdentity),
        field("isSelectedByDefault", &CleanupCandidate::isSelectedByDefault),
        field("safety", &CleanupCandidate::safety),
        fieldOrDefault("requiresManualReviewBySource", &CleanupCandidate::requiresManualReviewBySource),
        field("appCacheContext", &CleanupCandidate::appCacheContext),
        fieldOrDefault("hasUnreadContent", &CleanupCandidate::hasUnreadContent));
  }
  bool operator==(const CleanupCandidate&) const = default;
};

/// The order in which people see them: the safest first, then the largest. Equals stay as they stood.
void sortCleanupCandidates(std::vector<CleanupCandidate>& candidates);
