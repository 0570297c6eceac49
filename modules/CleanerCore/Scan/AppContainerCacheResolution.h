#pragma once

#include "CleanerCore/Model/ScanLocation.h"
#include "CleanerCore/Model/ScanReport.h"

/// The cache folders inside the containers of apps, and what kept us from finding all of them.
struct AppContainerCacheResolution {
  std::vector<ScanLocation> locations = {};
  std::vector<SkippedItem> skippedItems = {};
  /// Containers lie in two folders, those of single apps and the shared ones. How many were listed, and how
  /// many are there but can't be.
  std::int64_t readParentCount = 0;
  std::int64_t unreadableParentCount = 0;

  /// There is something, and nothing of it can be looked into.
  bool isFullyBlocked() const { return locations.empty() && !skippedItems.empty(); }
  /// Whether `report`, from a scan of the `locations`, misses some of these caches because they could not be
  /// read.
  bool couldNotLook(const ScanReport& report) const;
  /// Whether the scan got to see any of the caches.
  bool overlapsScannedRoots(const ScanReport& report) const;
};
