#pragma once

#include <vector>

#include "foundation/Path.h"

/// How much of a place a scan has seen.
enum class ScanCoverage {
  full,     ///< It's one of the roots or lies in one.
  partial,  ///< Only something inside it was a root.
  none,
};

/// Where places lie in one another, worked out on the standardized paths alone.
namespace StoragePathContainment {

/// Whether `url` is `root` or lies in it.
inline bool isURLWithin(const Path& url, const Path& root) {
  return root.standardized().holds(url.standardized());
}

ScanCoverage coverage(const Path& url, const std::vector<Path>& roots);

inline bool isCovered(const Path& url, const std::vector<Path>& roots) {
  return coverage(url, roots) == ScanCoverage::full;
}

}  // namespace StoragePathContainment
