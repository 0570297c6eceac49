#include "CleanerCore/Scan/StorageProfiles.h"

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Scan/DeviceFileResolution.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/FolderWalk.h"
#include "foundation/Task.h"
#include "foundation/Utf8.h"
#include "text/Texts.h"

namespace {

using enum CleanupCategory;
using StorageProfiles::defaultMinimumAge;

// Folders below the home folder, and what people call them. They need not be there.

struct DeveloperFolder {
  std::string_view folder;
  CleanupCategory category;
  std::string_view name;
};
constexpr DeveloperFolder otherDeveloperFolders[] = {
    {"Library/Developer/Xcode/Archives", buildArchives, "Xcode Archives"},
    {"Library/Developer/Xcode/Products", developerToolCaches, "Xcode Products"},
    {".cache", developerToolCaches, "~/.cache"},
};

struct PackageManagerFolder {
  std::string_view folder;
  std::string_view name;
};
constexpr PackageManagerFolder packageManagerFolders[] = {
    {"Library/Caches/Homebrew", "Homebrew Cache"},
    {"Library/Caches/pip", "pip Cache"},
    {"Library/Caches/pypoetry", "Poetry Cache"},
    {".npm/_cacache", "npm Cache"},
    {".pnpm-store", "pnpm Store"},
    {".yarn/berry/cache", "Yarn Berry Cache"},
    {".gradle/caches", "Gradle Caches"},
    {".cargo/registry/cache", "Cargo Registry Cache"},
    {".cargo/git/checkouts", "Cargo Git Checkouts"},
};

/// A folder whose folders each hold a cache at the same place.
struct CacheParent {
  std::string_view folder;
  std::string_view cache;
  CleanupCategory category;
  std::string_view name;
  std::optional<AppCacheContainerKind> containerKind = {};
};

constexpr CacheParent simulatorDevices = {"Library/Developer/CoreSimulator/Devices", "data/Library/Caches",
                                          simulatorCaches, "Simulator Device Cache"};
constexpr CacheParent containers[] = {
    {"Library/Containers", "Data/Library/Caches", appContainerCaches, "App Container Cache",
     AppCacheContainerKind::appContainer},
    {"Library/Group Containers", "Library/Caches", groupContainerCaches, "Group Container Cache",
     AppCacheContainerKind::groupContainer},
};

/// Offers all that lies in the folder, for people to choose from by hand.
ScanLocation byHand(Path root, CleanupCategory category, std::string_view name) {
  return ScanLocation::make({.rootURL = std::move(root),
                             .category = category,
                             .displayName = std::string(name),
                             .includesHiddenFiles = true,
                             .includesPackageDescendants = true});
}

std::vector<ScanLocation> standardLocations(const Path& home, std::set<std::string> excludedCaches) {
  const Path library = home / "Library", developer = library / "Developer";
  const auto withoutAsking = [](ScanLocation location, CleanupSafety safety) {
    location.isSelectedByDefault = true;
    location.safety = safety;
    location.preselectionMinimumAge = defaultMinimumAge;
    return location;
  };
  const auto visible = [](ScanLocation location) {
    location.minimumModificationAge = defaultMinimumAge;
    location.includesHiddenFiles = location.includesPackageDescendants = false;
    return location;
  };
  using enum CleanupSafety;
  auto caches = visible(withoutAsking(byHand(library / "Caches", userCaches, "~/Library/Caches"), safe));
  caches.excludedChildNames = std::move(excludedCaches);
  auto deviceSupport =
      byHand(developer / "Xcode/iOS DeviceSupport", xcodeDeviceSupport, "Xcode iOS DeviceSupport");
  deviceSupport.minimumModificationAge = defaultMinimumAge;
  return {
      caches, visible(withoutAsking(byHand(library / "Logs", userLogs, "~/Library/Logs"), safe)),
      withoutAsking(byHand(developer / "Xcode/DerivedData", xcodeDerivedData, "Xcode DerivedData"), caution),
      withoutAsking(byHand(developer / "CoreSimulator/Caches", simulatorCaches, "Simulator Caches"), caution),
      deviceSupport};
}

/// Whether a folder that need not be there is, as a folder of its own inside the home. A link could lead
/// anywhere, or to what another location offers.
bool isUsable(const Path& root, const Path& home) {
  if (Task::isCancelled() || isProtectedUserDataPath(root)) return false;
  const auto status = FileStatus::of(root);
  if (!status || !status->isFolder()) return false;
  const auto place = files::realPath(root);
  return place && !isProtectedUserDataPath(*place) && home.holds(*place);
}

std::vector<ScanLocation> otherDeveloperLocations(const Path& home) {
  std::vector<ScanLocation> locations;
  for (const auto& [folder, category, name] : otherDeveloperFolders) {
    if (!isUsable(home / folder, home)) continue;
    locations.push_back(byHand(home / folder, category, name));
    locations.back().minimumModificationAge = defaultMinimumAge;
  }
  return locations;
}

std::vector<ScanLocation> packageManagerLocations(const Path& home) {
  std::vector<ScanLocation> locations;
  for (const auto& [folder, name] : packageManagerFolders) {
    if (!isUsable(home / folder, home)) continue;
    locations.push_back(byHand(home / folder, packageManagerCaches, name));
    locations.back().isSelectedByDefault = true;
    locations.back().preselectionMinimumAge = defaultMinimumAge;
  }
  return locations;
}

/// Finds the cache in each of the folders. What can't be read is noted.
AppContainerCacheResolution cachesIn(const CacheParent& parent, const Path& home) {
  AppContainerCacheResolution found;
  const auto skip = [&](const Path& path) {
    found.skippedItems.push_back(
        SkippedItem::make(path, std::string(StorageScannerSkipReason::couldNotEnumerateFolder)));
  };
  const Path folder = home / parent.folder;
  auto walk = FolderWalk::of(folder, {.isShallow = true, .onError = [&](const FileError& error) {
                                        skip(error.path);
                                        return AfterError::goOn;
                                      }});
  if (!walk) {
    if (walk.error().isMissing()) return found;
    skip(folder);
    found.unreadableParentCount = 1;
    return found;
  }

  found.readParentCount = 1;
  for (const FolderWalk::Entry& entry : *walk) {
    if (Task::isCancelled()) break;
    if (!entry.status().isFolder()) continue;
    const Path cache = entry.path() / parent.cache;
    if (isProtectedUserDataPath(cache)) continue;
    const auto status = FileStatus::followingLinks(cache);
    if (!status) {
      // A link that leads nowhere is no cache. What won't even say whether it's there may be one.
      const auto itself = FileStatus::of(cache);
      if (!itself && !itself.error().isMissing()) skip(cache);
      continue;
    }
    if (!status->isFolder()) continue;

    const std::string name = validUtf8(entry.name());
    ScanLocation location = byHand(cache, parent.category, std::string(parent.name) + ": " + name);
    if (parent.containerKind)
      location.appCacheContext = AppCacheContext::ofContainer(*parent.containerKind, name);
    found.locations.push_back(std::move(location));
  }
  return found;
}

}  // namespace

