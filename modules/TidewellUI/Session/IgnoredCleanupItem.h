#pragma once

#include "CleanerCore/Model/CleanupCandidate.h"
#include "TidewellUI/Wording/CleanupIgnoreDuration.h"

/// A candidate that the user has hidden from review.
struct IgnoredCleanupItem {
  std::string id = {};  ///< That of the candidate, by which it's known again in the next scan.
  std::string displayName = {};
  std::string path = {};
  CleanupCategory category = {};
  std::int64_t sizeBytes = 0;  ///< As of then.
  Date ignoredAt = {};
  CleanupIgnoreDuration duration = CleanupIgnoreDuration::untilShownAgain;
  std::optional<Date> expiresAt = {};

  static IgnoredCleanupItem of(const CleanupCandidate& candidate, Date ignoredAt,
                               CleanupIgnoreDuration duration);
  bool isActive(Date now) const { return !expiresAt || now < *expiresAt; }

  static constexpr auto fields() {
    return recordFields(
        field("id", &IgnoredCleanupItem::id), field("displayName", &IgnoredCleanupItem::displayName),
        field("path", &IgnoredCleanupItem::path), field("category", &IgnoredCleanupItem::category),
        field("sizeBytes", &IgnoredCleanupItem::sizeBytes),
        field("ignoredAt", &IgnoredCleanupItem::ignoredAt),
        fieldOrDefault("duration", &IgnoredCleanupItem::duration),
        field("expiresAt", &IgnoredCleanupItem::expiresAt));
  }
  /// The end follows from the duration unless one is stored.
  static std::expected<IgnoredCleanupItem, JsonError> fromJson(const Json& json);
  bool operator==(const IgnoredCleanupItem&) const = default;
};

/// Nothing for what stays hidden until somebody shows it again.
std::optional<Date> expirationDate(CleanupIgnoreDuration duration, Date from);

/// For how long the candidate may be hidden. What needs a look by hand isn't hidden for good, and the files
/// of phones and tablets aren't at all.
std::vector<CleanupIgnoreDuration> ignoreDurationOptions(const CleanupCandidate& candidate);
CleanupIgnoreDuration defaultIgnoreDuration(const CleanupCandidate& candidate);
