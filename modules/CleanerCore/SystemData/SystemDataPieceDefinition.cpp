/*
 * Works out which folders each piece of system data is made of, which of them may hold data of
 * other apps, what to leave out and what can be done about the piece. The roots of a kind come
 * from three sources: a fixed table, the places that belong to cleanup categories, and the folders
 * of the system. Once all definitions exist, a second pass compares them with each other: where a
 * root of one piece lies in a root of another, the outer piece leaves it out, so that the same
 * files don't count in both.
 */
#include "CleanerCore/SystemData/SystemDataPieceDefinition.h"

#include <algorithm>

#include "CleanerCore/Safety/NamePattern.h"
#include "CleanerCore/Safety/StoragePlaces.h"
#include "CleanerCore/Scan/DeviceFileResolution.h"
#include "foundation/HostFolders.h"
#include "foundation/SystemFolders.h"

using enum SystemDataPieceKind;

namespace {

/// Folders as they usually lie below the home folder, by the piece that they belong to.
struct PieceFolder {
  SystemDataPieceKind kind;
  // Relative to the home folder; rootsOf() asks for the actual place.
  std::string_view folder;
};
// A folder may lie in one of another piece, as ".local/share/docker" does in ".local/share":
// definitions() then excludes it from the outer piece. Within one piece nothing checks these
// entries against each other, so they must not overlap.
constexpr PieceFolder pieceFolders[] = {
    {userCaches, "Library/Caches"},
    {userCaches, ".cache"},
    {userLogs, "Library/Logs"},
    {xcodeBuildData, "Library/Developer/Xcode/DerivedData"},
    {xcodeBuildData, "Library/Developer/CoreSimulator/Caches"},
    {developerCaches, "Library/Developer/Xcode/iOS DeviceSupport"},
    {developerCaches, "Library/Developer/Xcode/Archives"},
    {developerCaches, "Library/Developer/Xcode/Products"},
    {appContainers, "Library/Containers"},
    {appContainers, "Library/Group Containers"},
    // Flatpak and Snap.
    {appContainers, ".var/app"},
    {appContainers, "snap"},
    {applicationSupport, "Library/Application Support"},
    {applicationSupport, ".local/share"},
    {applicationSupport, ".config"},
    {containerAndVMImages, "Library/Containers/com.docker.docker"},
    {containerAndVMImages, "Library/Containers/com.utmapp.UTM"},
    {containerAndVMImages, "Parallels"},
    {containerAndVMImages, "Virtual Machines.localized"},
    // Docker, run by one user or as Docker Desktop, and Podman.
    {containerAndVMImages, ".local/share/docker"},
    {containerAndVMImages, ".docker/desktop"},
    {containerAndVMImages, ".local/share/containers"},
    // Boxes, also as a Flatpak.
    {containerAndVMImages, ".local/share/gnome-boxes"},
    {containerAndVMImages, ".var/app/org.gnome.Boxes/data/gnome-boxes"},
    // A user's own machines of libvirt, and the saved ones.
    {containerAndVMImages, ".local/share/libvirt"},
    {containerAndVMImages, ".config/libvirt/qemu"},
    {containerAndVMImages, "VirtualBox VMs"},
    {containerAndVMImages, ".vagrant.d/boxes"},
};

/// The piece to which things of the category belong; none for what may lie anywhere.
std::optional<SystemDataPieceKind> pieceOf(CleanupCategory category) {
  switch (category) {
    case CleanupCategory::userCaches:
      return userCaches;
    case CleanupCategory::userLogs:
      return userLogs;
    case CleanupCategory::xcodeDerivedData:
    case CleanupCategory::simulatorCaches:
      return xcodeBuildData;
    case CleanupCategory::developerToolCaches:
    case CleanupCategory::packageManagerCaches:
    case CleanupCategory::xcodeDeviceSupport:
    case CleanupCategory::buildArchives:
      return developerCaches;
    case CleanupCategory::appContainerCaches:
    case CleanupCategory::groupContainerCaches:
      return appContainers;
    case CleanupCategory::deviceBackups:
      return deviceBackups;
    case CleanupCategory::deviceSoftwareUpdates:
      return deviceSoftwareUpdates;
    // Having no piece differs from every kind, so rootsOf() adds no folders for these categories.
    case CleanupCategory::appSandboxCaches:
    case CleanupCategory::temporaryFiles:
    case CleanupCategory::customFolder:
      break;
  }
  return std::nullopt;
}

/// Where things of the category are kept. Of a folder that holds other things, too, only what a check offers.
std::vector<Path> placesOf(CleanupCategory category, const HostFolders& home) {
  std::vector<Path> places;
  for (const auto& root : DeviceFileResolution::roots(home.home()))
    if (root.category == category) places.push_back(root.url);
  for (const StoragePlace& each : StoragePlaces::of(category)) {
    const Path place = home.actualPlace(each.place), folder = place.parent();
    if (folder.bytes().contains('*')) continue;
    if (place.name() == "*") {
      places.push_back(folder);
    } else if (!place.name().contains('*')) {
      places.push_back(place);
    } else {
      for (const std::string& name : itemsNamed(place.name(), folder)) places.push_back(folder / name);
    }
  }
  return places;
}

/// The Trash, which has a page of its own, and what this program remembers.
std::vector<Path> placesOfNoOtherApp(const HostFolders& home) {
  std::vector<Path> places = {home.desktopData() / "Trash"};
  if (const auto data = home.ownData()) places.push_back(*data);
  const Path settings = home.ownSettings(), folder = settings.parent();
  // The star also takes in files beside the settings whose names begin alike, such as a lock file
  // named after them.
  for (const std::string& name : itemsNamed(std::string(settings.name()) + "*", folder))
    places.push_back(folder / name);
  return places;
}

/// What belongs to the system itself.
std::vector<Path> systemRootsOf(SystemDataPieceKind kind, const SystemFolders& system) {
  switch (kind) {
    case containerAndVMImages:
      return system.containersAndMachines();
    case swapAndSleepImage:
      return system.swapFiles();
    case systemCachesAndLogs:
      return {system.caches(), system.logs()};
    default:
      return {};
  }
}

// A folder also counts as lying in itself, so this finds equal paths as well as nested ones.
bool isInOneOf(const std::vector<Path>& folders, const Path& path) {
  return std::ranges::any_of(folders, [&](const Path& folder) { return folder.holds(path); });
}

std::vector<Path> rootsOf(SystemDataPieceKind kind, const HostFolders& home, const SystemFolders& system) {
  std::vector<Path> roots;
  for (const PieceFolder& each : pieceFolders)
    if (each.kind == kind) roots.push_back(home.actualPlace(each.folder));
  for (const auto category : allCases<CleanupCategory>()) {
    if (pieceOf(category) != kind) continue;
    // A place inside a root that is already listed is dropped, or its files would be counted twice
    // in this piece. With ".cache" from the table, a category's ".cache/thumbnails" adds nothing.
    // The table has to come first for this, since only earlier roots are compared.
    for (Path& place : placesOf(category, home))
      if (!isInOneOf(roots, place)) roots.push_back(std::move(place));
  }
  std::ranges::move(systemRootsOf(kind, system), std::back_inserter(roots));
  return roots;
}

SystemDataAction actionFor(SystemDataPieceKind kind) {
  using enum SystemDataAction;
  switch (kind) {
    case userCaches:
    case userLogs:
    case xcodeBuildData:
      return appCanClear;
    case swapAndSleepImage:  // Its files have a fixed size: a restart frees nothing.
    case systemCachesAndLogs:
      return systemManaged;
    case operatingSystem:
      return cannotReduce;
    default:
      return guidance;
  }
}

}  // namespace

