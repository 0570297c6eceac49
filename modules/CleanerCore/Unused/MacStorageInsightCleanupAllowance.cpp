/*
 * Allows a path only if both policies accept it, eligibility first.
 */
#include "CleanerCore/Unused/MacStorageInsightCleanupAllowance.h"

bool MacStorageInsightCleanupAllowance::allows(const Path& url) const {
  return scope_.policy().isEligible(url) && pathPolicy_.validate(url).has_value();
}
