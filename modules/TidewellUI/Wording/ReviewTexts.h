#pragma once

#include <cstdint>
#include <string>

#include "TidewellUI/Wording/TidewellCopy.h"

struct CleanupSafetyBreakdown;

// The words of a review before things are moved, and of what can be taken back after.

/// "1 item".
std::string cleanupItemCountText(std::int64_t count, const TidewellCopy& copy);
/// How many things of each safety level are chosen.
std::string confidenceSummaryText(const CleanupSafetyBreakdown& breakdown, const TidewellCopy& copy);
std::string restoreScopeText(std::int64_t restorable, std::int64_t moved, const TidewellCopy& copy);
