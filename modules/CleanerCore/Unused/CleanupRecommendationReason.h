/*
 * Gives each cleanup category its reason by position alone, so both enums must be changed
 * together.
 */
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
// The names must stay in the order of the enumerators above.
constexpr auto enumNames(CleanupRecommendationReason) {
  return caseNames("regenerableUserCache", "diagnosticLog", "xcodeBuildArtifact", "simulatorCache",
                   "appSandboxCache", "appContainerCache", "sharedContainerCache", "xcodeDeviceSupport",
                   "developerToolCache", "packageManagerCache", "buildArchive", "temporaryItem",
                   "userSelectedFolder", "deviceBackup", "deviceSoftwareUpdate");
}

// This compares only the counts. Two reasons that are swapped still compile, and would then be
// given to the wrong categories.
static_assert(allCases<CleanupRecommendationReason>().size() == allCases<CleanupCategory>().size());

// The cast keeps the number: the category at position 2 gets `xcodeBuildArtifact`.
constexpr CleanupRecommendationReason recommendationReason(CleanupCategory category) {
  return static_cast<CleanupRecommendationReason>(category);
}
