#pragma once

#include <vector>

#include "CleanerCore/Model/CleanupCandidate.h"

namespace AppCacheContextEnricher {

/// The same candidates in the same order; those from containers now say whether their app is among the
/// running ones.
std::vector<CleanupCandidate> enrich(
    std::vector<CleanupCandidate> candidates,
    const std::vector<AppCacheRunningApplicationIdentity>& runningApplications);

}  // namespace AppCacheContextEnricher
