/*
 * Joins two scopes in a copy, so neither original changes.
 */
#include "CleanerCore/Safety/CleanupScope.h"

#include <algorithm>

CleanupScope CleanupScope::widened(const CleanupScope& later) const {
  CleanupScope both = *this;
  // A location in both stays once, at its earlier position.
  for (const ScanLocation& location : later.locations_)
    if (std::ranges::find(both.locations_, location) == both.locations_.end())
      both.locations_.push_back(location);
  both.policy_.add(later.policy_);
  return both;
}
