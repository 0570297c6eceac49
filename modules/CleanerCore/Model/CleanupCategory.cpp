#include "CleanerCore/Model/CleanupCategory.h"

namespace {

struct Texts {
  std::string_view name;
  std::string_view explanation;
};

Texts textsOf(CleanupCategory category) {
  switch (category) {
    case CleanupCategory::userCaches:
      return {"User Caches", "Files in the current user's cache folder (~/.cache) that apps can make again."};
    case CleanupCategory::userLogs:
      return {"User Logs",
              "Diagnostic logs that the current user's apps have written. Useful for debugging, but often "
              "safe to archive or remove."};
    case CleanupCategory::xcodeDerivedData:
      return {"Xcode DerivedData",
              "Xcode DerivedData stores project indexes and build artifacts that Xcode can rebuild; removing "
              "them may make the next indexing pass or build slower."};
    case CleanupCategory::simulatorCaches:
      return {"Simulator Caches",
              "Regenerable iOS Simulator cache files under CoreSimulator. Quit running simulators before "
              "reviewing or moving them to Trash."};
    case CleanupCategory::appSandboxCaches:
      return {"This App's Caches",
              "Only cache files owned by this app's sandbox. This is the main cleanup scope available on "
              "iOS."};
    case CleanupCategory::appContainerCaches:
      return {"App Container Caches",
              "Caches of sandboxed apps (Flatpak, Snap). Review carefully because apps may recreate them "
              "while running."};
    case CleanupCategory::groupContainerCaches:
      return {"Group Container Caches",
              "Caches inside shared app group containers. Review carefully because multiple apps may depend "
              "on the same container."};
    case CleanupCategory::xcodeDeviceSupport:
      return {
          "Xcode DeviceSupport",
          "DeviceSupport files used by Xcode for physical-device debugging. They can often be regenerated "
          "or re-downloaded, but removal may slow the next device debugging setup."};
    case CleanupCategory::developerToolCaches:
      return {"Developer Tool Caches",
              "Caches and intermediate files from developer tools. Review paths carefully because active "
              "projects and running tools may still rely on them."};
    case CleanupCategory::packageManagerCaches:
      return {
          "Package Manager Caches",
          "Package-manager caches that can often be downloaded again. Review offline or pinned dependency "
          "needs before cleaning."};
    case CleanupCategory::buildArchives:
      return {"Build Archives",
              "Build archives and exported artifacts. They may be needed for symbolication, release history, "
              "or re-distribution."};
    case CleanupCategory::temporaryFiles:
      return {"Temporary Files", "Temporary files that are not expected to persist between launches."};
    case CleanupCategory::customFolder:
      return {"Custom Folder", "A user-selected folder. Review contents carefully before cleaning."};
    case CleanupCategory::deviceBackups:
      return {"Device backups",
              "iPhone and iPad backups made on this computer. A backup can’t be made again, so review each "
              "one before moving it to Trash."};
    case CleanupCategory::deviceSoftwareUpdates:
      return {"Device update files",
              "Software update files (.ipsw) downloaded when this computer updated or restored an iPhone or "
              "iPad."};
  }
  return {};
}

}  // namespace

std::string_view displayName(CleanupCategory category) {
  return textsOf(category).name;
}

std::string_view explanation(CleanupCategory category) {
  return textsOf(category).explanation;
}
