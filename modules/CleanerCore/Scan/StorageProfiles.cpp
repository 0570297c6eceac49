#include "CleanerCore/Scan/StorageProfiles.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>

#include "CleanerCore/Safety/ChildRules.h"
#include "CleanerCore/Safety/NamePattern.h"
#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Safety/StoragePlaces.h"
#include "CleanerCore/Scan/DeviceFileResolution.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/FolderWalk.h"
#include "foundation/HostFolders.h"
#include "foundation/InstalledApplication.h"
#include "foundation/RunningProcess.h"
#include "foundation/SilentFolders.h"
#include "foundation/Task.h"
#include "foundation/Utf8.h"
#include "text/Texts.h"

namespace {

using enum CleanupCategory;
using StorageProfiles::defaultMinimumAge;

// Folders below the home folder, and what people call them. They need not be there.

struct BuildFolder {
  std::string_view folder;
  CleanupCategory category;
  std::string_view name;
};
constexpr BuildFolder buildFolders[] = {
    {"Library/Developer/Xcode/Archives", buildArchives, "Xcode Archives"},
    {"Library/Developer/Xcode/Products", developerToolCaches, "Xcode Products"},
};

/// A folder whose folders each hold a cache at the same place.
struct CacheParent {
  std::string_view folder;
  std::string_view cache;
  CleanupCategory category;
  std::string_view name;
  std::optional<AppCacheContainerKind> containerKind = {};
  std::span<const StoragePlaces::AmongAppData> amongData = {};
};

/// Seconds. Whatever was written this very moment is in somebody's hands.
constexpr double justWritten = 1;

constexpr CacheParent simulatorDevices = {"Library/Developer/CoreSimulator/Devices", "data/Library/Caches",
                                          simulatorCaches, "Simulator Device Cache"};
constexpr CacheParent containers[] = {
    {"Library/Containers", "Data/Library/Caches", appContainerCaches, "App Container Cache",
     AppCacheContainerKind::appContainer},
    {"Library/Group Containers", "Library/Caches", groupContainerCaches, "Group Container Cache",
     AppCacheContainerKind::groupContainer},
    // Flatpak and Snap. Their folders are called after the app, too.
    {".var/app", "cache", appContainerCaches, "App Container Cache", AppCacheContainerKind::appContainer,
     StoragePlaces::flatpakData},
    {"snap", "common/.cache", appContainerCaches, "App Container Cache", AppCacheContainerKind::appContainer,
     StoragePlaces::snapData},
};

/// Offers all that lies in the folder, for people to choose from by hand.
ScanLocation byHand(Path root, CleanupCategory category, std::string_view name) {
  return ScanLocation::make({.rootURL = std::move(root),
                             .category = category,
                             .displayName = std::string(name),
                             .includesHiddenFiles = true,
                             .includesPackageDescendants = true,
                             .maximumInventoryItems = ScanLocation::mostInventoryItems});
}

ScanLocation selectedOnceOld(ScanLocation location, CleanupSafety safety) {
  location.isSelectedByDefault = true;
  location.safety = safety;
  location.preselectionMinimumAge = defaultMinimumAge;
  return location;
}

std::vector<ScanLocation> standardLocations(const Path& home, std::set<std::string> excludedCaches) {
  const Path library = home / "Library", developer = library / "Developer";
  const auto visible = [](ScanLocation location) {
    location.minimumModificationAge = defaultMinimumAge;
    location.includesHiddenFiles = location.includesPackageDescendants = false;
    return location;
  };
  using enum CleanupSafety;
  auto caches = visible(selectedOnceOld(byHand(library / "Caches", userCaches, "~/Library/Caches"), safe));
  caches.excludedChildNames = std::move(excludedCaches);
  auto deviceSupport =
      byHand(developer / "Xcode/iOS DeviceSupport", xcodeDeviceSupport, "Xcode iOS DeviceSupport");
  deviceSupport.minimumModificationAge = defaultMinimumAge;
  return {caches, visible(selectedOnceOld(byHand(library / "Logs", userLogs, "~/Library/Logs"), safe)),
          selectedOnceOld(byHand(developer / "Xcode/DerivedData", xcodeDerivedData, "Xcode DerivedData"),
                          caution),
          selectedOnceOld(byHand(developer / "CoreSimulator/Caches", simulatorCaches, "Simulator Caches"),
                          caution),
          deviceSupport};
}

/// Whether a folder that need not be there is, as a folder of its own inside the home or the desktop's cache
/// folder. A link could lead anywhere, or to what another location offers.
bool isUsable(const Path& root, const HostFolders& home) {
  if (Task::isCancelled() || isProtectedUserDataPath(root)) return false;
  const auto status = FileStatus::of(root);
  if (!status || !status->isFolder()) return false;
  const auto place = files::realPath(root);
  return place && !isProtectedUserDataPath(*place)
         && (home.home().holds(*place) || home.desktopCaches().holds(*place));
}

ScanLocation locationOf(const StoragePlace& place, CleanupCategory category, const Path& root) {
  const auto name = place.name.empty()
                        ? fmt::format("{} {}", place.program, category == userLogs ? "Logs" : "Cache")
                        : std::string(place.name);
  ScanLocation location = byHand(root, category, name);
  switch (category) {
    case userCaches:
      // On a computer in daily use they are always of today.
      location.isSelectedByDefault = true;
      location.safety = CleanupSafety::safe;
      location.preselectionMinimumAge = justWritten;
      return location;
    case userLogs:
      location.minimumModificationAge = defaultMinimumAge;
      return selectedOnceOld(std::move(location), CleanupSafety::safe);
    case packageManagerCaches:
      return selectedOnceOld(std::move(location), CleanupSafety::manualReview);
    case developerToolCaches:
    case xcodeDerivedData:
    case simulatorCaches:
    case appSandboxCaches:
    case appContainerCaches:
    case groupContainerCaches:
    case xcodeDeviceSupport:
    case buildArchives:
    case temporaryFiles:
    case customFolder:
    case deviceBackups:
    case deviceSoftwareUpdates:
      break;
  }
  return location;
}

/// Whether something in the folder is protected by its name.
bool holdsProtectedUserData(const Path& folder) {
  const auto enters = [](const Path& inner, int) { return ProtectedUserDataTrail(inner).mayHoldProtected(); };
  auto walk = FolderWalk::of(folder, {.enters = enters});
  if (!walk) return false;
  for (const FolderWalk::Entry& entry : *walk)
    if (isProtectedUserDataPath(entry.path())) return true;
  return false;
}

/// What is there of the place. A folder with something protected in it is a location of its own, which offers
/// the other parts.
std::vector<ScanLocation> locationsOf(const StoragePlace& place, CleanupCategory category,
                                      const HostFolders& home) {
  const Path item = home.actualPlace(place.place), root = item.parent();
  if (!isUsable(root, home)) return {};
  ScanLocation whole = locationOf(place, category, root);
  if (item.name() == "*" && !place.isDivisible) return {std::move(whole)};

  std::vector<ScanLocation> locations;
  for (const std::string& name : itemsNamed(item.name(), root)) {
    if (!place.isDivisible || !holdsProtectedUserData(root / name)) {
      whole.includedChildNames.insert(name);
    } else if (isUsable(root / name, home)) {
      locations.push_back(locationOf(place, category, root / name));
    }
  }
  if (whole.includedChildNames.empty()) return locations;
  if (category == userLogs)  // A folder that is called like one is none.
    for (const std::string& name : whole.includedChildNames)
      whole.includedChildPathExtensions.insert(lowercased(Path(name).extension()));
  locations.push_back(std::move(whole));
  return locations;
}

/// Whether one of the places lies in something that the location offers.
bool offersOneOf(const std::set<Path>& places, const ScanLocation& location) {
  const ChildRules rules(location);
  const auto isOffered = [&](const Path& place) {
    const auto way = location.rootURL.relativeName(place);
    return way && rules.admitName(way->substr(0, way->find('/')));
  };
  return std::ranges::any_of(places, isOffered);
}

/// A location for each place of the category that is there.
std::vector<ScanLocation> knownPlaces(CleanupCategory category, const HostFolders& home,
                                      const std::vector<RunningProcess>& running) {
  std::vector<ScanLocation> locations;
  std::optional<std::set<Path>> open;
  for (const StoragePlace& place : StoragePlaces::of(category))
    for (ScanLocation& location : locationsOf(place, category, home)) {
      location.isInUse = place.isOpenIn(running);
      if (category == userLogs) {
        // Whoever has a log open would go on writing into it in the Trash, where nobody looks for it.
        if (!open) open = PlacesInUse::now().places;
        location.isInUse |= offersOneOf(*open, location);
      }
      location.isSelectedByDefault &= !location.isInUse && !place.isChosenByHand;
      locations.push_back(std::move(location));
    }
  return locations;
}

/// Whether a process is called like the program, in whatever letter case. Of a long name the system knows
/// only the beginning.
bool isRunning(std::string_view program, const std::vector<RunningProcess>& running) {
  const std::string name = lowercased(program.substr(0, RunningProcess::longestName));
  return std::ranges::any_of(running,
                             [&](const RunningProcess& process) { return lowercased(process.name) == name; });
}

/// Those of the caches that are in the folder, if the first of them is: it tells such a folder from others.
std::set<std::string> cachesNamed(std::span<const std::string_view> caches, const Path& folder) {
  std::set<std::string> names;
  if (!folderExists(folder / caches.front())) return names;
  for (const std::string_view cache : caches)
    if (!itemsNamed(cache, folder).empty()) names.emplace(cache);
  return names;
}

/// The caches of each program that is built on a browser.
std::vector<ScanLocation> browserCaches(const HostFolders& home, const std::vector<RunningProcess>& running) {
  std::vector<ScanLocation> locations;
  auto walk = FolderWalk::of(home.desktopSettings(), {.isShallow = true});
  if (!walk) return locations;
  for (const FolderWalk::Entry& entry : *walk) {
    const Path folder = entry.path();
    if (!entry.status().isFolder()) continue;
    auto caches = cachesNamed(StoragePlaces::browserCaches, folder);
    if (caches.empty() || !isUsable(folder, home)) continue;
    ScanLocation location = byHand(folder, developerToolCaches, validUtf8(entry.name()) + " Cache");
    location.isInUse = isRunning(entry.name(), running);
    location.includedChildNames = std::move(caches);
    locations.push_back(std::move(location));
  }
  return locations;
}

/// The names in a folder and in the folders below it that the locations offer, or that lead there.
std::map<Path, std::set<std::string>> namesTakenIn(const Path& folder,
                                                   const std::vector<ScanLocation>& locations) {
  std::map<Path, std::set<std::string>> taken;
  const auto take = [&](Path item) {
    for (; folder.strictlyHolds(item); item = item.parent())
      taken[item.parent()].insert(lowercased(item.name()));
  };
  for (const ScanLocation& location : locations) {
    take(location.rootURL);
    for (const std::string& name : location.includedChildNames) take(location.rootURL / name);
  }
  return taken;
}

/// What the desktop's cache folder holds besides: nobody knows whether it is a cache.
std::vector<ScanLocation> unknownCaches(const HostFolders& home, const std::vector<ScanLocation>& known) {
  std::vector<ScanLocation> locations;
  auto taken = namesTakenIn(home.desktopCaches(), known);
  taken.try_emplace(home.desktopCaches());
  for (const auto& [folder, names] : taken) {
    if (!isUsable(folder, home)) continue;
    locations.push_back(byHand(folder, developerToolCaches, home.abbreviated(folder)));
    locations.back().minimumModificationAge = defaultMinimumAge;
    locations.back().excludedChildNames = names;
    locations.back().protectsRepositories = true;
  }
  return locations;
}

std::vector<ScanLocation> buildLocations(const HostFolders& home) {
  std::vector<ScanLocation> locations;
  for (const auto& [folder, category, name] : buildFolders) {
    if (!isUsable(home.home() / folder, home)) continue;
    locations.push_back(byHand(home.home() / folder, category, name));
    locations.back().minimumModificationAge = defaultMinimumAge;
  }
  return locations;
}

/// The folders that lie there; "*" is any name.
std::vector<Path> foldersAt(const Path& start, std::string_view way) {
  std::vector<Path> folders = {start};
  const Path names{std::string(way)};
  for (const std::string_view name : names.components()) {
    std::vector<Path> next;
    for (const Path& folder : folders)
      for (const std::string& found : itemsNamed(name, folder)) next.push_back(folder / found);
    folders = std::move(next);
  }
  return folders;
}

/// The folders in a cache folder of which something is protected and the other parts may go.
std::vector<Path> dividedFoldersIn(const Path& cache) {
  std::vector<Path> divided;
  for (const auto category : allCases<CleanupCategory>())
    for (const StoragePlace& each : StoragePlaces::of(category)) {
      const Path place{std::string(each.place)};
      const auto way = Path(".cache").relativeName(place);
      if (each.isDivisible && way)
        std::ranges::copy_if(foldersAt(cache, *way), std::back_inserter(divided), holdsProtectedUserData);
    }
  return divided;
}

/// Finds the caches in each of the folders. What can't be read is noted.
class ContainerSearch {
 public:
  ContainerSearch(const CacheParent& parent, const Path& home) : parent_(parent), home_(home) {}

