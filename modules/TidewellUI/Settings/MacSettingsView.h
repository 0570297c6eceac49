#pragma once

#include "TidewellUI/AutoClean/MacAutoCleanSettingsSection.h"
#include "TidewellUI/MenuBar/MacMainAnimalBundleIcon.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "TidewellUI/Page/MacSettingsInfoKey.h"
#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"
#include "TidewellUI/Session/IgnoredCleanupItem.h"
#include "TidewellUI/Settings/MacSettingsFacts.h"

struct MacSettingsActions {
  std::function<void()> grantHomeAccess;
  std::function<void()> revokeHomeAccess;
  /// What a check found no longer fits what it would look at now.
  std::function<void()> scanScopeChanged;
  std::function<void()> openPrivacySettings;
  std::function<void(const Path&)> revealInFinder;
  /// Whether it was hidden and no longer is.
  std::function<bool(const std::string& id)> showIgnoredItemAgain;
  std::function<void()> showAllIgnoredItemsAgain;
  /// Absent where the program isn't the one that looks for its updates.
  std::function<void()> checkForUpdates = {};
};

/// All settings, by category. What can't be set on this desktop isn't there.
struct MacSettingsView {
  CustomScanFolderStore* customFolders;
  HomeAccessBookmarkStore* homeAccess;
  TidewellMenuBarStatusModel* reminders = nullptr;
  MacAutoCleanSettingsModel* autoClean = nullptr;
  MacLoginItemModel* loginItem = nullptr;
  const MacMainAnimalBundleIconSync* iconSync = nullptr;

  std::vector<IgnoredCleanupItem> ignoredItems;
  std::int64_t permissionSkipCount = 0;  ///< What the last check couldn't read.
  MacAccessPolicy access;

  Binding<std::optional<MacSettingsCategory>> selection;
  MacSettingsActions actions;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
