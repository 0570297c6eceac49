/*
 * Builds scan reports for the tests of the check and turns them into findings and projections,
 * with every path in the home folder, which is also the only scanned root.
 */
#pragma once

#include "TidewellUI/Check/MacCheckFindings.h"
#include "foundation/HostFolders.h"

/// A report that is written down candidate by candidate. Sizes are in megabytes.
struct TestReport {
  // A fixed moment, so that ages in the tests never depend on the clock.
  static constexpr Date scannedAt = {8e8};
  static constexpr double hour = 3600;

  ScanReport report = {
      .scannedAt = scannedAt, .scannedRoots = {HostFolders().home()}, .hasCompletedScan = true};

  /// Changed long ago, all of it read, not chosen by itself.
  static CleanupCandidate candidate(CleanupCategory category, std::string_view place, std::int64_t size) {
    return CleanupCandidate::make({.url = HostFolders().home() / place,
                                   .category = category,
                                   .sizeBytes = size << 20,
                                   .lastModified = scannedAt - 48 * hour});
  }

  // The reference lets a test change the new candidate, but only until the next add, which can
  // move the list.
  CleanupCandidate& add(CleanupCategory category, std::string_view place, std::int64_t size) {
    return report.candidates.emplace_back(candidate(category, place, size));
  }
  void skip(std::string_view place, ItemCause cause = ItemCause::noAccess) {
    report.skippedItems.push_back({HostFolders().home() / place, "", cause});
  }

  // Copies the report, so findings taken earlier don't see later changes.
  MacCheckFindings findings(MacAppCacheLookState lookState = MacAppCacheLookState::looked) const {
    return MacCheckFindings(std::make_shared<ScanReport>(report), nullptr, lookState);
  }
  MacCheckBundleProjection projection(MacAppCacheLookState lookState = MacAppCacheLookState::looked) const {
    return findings(lookState).projection({});
  }
};
