#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "TidewellUI/Wording/StoragePermissionWizardStep.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Stands above what a scan found when it couldn't read everything.
struct PermissionSkippedItemsPanel {
  std::int64_t skippedCount = 0;
  TidewellCopy copy;
  /// Absent while there is no page for it.
  std::function<void()> onReview = {};
  std::function<void()> onScanAgain;
  /// Goes on, and no scan can begin meanwhile.
  std::optional<std::string> obstacle = {};

  View body(ViewContext& context) const;
};

/// Leads step by step to the access that a scan lacked.
struct FolderAccessGuidancePanel {
  std::int64_t skippedCount = 0;
  std::vector<StoragePermissionWizardStep> steps;
  TidewellCopy copy;
  bool hasCustomFolders = false;
  /// Absent where the desktop has no settings for it.
  std::function<void()> onOpenPrivacySettings = {};
  /// Instead of the usual ones.
  std::optional<std::string> title = {};
  std::optional<std::string> guidance = {};

  View body(ViewContext& context) const;
};
