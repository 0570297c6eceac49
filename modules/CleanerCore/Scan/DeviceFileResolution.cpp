#include "CleanerCore/Scan/DeviceFileResolution.h"

#include "CleanerCore/Safety/SystemDataRootState.h"
#include "CleanerCore/Scan/StorageProfiles.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"

namespace {

enum class RootState { absent, unreadable, readable };

RootState stateOf(const Path& root, const Path& home) {
  if (const auto obstacle = SystemDataPaths::rootState(root, {home}))
    return *obstacle == SystemDataRootState::unreadable ? RootState::unreadable : RootState::absent;
  const auto opened = Descriptor::openFolder(root);
  if (opened) return RootState::readable;
  return opened.error().isMissing() ? RootState::absent : RootState::unreadable;
}

ScanLocation locationOf(const DeviceFileResolution::Root& root) {
  ScanLocation location = {.rootURL = root.url,
                           .category = root.category,
                           .minimumModificationAge = StorageProfiles::defaultMinimumAge,
                           .includesHiddenFiles = true,
                           .includesPackageDescendants = true};
  if (root.category == CleanupCategory::deviceBackups) {
    location.displayName = "Device Backups";
    location.excludedChildNames = {".DS_Store"};
    location.maximumInventoryItems = 2'000'000;
  } else {
    location.includedChildPathExtensions = {"ipsw"};
  }
  return ScanLocation::make(std::move(location));
}

}  // namespace

std::vector<DeviceFileResolution::Root> DeviceFileResolution::roots(const Path& home) {
  using enum CleanupCategory;
  const Path library = home / "Library";
  return {{library / "Application Support/MobileSync/Backup", deviceBackups},
          {library / "iTunes/iPhone Software Updates", deviceSoftwareUpdates},
          {library / "iTunes/iPad Software Updates", deviceSoftwareUpdates},
          {library / "iTunes/iPod Software Updates", deviceSoftwareUpdates}};
}

DeviceFileResolution DeviceFileResolution::resolve(const Path& home) {
  DeviceFileResolution resolution;
  for (const Root& root : roots(home)) {
    const RootState state = stateOf(root.url, home);
    if (state == RootState::readable) resolution.locations.push_back(locationOf(root));
    if (state == RootState::unreadable)
      resolution.skippedItems.push_back(
          SkippedItem::make(root.url, StorageScannerSkipReason::couldNotEnumerateFolder));
  }
  return resolution;
}
