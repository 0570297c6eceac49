#include "CleanerCore/SystemData/SystemDataPieceDefinition.h"

#include <algorithm>

#include "CleanerCore/Scan/DeviceFileResolution.h"
#include "foundation/SystemFolders.h"

using enum SystemDataPieceKind;

namespace {

std::vector<Path> deviceFileRoots(const Path& home, CleanupCategory category) {
  std::vector<Path> roots;
  for (const auto& root : DeviceFileResolution::roots(home))
    if (root.category == category) roots.push_back(root.url);
  return roots;
}

std::vector<Path> rootsOf(SystemDataPieceKind kind, const Path& home, const SystemFolders& system) {
  const Path library = home / "Library";
  switch (kind) {
    case userCaches:
      return {library / "Caches"};
    case userLogs:
      return {library / "Logs"};
    case xcodeBuildData:
      return {library / "Developer/Xcode/DerivedData", library / "Developer/CoreSimulator/Caches"};
    case developerCaches:
      return {library / "Developer/Xcode/iOS DeviceSupport",
              library / "Developer/Xcode/Archives",
              library / "Developer/Xcode/Products",
              library / "Caches/Homebrew",
              library / "Caches/pip",
              library / "Caches/pypoetry",
              home / ".cache",
              home / ".npm/_cacache",
              home / ".pnpm-store",
              home / ".yarn/berry/cache",
              home / ".gradle/caches",
              home / ".cargo/registry/cache",
              home / ".cargo/git/checkouts"};
    case appContainers:
      return {library / "Containers", library / "Group Containers"};
    case applicationSupport:
      return {library / "Application Support"};
    case deviceBackups:
      return deviceFileRoots(home, CleanupCategory::deviceBackups);
    case deviceSoftwareUpdates:
      return deviceFileRoots(home, CleanupCategory::deviceSoftwareUpdates);
    case containerAndVMImages:
      return {library / "Containers/com.docker.docker", library / "Containers/com.utmapp.UTM",
              home / "Parallels", home / "Virtual Machines.localized"};
    case swapAndSleepImage:
      return system.swapFiles();
    case systemCachesAndLogs:
      return {system.caches(), system.logs()};
    case operatingSystem:
      return {};
  }
  return {};
}

SystemDataAction actionFor(SystemDataPieceKind kind) {
  using enum SystemDataAction;
  switch (kind) {
    case userCaches:
    case userLogs:
    case xcodeBuildData:
      return appCanClear;
    case swapAndSleepImage:
      return restartReduces;
    case systemCachesAndLogs:
      return systemManaged;
    case operatingSystem:
      return cannotReduce;
    default:
      return guidance;
  }
}

bool isInOneOf(const std::vector<Path>& folders, const Path& path) {
  return std::ranges::any_of(folders, [&](const Path& folder) { return folder.holds(path); });
}

}  // namespace

std::vector<SystemDataPieceDefinition> SystemDataPieceDefinition::definitions(const Path& homeDirectory,
                                                                              const Path& systemRoot) {
  const Path home = homeDirectory.standardized();
  const SystemFolders system(systemRoot.standardized());
  const std::vector<Path> otherAppData = rootsOf(appContainers, home, system);

  std::vector<SystemDataPieceDefinition> definitions;
  for (const auto kind : allCases<SystemDataPieceKind>()) {
    SystemDataPieceDefinition definition = {
        .kind = kind, .roots = rootsOf(kind, home, system), .action = actionFor(kind)};
    std::ranges::copy_if(definition.roots, std::back_inserter(definition.otherAppDataRoots),
                         [&](const Path& root) { return isInOneOf(otherAppData, root); });
    definitions.push_back(std::move(definition));
  }

  for (SystemDataPieceDefinition& definition : definitions) {
    for (const SystemDataPieceDefinition& other : definitions) {
      if (other.kind == definition.kind) continue;
      for (const Path& root : other.roots)
        // Notes about the backups lie beside them and go with them.
        if (isInOneOf(definition.roots, root))
          definition.excludedSubpaths.push_back(other.kind == deviceBackups ? root.parent() : root);
    }
  }
  return definitions;
}
