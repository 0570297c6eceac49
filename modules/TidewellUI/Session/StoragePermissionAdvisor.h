#pragma once

#include "CleanerCore/Model/SkippedItem.h"
#include "TidewellUI/Wording/StoragePermissionWizardStep.h"

/// What a scan was kept from in one way.
struct StoragePermissionDiagnosis {
  StoragePermissionIssueKind kind = {};
  std::vector<SkippedItem> items = {};

  bool operator==(const StoragePermissionDiagnosis&) const = default;
};

/// Finds out of what a scan has skipped what it had no access to, and what to do about that.
namespace StoragePermissionAdvisor {

/// Nothing for what was skipped by the rules for safe cleanups.
std::optional<StoragePermissionIssueKind> issueKind(ItemCause cause);
inline bool isPermissionBlocked(ItemCause cause) {
  return issueKind(cause).has_value();
}

std::vector<SkippedItem> permissionBlockedItems(const std::vector<SkippedItem>& items);
/// One for each place: the first that tells of missing access, else the first.
std::vector<SkippedItem> uniqueBlockedItems(const std::vector<SkippedItem>& items);

/// One for each kind that occurs, in the order of the kinds.
std::vector<StoragePermissionDiagnosis> diagnoses(const std::vector<SkippedItem>& items);
/// The way from there to a scan that misses nothing. Folders that the user added are only a part of it when
/// one of them is affected, or at the caller's wish.
std::vector<StoragePermissionWizardStep> wizardSteps(const std::vector<StoragePermissionDiagnosis>& diagnoses,
                                                     bool includesCustomFolderRefresh = false);

}  // namespace StoragePermissionAdvisor
