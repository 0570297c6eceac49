/*
 * Builds the samples of the settings page, one for each category shown and two for the check
 * scope. All of them point to one set of models that is made on first use and keeps its files in a
 * temporary folder. Because the models are shared, page() first puts the custom folders back to
 * empty, and only then does scanScope() fill them. This happens whenever a view is built, not when
 * the list of samples is made.
 */
#include "samples/Settings/SettingsSamples.h"

#include "TidewellUI/Settings/MacSettingsView.h"
#include "foundation/HostFolders.h"
#include "samples/Session/SampleCheck.h"
#include "views/Layout.h"

namespace {

/// Models over settings of their own, the same for all samples.
struct Models {
  // The order of these members matters: each is initialized in the order of declaration, and the
  // settings need the folder, while the stores and the reminders need the settings.
  const Path folder = HostFolders::temporary() / "sample-settings";
  Settings settings{folder / "settings.json"};
  CustomScanFolderStore customFolders{settings};
  HomeAccessBookmarkStore homeAccess{settings};
  // Held by a shared pointer here, but pages get the plain pointer from it, so this member is what
  // keeps the model alive for them.
  std::shared_ptr<TidewellMenuBarStatusModel> reminders = std::make_shared<TidewellMenuBarStatusModel>(
      TidewellMenuBarStatusModel::Options{.scheduling = {.isPossible = true},
                                          .capture = [] { return TidewellMenuBarStatusSnapshot(); }},
      settings);
  MacAutoCleanSettingsModel autoClean{
      {.store = {folder}, .auditStore = CleanupAuditStore(folder / "history")}};
  MacLoginItemModel loginItem{LoginItem("sample", "Sample", folder)};

  static Models& shared() {
    // Made once, at the first call, and deliberately not deleted, so the pointers that pages hold
    // stay valid until the process ends.
    static Models& models = *new Models;
    return models;
  }
};

MacSettingsView page(AppLanguage language, MacSettingsCategory category) {
  Models& models = Models::shared();
  // Clears what scanScope() may have left in the shared models. Without this, the empty check
  // scope would show "Projects" and "Backup" if it were built after the filled one.
  models.customFolders.folders = {};
  models.customFolders.lastErrorMessage = std::nullopt;
  // The selection reports the given category and ignores changes, so the page stays on the
  // category that the sample is about.
  return {.customFolders = &models.customFolders,
          .homeAccess = &models.homeAccess,
          .reminders = models.reminders.get(),
          .autoClean = &models.autoClean,
          .loginItem = &models.loginItem,
          .access = {.supportsDirectDistributionScans = true},
          .selection = {[category] { return std::optional(category); }, [](auto) {}},
          .actions = {.grantHomeAccess = [] {},
                      .revokeHomeAccess = [] {},
                      .scanScopeChanged = [] {},
                      .openPrivacySettings = [] {},
                      .revealInFinder = [](const Path&) {},
                      .showIgnoredItemAgain = [](const std::string&) { return true; },
                      .showAllIgnoredItemsAgain = [] {}},
          .copy = {language}};
}

/// With folders, one of which was refused, and hidden items.
View scanScope(AppLanguage language) {
  // Has to come before the changes below, since page() empties the folders and the error message.
  MacSettingsView shown = page(language, MacSettingsCategory::scanScope);
  const std::string home = HostFolders().home().bytes();
  // The ids are fixed, so they are the same each time. The parsed values are used without a check,
  // which needs the texts to be well-formed.
  shown.customFolders->folders = {{.id = *Uuid::parse("00000000-0000-0000-0000-000000000001"),
                                   .displayName = "Projects",
                                   .fallbackPath = home + "/Projects"},
                                  {.id = *Uuid::parse("00000000-0000-0000-0000-000000000002"),
                                   .displayName = "Backup",
                                   .fallbackPath = home + "/Library/Application Support/MobileSync/Backup"}};
  // Refers to a member of the copy instead of a finished text, so no language is settled here.
  shown.customFolders->lastErrorMessage = Message(&TidewellCopy::deviceFolderNotAllowedMessage);
  for (const CleanupCandidate& candidate : SampleCheck::report().candidates) {
    // Three items are enough: the first stays hidden until it is shown again, the second and third
    // for a week from the sample's scan time. They belong to this view and not to the shared
    // models, so page() has nothing to reset for them.
    if (shown.ignoredItems.size() == 3) break;
    const auto duration =
        shown.ignoredItems.empty() ? CleanupIgnoreDuration::untilShownAgain : CleanupIgnoreDuration::oneWeek;
    shown.ignoredItems.push_back(IgnoredCleanupItem::of(candidate, SampleCheck::scannedAt, duration));
  }
  return shown;
}

/// Of the edition that may only look into what it was shown, after a check that couldn't read everything.
View folderAccess(AppLanguage language) {
  MacSettingsView shown = page(language, MacSettingsCategory::folderAccess);
  // Takes back the direct distribution access that page() grants. Like the count below, this
  // changes only the view.
  shown.access = {};
  shown.permissionSkipCount = 12;
  return shown;
}

// The content is captured by value because it is called later, once for each view that is built,
// when the argument is long gone.
Sample sample(std::string name, const std::function<View(AppLanguage)>& content) {
  return {std::move(name), [content](AppLanguage language) { return content(language) | padding(24); },
          Sample::smallPane};
}

Sample category(std::string name, MacSettingsCategory category) {
  return sample(std::move(name), [category](AppLanguage language) { return page(language, category); });
}

}  // namespace

std::vector<Sample> settingsSamples() {
  return {category("Settings, automatic cleanup", MacSettingsCategory::autoClean),
          sample("Settings, check scope", scanScope),
          category("Settings, check scope, empty", MacSettingsCategory::scanScope),
          sample("Settings, folder access", folderAccess),
          category("Settings, display", MacSettingsCategory::display),
          category("Settings, notifications", MacSettingsCategory::notificationsAndUpdates)};
}
