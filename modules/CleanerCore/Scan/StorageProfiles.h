#pragma once

#include "CleanerCore/Model/ScanLocation.h"
#include "CleanerCore/Scan/AppContainerCacheResolution.h"

/// How far the program may look around.
enum class ScanScope {
  standard,  ///< Caches and logs, and what the system's own developer tools leave.
  full,      ///< Also other tools, package managers, and the files of phones and tablets.
};

/// The folders of a home in which things pile up that can be had again.
namespace StorageProfiles {

/// Seconds that most things are left alone for: a day.
inline constexpr double defaultMinimumAge = 86'400;

/// What a scan looks into unless somebody adds to it. No two of the locations offer the same thing. Those of
/// `ScanScope::standard` are there whether their folders are or not.
std::vector<ScanLocation> defaultLocations(ScanScope scope, const Path& home);

/// The caches inside the containers of apps, each a location of its own. The system's own apps are left out.
AppContainerCacheResolution appContainerCacheResolution(const Path& home);

}  // namespace StorageProfiles
