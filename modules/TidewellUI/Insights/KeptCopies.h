#pragma once

#include "CleanerCore/Insights/MacStorageInsightReport.h"
#include "TidewellUI/Session/TidewellRuntimeDependencies.h"

/// Why a duplicate stayed where it was.
inline constexpr FixedReason keptCopyFailureReason = {
    ItemCause::keptCopyMissing,
    "Skipped because the kept copy of this duplicate set is missing, changed, or unreadable since the scan."};

using CleanupFunction = decltype(TidewellRuntimeDependencies::cleanup);
/// Cleans up duplicates of a report with `cleanup`, but lets each go only while the copy of it that stays is
/// still the file that the scan read. So the last copy of something never goes as a duplicate.
CleanupFunction keepingOneCopy(CleanupFunction cleanup,
                               std::shared_ptr<const MacStorageInsightReport> report);
