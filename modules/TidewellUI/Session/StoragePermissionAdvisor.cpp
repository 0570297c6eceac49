#include "TidewellUI/Session/StoragePermissionAdvisor.h"

#include <algorithm>
#include <unordered_map>

namespace StoragePermissionAdvisor {

namespace {

using enum StoragePermissionIssueKind;

constexpr size_t maximumSamplePaths = 3;

StoragePermissionWizardStep reviewStep(const StoragePermissionDiagnosis& diagnosis) {
  StoragePermissionWizardStep step = {.role = StoragePermissionWizardStepRole::reviewBlockedItems,
                                      .issueKind = diagnosis.kind,
                                      .count = std::ssize(diagnosis.items)};
  for (size_t index = 0; index < std::min(maximumSamplePaths, diagnosis.items.size()); ++index)
    step.samplePaths.push_back(diagnosis.items[index].url.display());
  return step;
}

}  // namespace

std::optional<StoragePermissionIssueKind> issueKind(ItemCause cause) {
  switch (cause) {
    case ItemCause::folderNotGranted:
      return securityScopedAccess;
    case ItemCause::noAccess:
    case ItemCause::closedFolder:
      return readOrEnumerateAccess;
    case ItemCause::unreadable:
      return unreadableAttributes;
    default:
      return std::nullopt;
  }
}

std::vector<SkippedItem> permissionBlockedItems(const std::vector<SkippedItem>& items) {
  std::vector<SkippedItem> blocked;
  std::ranges::copy_if(items, std::back_inserter(blocked), isPermissionBlocked, &SkippedItem::cause);
  return blocked;
}

std::vector<SkippedItem> uniqueBlockedItems(const std::vector<SkippedItem>& items) {
  std::unordered_map<Path, size_t> positions;
  std::vector<SkippedItem> unique;
  for (const SkippedItem& item : items) {
    const auto [position, isNew] = positions.emplace(item.url.standardized(), unique.size());
    if (isNew) {
      unique.push_back(item);
    } else if (SkippedItem& kept = unique[position->second];
               !isPermissionBlocked(kept.cause) && isPermissionBlocked(item.cause)) {
      kept = item;
    }
  }
  return unique;
}

std::vector<StoragePermissionDiagnosis> diagnoses(const std::vector<SkippedItem>& items) {
  std::vector<StoragePermissionDiagnosis> found;
  for (const auto kind : allCases<StoragePermissionIssueKind>()) {
    StoragePermissionDiagnosis diagnosis = {kind};
    std::ranges::copy_if(items, std::back_inserter(diagnosis.items),
                         [&](const SkippedItem& item) { return issueKind(item.cause) == kind; });
    if (!diagnosis.items.empty()) found.push_back(std::move(diagnosis));
  }
  return found;
}

std::vector<StoragePermissionWizardStep> wizardSteps(const std::vector<StoragePermissionDiagnosis>& diagnoses,
                                                     bool includesCustomFolderRefresh) {
  using enum StoragePermissionWizardStepRole;
  if (diagnoses.empty()) return {};
  std::vector<StoragePermissionWizardStep> steps;
  std::ranges::transform(diagnoses, std::back_inserter(steps), reviewStep);
  const bool isFolderAffected =
      std::ranges::find(diagnoses, securityScopedAccess, &StoragePermissionDiagnosis::kind)
      != diagnoses.end();
  if (includesCustomFolderRefresh || isFolderAffected) steps.push_back({.role = refreshCustomFolders});
  steps.push_back({.role = grantSystemAccess});
  steps.push_back({.role = rescan});
  return steps;
}

}  // namespace StoragePermissionAdvisor
