#pragma once

#include "CleanerCore/Insights/MacStorageInsightReport.h"
#include "CleanerCore/Model/CleanupSelectionPreview.h"
#include "CleanerCore/Model/ScanReport.h"
#include "CleanerCore/Model/StorageScanProgress.h"

// What follows from the values of scans.

int percentCompleted(const StorageScanProgress& progress);
bool hasCompleteCoverage(const ScanReport& report);

bool includesNonSafeItems(const CleanupSelectionPreview& selection);
/// The safety of whatever needs the most care; nothing when there is nothing.
std::optional<CleanupSafety> strictestSafety(const CleanupSelectionPreview& selection);

std::int64_t hardLinkedDuplicateExtraBytes(const MacStorageInsightReport& report);
bool hasHardLinkedDuplicateExtras(const MacStorageInsightReport& report);
std::vector<FileInsight> duplicateExtraFiles(const MacStorageInsightReport& report);
MacStorageInsightReport replacingSystemSnapshot(MacStorageInsightReport report,
                                                SystemResourceSnapshot snapshot);
