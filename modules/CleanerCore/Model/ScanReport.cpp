/*
 * Derives new reports from old ones and from JSON. Those that succeed end in `make`, which sorts
 * the candidates and standardizes the roots, so the steps before it may append in whatever order
 * is handy.
 */
#include "CleanerCore/Model/ScanReport.h"

#include <string_view>
#include <unordered_set>

ScanReport ScanReport::make(ScanReport fields) {
  for (Path& root : fields.scannedRoots) root = root.standardized();
  sortCleanupCandidates(fields.candidates);
  return fields;
}

ScanReport ScanReport::replacingCandidates(std::vector<CleanupCandidate> replacements,
                                           std::optional<std::vector<SkippedItem>> skipped) const {
  // An empty list of skipped items counts as given and clears the old ones; only an absent one
  // keeps them.
  return make({.scannedAt = scannedAt,
               .candidates = std::move(replacements),
               .skippedItems = skipped ? *std::move(skipped) : skippedItems,
               .scannedRoots = scannedRoots,
               .hasCompletedScan = hasCompletedScan});
}

ScanReport ScanReport::merging(const ScanReport& other) const {
  ScanReport merged = {.scannedAt = scannedAt,
                       .skippedItems = skippedItems,
                       .hasCompletedScan = hasCompletedScan && other.hasCompletedScan};

  // With a and b here and b and c in `other`, a comes from here, b and c from there. The views
  // point into `other`, which outlives the set.
  std::unordered_set<std::string_view> replaced;
  for (const CleanupCandidate& candidate : other.candidates) replaced.insert(candidate.id);
  for (const CleanupCandidate& candidate : candidates)
    if (!replaced.contains(candidate.id)) merged.candidates.push_back(candidate);
  merged.candidates.insert(merged.candidates.end(), other.candidates.begin(), other.candidates.end());

  merged.skippedItems.insert(merged.skippedItems.end(), other.skippedItems.begin(), other.skippedItems.end());

  std::unordered_set<Path> seen;
  for (const auto* roots : {&scannedRoots, &other.scannedRoots})
    for (const Path& root : *roots)
      if (seen.insert(root.standardized()).second) merged.scannedRoots.push_back(root);
  return make(std::move(merged));
}

std::expected<ScanReport, JsonError> ScanReport::fromJson(const Json& json) {
  auto report = recordFromJson<ScanReport>(json);
  if (!report) return report;
  // The default for an absent member is false, just like a stored false, so only the JSON itself
  // can tell them apart.
  if (!json.member("hasCompletedScan")) report->hasCompletedScan = !report->scannedRoots.empty();
  return make(*std::move(report));
}
