#pragma once

#include <string_view>

#include "foundation/Enumeration.h"

/// Why something was found.
enum class CleanupCategory {
  userCaches,
  userLogs,
  xcodeDerivedData,
  simulatorCaches,
  appSandboxCaches,
  appContainerCaches,
  groupContainerCaches,
  xcodeDeviceSupport,
  developerToolCaches,
  packageManagerCaches,
  buildArchives,
  temporaryFiles,
  customFolder,
  deviceBackups,
  deviceSoftwareUpdates,
};
constexpr auto enumNames(CleanupCategory) {
  return caseNames("userCaches", "userLogs", "xcodeDerivedData", "simulatorCaches", "appSandboxCaches",
                   "appContainerCaches", "groupContainerCaches", "xcodeDeviceSupport", "developerToolCaches",
                   "packageManagerCaches", "buildArchives", "temporaryFiles", "customFolder", "deviceBackups",
                   "deviceSoftwareUpdates");
}

/// In English, as all texts here; the interface translates them.
std::string_view displayName(CleanupCategory category);
/// A sentence or two on what such things are and what removing them means.
std::string_view explanation(CleanupCategory category);

/// Backups and updates of phones and tablets. Their names tell about the devices, so they are kept out
/// of records.
constexpr bool isDeviceFileCategory(CleanupCategory category) {
  return category == CleanupCategory::deviceBackups || category == CleanupCategory::deviceSoftwareUpdates;
}