std::vector<ScanLocation> StorageProfiles::defaultLocations(ScanScope scope, const Path& home) {
  const bool isFull = scope == ScanScope::full;
  auto packageManagers = isFull ? packageManagerLocations(home) : std::vector<ScanLocation>();
  // Some keep their cache among the others. Only those that are offered on their own are left out there.
  const Path caches = (home / "Library/Caches").standardized();
  std::set<std::string> excludedCaches;
  for (const ScanLocation& location : packageManagers)
    if (location.rootURL.parent() == caches) excludedCaches.insert(lowercased(location.rootURL.name()));

  std::vector<ScanLocation> locations = standardLocations(home, std::move(excludedCaches));
  const auto append = [&](std::vector<ScanLocation> more) {
    std::ranges::move(more, std::back_inserter(locations));
  };
  if (isFull) {
    append(otherDeveloperLocations(home));
    append(std::move(packageManagers));
    append(DeviceFileResolution::resolve(home).locations);
  }
  if (!Task::isCancelled()) append(cachesIn(simulatorDevices, home).locations);
  return locations;
}

AppContainerCacheResolution StorageProfiles::appContainerCacheResolution(const Path& home) {
  AppContainerCacheResolution all;
  for (const CacheParent& parent : containers) {
    if (Task::isCancelled()) break;
    auto found = cachesIn(parent, home);
    std::ranges::move(found.locations, std::back_inserter(all.locations));
    std::ranges::move(found.skippedItems, std::back_inserter(all.skippedItems));
    all.readParentCount += found.readParentCount;
    all.unreadableParentCount += found.unreadableParentCount;
  }
  return all;
}
