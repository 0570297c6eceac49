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

/// Why things of a category can be cleaned up; one reason for each category, in the same order.
enum class CleanupRecommendationReason {
  regenerableUserCache,
  diagnosticLog,
  xcodeBuildArtifact,
  simulatorCache,
  appSandboxCache,
  appContainerCache,
  sharedContainerCache,
  xcodeDeviceSupport,
  developerToolCache,
  packageManagerCache,
  buildArchive,
  temporaryItem,
  userSelectedFolder,
  deviceBackup,
  deviceSoftwareUpdate,
};
constexpr auto enumNames(CleanupRecommendationReason) {
  return caseNames("regenerableUserCache", "diagnosticLog", "xcodeBuildArtifact", "simulatorCache",
                   "appSandboxCache", "appContainerCache", "sharedContainerCache", "xcodeDeviceSupport",
                   "developerToolCache", "packageManagerCache", "buildArchive", "temporaryItem",
                   "userSelectedFolder", "deviceBackup", "deviceSoftwareUpdate");
}

/// In English, as all texts here; the interface translates them.
std::string_view displayName(CleanupCategory category);
/// A sentence or two on what such things are and what removing them means.
std::string_view explanation(CleanupCategory category);

constexpr CleanupRecommendationReason recommendationReason(CleanupCategory category) {
  return static_cast<CleanupRecommendationReason>(category);
}

/// Backups and updates of phones and tablets. Their names tell about the devices, so they are kept out
/// of records.
constexpr bool isDeviceFileCategory(CleanupCategory category) {
  return category == CleanupCategory::deviceBackups || category == CleanupCategory::deviceSoftwareUpdates;
}