  AppContainerCacheResolution run() && {
    const Path folder = home_.home() / parent_.folder;
    if (!doesAnswer(folder)) return std::move(found_);
    auto walk = FolderWalk::of(folder, {.isShallow = true, .onError = [this](const FileError& error) {
                                          skip(error);
                                          return AfterError::goOn;
                                        }});
    if (!walk) {
      if (walk.error().isMissing()) return std::move(found_);
      skip(walk.error());
      found_.unreadableParentCount = 1;
      return std::move(found_);
    }
    found_.readParentCount = 1;
    for (const FolderWalk::Entry& entry : *walk) {
      if (Task::isCancelled()) break;
      if (!entry.status().isFolder()) continue;
      lookForCacheFolder(entry.path());
      lookAmongData(entry.path());
    }
    return std::move(found_);
  }

 private:
  void lookForCacheFolder(const Path& container) {
    const Path cache = container / parent_.cache;
    if (isProtectedUserDataPath(cache)) return;
    const auto status = FileStatus::followingLinks(cache);
    if (status) {
      if (!status->isFolder()) return;
      add(container, cache);
      for (const Path& folder : dividedFoldersIn(cache))
        if (isUsable(folder, home_)) add(container, folder);
      return;
    }
    // A link that leads nowhere is no cache. What won't even say whether it's there may be one.
    const auto itself = FileStatus::of(cache);
    if (!itself && !itself.error().isMissing()) skip(itself.error());
  }

