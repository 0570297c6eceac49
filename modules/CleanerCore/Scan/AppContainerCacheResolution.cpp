#include "CleanerCore/Scan/AppContainerCacheResolution.h"

#include <algorithm>

#include "CleanerCore/Model/ScanLocation.h"

using StoragePathContainment::isURLWithin;

bool AppContainerCacheResolution::couldNotLook(const ScanReport& report) const {
  if (locations.empty()) return !skippedItems.empty();
  if (overlapsScannedRoots(report)) return false;
  return !skippedItems.empty() || std::ranges::any_of(report.skippedItems, [&](const SkippedItem& item) {
    return isAccessProblem(item.cause) && std::ranges::any_of(locations, [&](const ScanLocation& location) {
             return isURLWithin(item.url, location.rootURL);
           });
  });
}

bool AppContainerCacheResolution::overlapsScannedRoots(const ScanReport& report) const {
  return std::ranges::any_of(locations, [&](const ScanLocation& location) {
    return report.fullyCovers(location.rootURL)
           || std::ranges::any_of(report.candidates, [&](const CleanupCandidate& candidate) {
                return isURLWithin(candidate.url, location.rootURL);
              });
  });
}
