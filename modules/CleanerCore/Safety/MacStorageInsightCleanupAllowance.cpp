#include "CleanerCore/Safety/MacStorageInsightCleanupAllowance.h"

bool MacStorageInsightCleanupAllowance::allows(const Path& url) const {
  return eligibilityPolicy_.isEligible(url) && pathPolicy_.validate(url).has_value();
}
