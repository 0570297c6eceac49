#pragma once

#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Design/TidewellTheme.h"
#include "TidewellUI/Session/MacAccessPolicy.h"
#include "TidewellUI/Settings/MacSettingsCategory.h"

/// One setting, or a few that belong together.
enum class MacSettingsItem {
  autoClean,
  customFolders,
  ignoredItems,
  protectedPaths,
  fullDiskAccess,
  homeFolderBookmark,
  accessDiagnostics,
  language,
  appearance,
  textScale,
  mainAnimal,
  reminders,
  updates
};

/// How the settings stand, and which of them there are.
struct MacSettingsFacts {
  struct AutoCleanStatus {
    enum class Kind { on, unreadable, off };
    Kind kind = {};
    std::optional<Date> nextCheck = {};
  };

  std::optional<AutoCleanStatus> autoClean = {};
  /// What gives access to the user's folders. Nothing on a desktop where programs have it anyway.
  std::optional<MacAccessPolicy::AccessGuidanceKind> accessGuidance = {};
  bool hasHomeAccessBookmark = false;
  bool hasPermissionDiagnostics = false;  ///< The last check was kept from something.
  std::int64_t customFolderCount = 0;
  std::int64_t ignoredItemCount = 0;
  TidewellAppearanceMode appearance = {};
  TidewellTextScale textScale = {};
  std::optional<bool> remindersEnabled = {};
  bool isUpdateAvailable = false;  ///< Somebody could look for one.

  /// Empty for a category with nothing to set here.
  std::vector<MacSettingsItem> items(MacSettingsCategory category) const;
  std::vector<MacSettingsCategory> visibleCategories() const;
  /// The selected one, or the first where it isn't there.
  MacSettingsCategory resolvedCategory(std::optional<MacSettingsCategory> selected) const;
  /// How the settings of the category stand, in a line.
  std::optional<std::string> summary(MacSettingsCategory category, const TidewellCopy& copy) const;

 private:
  std::optional<std::string> autoCleanSummary(const TidewellCopy& copy) const;
  std::optional<std::string> folderAccessSummary(const TidewellCopy& copy) const;
};
