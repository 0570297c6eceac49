/*
 * Measures the latest change in a place that may be cleaned up. The policy is asked first, so a
 * refused path is never opened, and its options then steer the walk.
 */
#include "CleanerCore/Safety/CleanupFreshnessProbe.h"

#include "foundation/HeldItem.h"

CleanupFreshnessProbe::Outcome CleanupFreshnessProbe::probe(
    const Path& target, const CleanupEligibilityPolicy& eligibilityPolicy) {
  const auto options = eligibilityPolicy.validationOptions(target);
  if (!options) return std::unexpected(CleaningError{CleaningError::pathNotAllowed, target.standardized()});
  const auto item = HeldItem::at(target);
  if (!item)
    return std::unexpected(CleaningError{CleaningError::unreadableAttributes, target.standardized()});
  return latestChange(*item, *options, [] { return false; });
}
