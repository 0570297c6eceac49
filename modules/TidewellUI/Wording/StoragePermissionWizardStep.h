#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Enumeration.h"

/// The access that a scan lacked.
enum class StoragePermissionIssueKind {
  fullDiskAccess,
  filesAndFolders,
  securityScopedAccess,
  authorization,
  readOrEnumerateAccess,
  unreadableAttributes
};
constexpr auto enumNames(StoragePermissionIssueKind) {
  return caseNames("fullDiskAccess", "filesAndFolders", "securityScopedAccess", "authorization",
                   "readOrEnumerateAccess", "unreadableAttributes");
}

/// What a step asks the user to do.
enum class StoragePermissionWizardStepRole {
  reviewBlockedItems,
  refreshCustomFolders,
  grantSystemAccess,
  rescan
};
constexpr auto enumNames(StoragePermissionWizardStepRole) {
  return caseNames("reviewBlockedItems", "refreshCustomFolders", "grantSystemAccess", "rescan");
}

/// One step towards the access that is missing.
struct StoragePermissionWizardStep {
  StoragePermissionWizardStepRole role = {};
  std::optional<StoragePermissionIssueKind> issueKind = {};  ///< Only of steps that review blocked items.
  std::int64_t count = 0;                                    ///< Of the items that were blocked.
  std::vector<std::string> samplePaths = {};

  bool operator==(const StoragePermissionWizardStep&) const = default;
};
