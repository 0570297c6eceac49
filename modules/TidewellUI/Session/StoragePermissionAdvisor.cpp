#include "TidewellUI/Session/StoragePermissionAdvisor.h"

#include <algorithm>
#include <unordered_map>

#include "foundation/Ascii.h"

namespace StoragePermissionAdvisor {

namespace {

using enum StoragePermissionIssueKind;

/// The first that occurs decides: some reasons name several ways to get access.
constexpr std::pair<std::string_view, StoragePermissionIssueKind> keywords[] = {
    {"security-scoped access", securityScopedAccess},
    {"stale bookmark", securityScopedAccess},
    {"security scoped", securityScopedAccess},
    {"full disk access", fullDiskAccess},
    {"files & folders", filesAndFolders},
    {"folder access", filesAndFolders},
    {"not authorized", authorization},
    {"unauthorized", authorization},
    {"could not verify file attributes safely", unreadableAttributes},
    {"inaccessible", unreadableAttributes},
    {"unreadable", unreadableAttributes},
    {"permission", readOrEnumerateAccess},
    {"operation not permitted", readOrEnumerateAccess},
    {"not permitted", readOrEnumerateAccess},
    {"denied", readOrEnumerateAccess},
    {"could not read", readOrEnumerateAccess},
    {"could not enumerate", readOrEnumerateAccess},
    {"could not open", readOrEnumerateAccess},
    {"couldn’t be opened", readOrEnumerateAccess},
};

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

std::optional<StoragePermissionIssueKind> issueKind(std::string_view reason) {
  // Not by the rules of the user's language: in Turkish, "I" has another small letter.
  const std::string text = asciiLowercased(reason);
  for (const auto& [keyword, kind] : keywords)
    if (text.contains(keyword)) return kind;
  return std::nullopt;
}

std::vector<SkippedItem> permissionBlockedItems(const std::vector<SkippedItem>& items) {
  std::vector<SkippedItem> blocked;
  std::ranges::copy_if(items, std::back_inserter(blocked), isPermissionBlocked, &SkippedItem::reason);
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
               !isPermissionBlocked(kept.reason) && isPermissionBlocked(item.reason)) {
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
                         [&](const SkippedItem& item) { return issueKind(item.reason) == kind; });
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
