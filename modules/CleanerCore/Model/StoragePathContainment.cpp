/*
 * Compares a place with one root after another until one holds it.
 */
#include "CleanerCore/Model/StoragePathContainment.h"

ScanCoverage StoragePathContainment::coverage(const Path& url, const std::vector<Path>& roots) {
  const Path place = url.standardized();
  auto result = ScanCoverage::none;
  for (const Path& each : roots) {
    const Path root = each.standardized();
    if (root.holds(place)) return ScanCoverage::full;
    // Not final, as a later root may still hold the whole place.
    if (place.holds(root)) result = ScanCoverage::partial;
  }
  return result;
}