std::vector<SystemDataPieceDefinition> SystemDataPieceDefinition::definitions(const Path& homeDirectory,
                                                                              const Path& systemRoot) {
  const HostFolders home(homeDirectory);
  const SystemFolders system(systemRoot.standardized());
  // Needed before the loop, since each kind is compared with these roots, including kinds that
  // come before the app containers.
  const std::vector<Path> otherAppData = rootsOf(appContainers, home, system);

  std::vector<SystemDataPieceDefinition> definitions;
  for (const auto kind : allCases<SystemDataPieceKind>()) {
    SystemDataPieceDefinition definition = {
        .kind = kind, .roots = rootsOf(kind, home, system), .action = actionFor(kind)};
    // This goes by place and not by kind: "Library/Containers/com.docker.docker" belongs to the
    // machine images but lies in "Library/Containers", so it is held back like the containers
    // themselves.
    std::ranges::copy_if(definition.roots, std::back_inserter(definition.otherAppDataRoots),
                         [&](const Path& root) { return isInOneOf(otherAppData, root); });
    // The second pass adds to this list and must not replace it.
    if (kind == applicationSupport) definition.excludedSubpaths = placesOfNoOtherApp(home);
    definitions.push_back(std::move(definition));
  }

  // Runs only when all definitions are complete, since a piece may have to leave out roots of one
  // that comes after it. It changes no roots, so the order of the comparisons doesn't matter.
  for (SystemDataPieceDefinition& definition : definitions) {
    for (const SystemDataPieceDefinition& other : definitions) {
      // Without this a piece would exclude its own roots.
      if (other.kind == definition.kind) continue;
      // Only the outer piece changes. The app containers leave out
      // "Library/Containers/com.docker.docker", while the machine images keep it as a root and
      // measure it.
      for (const Path& root : other.roots)
        // Notes about the backups lie beside them and go with them.
        if (isInOneOf(definition.roots, root))
          definition.excludedSubpaths.push_back(other.kind == deviceBackups ? root.parent() : root);
    }
  }
  return definitions;
}
