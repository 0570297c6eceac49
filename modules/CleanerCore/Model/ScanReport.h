#pragma once

#include <optional>
#include <vector>

#include "CleanerCore/Model/CleanupCandidate.h"
#include "CleanerCore/Model/SkippedItem.h"
#include "CleanerCore/Model/StoragePathContainment.h"
#include "foundation/Numbers.h"

/// What a scan found. The candidates always stand in the order of `sortCleanupCandidates`, and the roots
/// are standardized.
struct ScanReport {
  Date scannedAt = {};
  std::vector<CleanupCandidate> candidates = {};
  std::vector<SkippedItem> skippedItems = {};
  std::vector<Path> scannedRoots = {};
  bool hasCompletedScan = false;

  static ScanReport make(ScanReport fields);
  /// Nothing, as of now.
  static ScanReport empty() { return {.scannedAt = Date::now()}; }

  /// The same scan with other candidates, and with other skipped items if there are any given.
  ScanReport replacingCandidates(std::vector<CleanupCandidate> replacements,
                                 std::optional<std::vector<SkippedItem>> skipped = {}) const;
  /// This scan with a later look at some of its places: what `other` found counts instead of what has
  /// the same id here, and everything else stays.
  ScanReport merging(const ScanReport& other) const;

  std::int64_t totalSizeBytes() const { return saturatingTotal(candidates, &CleanupCandidate::sizeBytes); }
  /// Whether the candidate may be larger than its size says.
  bool isSizeLowerBound(const CleanupCandidate& candidate) const {
    return !hasCompletedScan || candidate.hasUnreadContent;
  }
  ScanCoverage coverage(const Path& url) const { return StoragePathContainment::coverage(url, scannedRoots); }
  bool fullyCovers(const Path& url) const { return coverage(url) == ScanCoverage::full; }

  static constexpr auto fields() {
    return recordFields(
        fieldOrDefault("scannedRoots", &ScanReport::scannedRoots), field("scannedAt", &ScanReport::scannedAt),
        field("candidates", &ScanReport::candidates), field("skippedItems", &ScanReport::skippedItems),
        fieldOrDefault("hasCompletedScan", &ScanReport::hasCompletedScan));
  }
  /// A report that doesn't say whether its scan was completed was, if it has roots.
  static std::expected<ScanReport, JsonError> fromJson(const Json& json);
  bool operator==(const ScanReport&) const = default;
};