  void lookAmongData(const Path& container) {
    std::set<Path> seen;  // Of two ways that lead to one folder.
    for (const auto& [way, caches] : parent_.amongData)
      for (const Path& folder : foldersAt(container, way)) {
        auto names = cachesNamed(caches, folder);
        if (!names.empty() && isUsable(folder, home_) && seen.insert(folder).second)
          add(container, folder, std::move(names));
      }
  }

  void add(const Path& container, const Path& root, std::set<std::string> onlyNames = {}) {
    const std::string name = validUtf8(container.name());
    ScanLocation location = byHand(root, parent_.category, std::string(parent_.name) + ": " + name);
    location.includedChildNames = std::move(onlyNames);
    if (parent_.containerKind) {
      location.appCacheContext = AppCacheContext::ofContainer(*parent_.containerKind, name);
      location.appCacheContext->applicationName = installedApplicationName(name, home_);
    }
    found_.locations.push_back(std::move(location));
  }

  void skip(const FileError& error) {
    found_.skippedItems.push_back(
        StorageScannerSkipReason::closedFolder(error, StorageScannerSkipReason::folderOfAdministrator));
  }

  const CacheParent& parent_;
  const HostFolders home_;
  AppContainerCacheResolution found_;
};

}  // namespace

std::vector<ScanLocation> StorageProfiles::defaultLocations(ScanScope scope, const Path& home) {
  const HostFolders folders(home);
  const auto append = [](std::vector<ScanLocation>& to, std::vector<ScanLocation> more) {
    std::ranges::move(more, std::back_inserter(to));
  };
  const auto running = RunningProcess::own();
  std::vector<ScanLocation> known;
  for (const auto category : allCases<CleanupCategory>())
    if (scope == ScanScope::full || category == userCaches || category == userLogs)
      append(known, knownPlaces(category, folders, running));
  if (scope == ScanScope::full) append(known, browserCaches(folders, running));

  // Some keep their cache among the others. Only those that are offered on their own are left out there.
  const Path caches = (home / "Library/Caches").standardized();
  std::vector<ScanLocation> locations = standardLocations(home, namesTakenIn(caches, known)[caches]);
  if (scope == ScanScope::full) {
    append(locations, buildLocations(folders));
    append(locations, unknownCaches(folders, known));
  }
  append(locations, std::move(known));
  if (scope == ScanScope::full) append(locations, DeviceFileResolution::resolve(home).locations);
  if (!Task::isCancelled()) append(locations, ContainerSearch(simulatorDevices, home).run().locations);
  return locations;
}

AppContainerCacheResolution StorageProfiles::appContainerCacheResolution(const Path& home) {
  AppContainerCacheResolution all;
  for (const CacheParent& parent : containers) {
    if (Task::isCancelled()) break;
    auto found = ContainerSearch(parent, home).run();
    std::ranges::move(found.locations, std::back_inserter(all.locations));
    std::ranges::move(found.skippedItems, std::back_inserter(all.skippedItems));
    all.readParentCount += found.readParentCount;
    all.unreadableParentCount += found.unreadableParentCount;
  }
  return all;
}
