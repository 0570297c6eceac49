#pragma once

#include "CleanerCore/Insights/MacStorageInsightReport.h"
#include "TidewellUI/Session/TidewellRuntimeDependencies.h"

/// Why a duplicate stayed where it was. Others tell this reason by its exact text.
inline constexpr std::string_view keptCopyFailureReason =
    "Skipped because the kept copy of this duplicate set is missing, changed, or unreadable since the scan.";

using CleanupFunction = decltype(TidewellRuntimeDependencies::cleanup);
/// Cleans up duplicates of a report with `cleanup`, but lets each go only while the copy of it that stays is
/// still the file that the scan read. So the last copy of something never goes as a duplicate.
CleanupFunction keepingOneCopy(CleanupFunction cleanup,
                               std::shared_ptr<const MacStorageInsightReport> report);
