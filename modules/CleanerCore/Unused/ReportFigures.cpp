/*
 * Derives single figures, lists and changed copies from scan values that are passed in, and keeps
 * no state. The questions about safety rest on the counts of a selection, those about duplicates
 * on the groups of an insight report.
 */
#include "CleanerCore/Unused/ReportFigures.h"

#include <algorithm>
#include <cmath>

// Rounds to the nearest whole number, so 0.996 already gives 100.
int percentCompleted(const StorageScanProgress& progress) {
  return static_cast<int>(std::lround(progress.fractionCompleted * 100));
}

bool hasCompleteCoverage(const ScanReport& report) {
  return report.hasCompletedScan && !report.scannedRoots.empty();
}

// An empty selection has no strictest safety and counts as safe, so the answer is false.
bool includesNonSafeItems(const CleanupSelectionPreview& selection) {
  return strictestSafety(selection).value_or(CleanupSafety::safe) != CleanupSafety::safe;
}

// Goes from the strictest count down, so a single item decides: 1 for manual review among 50 safe
// ones gives `manualReview`.
std::optional<CleanupSafety> strictestSafety(const CleanupSelectionPreview& selection) {
  const CleanupSafetyBreakdown& counts = selection.safetyBreakdown;
  if (counts.manualReviewCount > 0) return CleanupSafety::manualReview;
  if (counts.cautionCount > 0) return CleanupSafety::caution;
  if (counts.safeCount > 0) return CleanupSafety::safe;
  return std::nullopt;
}

std::int64_t hardLinkedDuplicateExtraBytes(const MacStorageInsightReport& report) {
  return saturatingTotal(report.duplicateGroups, &DuplicateFileGroup::hardLinkedExtraBytes);
}

bool hasHardLinkedDuplicateExtras(const MacStorageInsightReport& report) {
  return std::ranges::any_of(report.duplicateGroups, &DuplicateFileGroup::hasHardLinkedExtras);
}

std::vector<FileInsight> duplicateExtraFiles(const MacStorageInsightReport& report) {
  std::vector<FileInsight> files;
  for (const DuplicateFileGroup& group : report.duplicateGroups)
    for (const FileInsight& file : group.extraFiles()) files.push_back(file);
  return files;
}

MacStorageInsightReport replacingSystemSnapshot(MacStorageInsightReport report,
                                                SystemResourceSnapshot snapshot) {
  report.systemSnapshot = std::move(snapshot);
  return report;
}
