/*
 * Records a candidate that the user hides, with the time at which it shows up again, and decides
 * which durations are on offer. `expirationDate` is the single source for that time, both for new
 * items and for stored ones.
 */
#include "TidewellUI/Session/IgnoredCleanupItem.h"

#include "CleanerCore/Safety/CleanupManualReviewPolicy.h"
#include "CleanerCore/Scan/DeviceFileRootMatch.h"

IgnoredCleanupItem IgnoredCleanupItem::of(const CleanupCandidate& candidate, Date ignoredAt,
                                          CleanupIgnoreDuration duration) {
  return {.id = candidate.id,
          .displayName = candidate.displayName,
          .path = candidate.url.standardized().bytes(),
          .category = candidate.category,
          .sizeBytes = candidate.sizeBytes,
          .ignoredAt = ignoredAt,
          .duration = duration,
          .expiresAt = expirationDate(duration, ignoredAt)};
}

std::expected<IgnoredCleanupItem, JsonError> IgnoredCleanupItem::fromJson(const Json& json) {
  auto item = recordFromJson<IgnoredCleanupItem>(json);
  if (!item) return item;
  const auto expected = expirationDate(item->duration, item->ignoredAt);
  // A stored end is kept for a timed duration. An item hidden until shown again loses it, or it
  // would reappear by itself.
  if (!expected || !item->expiresAt) item->expiresAt = expected;
  return item;
}

std::optional<Date> expirationDate(CleanupIgnoreDuration duration, Date from) {
  switch (duration) {
    case CleanupIgnoreDuration::oneDay:
      return from + 86'400;
    case CleanupIgnoreDuration::oneWeek:
      // Seven times the 86'400 of a day.
      return from + 604'800;
    case CleanupIgnoreDuration::untilShownAgain:
      return std::nullopt;
  }
  return std::nullopt;
}

std::vector<CleanupIgnoreDuration> ignoreDurationOptions(const CleanupCandidate& candidate) {
  using enum CleanupIgnoreDuration;
  // Comes first, so device files get no option even if they also need manual review.
  if (DeviceFileRootMatch::isDeviceFileCandidate(candidate)) return {};
  if (CleanupManualReviewPolicy::requiresManualReview(candidate)) return {oneDay, oneWeek};
  return {oneDay, oneWeek, untilShownAgain};
}

// Whenever `ignoreDurationOptions` offers anything, this result is among the options, as both ask
// the same policy.
CleanupIgnoreDuration defaultIgnoreDuration(const CleanupCandidate& candidate) {
  return CleanupManualReviewPolicy::requiresManualReview(candidate) ? CleanupIgnoreDuration::oneWeek
                                                                    : CleanupIgnoreDuration::untilShownAgain;
}
