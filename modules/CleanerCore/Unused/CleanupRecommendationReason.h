#pragma once

#include "CleanerCore/Model/CleanupCategory.h"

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

constexpr CleanupRecommendationReason recommendationReason(CleanupCategory category) {
  return static_cast<CleanupRecommendationReason>(category);
}
