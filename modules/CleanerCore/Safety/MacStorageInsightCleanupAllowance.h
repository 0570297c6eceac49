#pragma once

#include "CleanerCore/Safety/CleanupEligibilityPolicy.h"
#include "CleanerCore/Safety/SafePathPolicy.h"

/// Whether files from the lists of an insight scan may be cleaned up. To be made with the locations of
/// `MacStorageInsightScanner::cleanupScanLocations`.
class MacStorageInsightCleanupAllowance {
 public:
  explicit MacStorageInsightCleanupAllowance(const std::vector<ScanLocation>& locations)
      : eligibilityPolicy_(locations, maximumDescendantItems), pathPolicy_(locations) {}

  bool allows(const Path& url) const;

 private:
  static constexpr std::int64_t maximumDescendantItems = 100'000;

  CleanupEligibilityPolicy eligibilityPolicy_;
  SafePathPolicy pathPolicy_;
};
