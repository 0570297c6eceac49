#pragma once

#include "CleanerCore/Safety/CleanupEligibilityPolicy.h"

/// Tells how recently anything in a place was changed, by the very rules of a cleanup: what it measures will
/// not be refused later unless the disk changes.
struct CleanupFreshnessProbe {
  /// The latest date, or why none can be relied on.
  using Outcome = std::expected<Date, CleaningError>;

  /// Never ends early, also when the task is cancelled.
  static Outcome probe(const Path& target, const CleanupEligibilityPolicy& eligibilityPolicy);
};
