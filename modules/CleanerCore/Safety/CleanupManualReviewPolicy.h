#pragma once

#include "CleanerCore/Model/CleanupCandidate.h"

/// Whether the user has to look at something before it is cleaned up. Neither its size nor its age
/// matters, and caution alone doesn't ask for it.
namespace CleanupManualReviewPolicy {

/// Whether everything in the category does.
constexpr bool requiresManualReview(CleanupCategory category) {
  switch (category) {
    case CleanupCategory::developerToolCaches:
    case CleanupCategory::packageManagerCaches:
    case CleanupCategory::buildArchives:
    case CleanupCategory::customFolder:
    case CleanupCategory::deviceBackups:
    case CleanupCategory::deviceSoftwareUpdates:
      return true;
    case CleanupCategory::userCaches:
    case CleanupCategory::userLogs:
    case CleanupCategory::xcodeDerivedData:
    case CleanupCategory::simulatorCaches:
    case CleanupCategory::appSandboxCaches:
    case CleanupCategory::appContainerCaches:
    case CleanupCategory::groupContainerCaches:
    case CleanupCategory::xcodeDeviceSupport:
    case CleanupCategory::temporaryFiles:
      break;
  }
  return false;
}

inline bool requiresManualReview(const CleanupCandidate& candidate) {
  return candidate.requiresManualReviewBySource || candidate.safety == CleanupSafety::manualReview
         || requiresManualReview(candidate.category);
}

}  // namespace CleanupManualReviewPolicy
