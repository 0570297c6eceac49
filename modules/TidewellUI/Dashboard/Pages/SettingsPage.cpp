#include "TidewellUI/Dashboard/Pages/SettingsPage.h"

#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/AutoClean/MacLoginItemModel.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/MenuBar/MacMainAnimalBundleIcon.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Settings/MacSettingsView.h"
#include "views/ViewContext.h"

View SettingsPage::body(ViewContext& context) const {
  const MacCleanerDashboardDependencies& models = dashboard->models;
  const auto& cleaner = models.cleanerViewModel;
  const auto& flow = dashboard->checkFlow;
  const auto& state = dashboard->state;
  context.observe(*models.ongoingWork);
  context.observe(*cleaner);
  context.observe(*models.insightsViewModel);
  context.observe(*state);
  return MacSettingsView{
      .customFolders = models.customFolderStore.get(),
      .homeAccess = models.homeAccessBookmarkStore.get(),
      .reminders = models.status.get(),
      .autoClean = models.autoClean.get(),
      .loginItem = models.loginItem.get(),
      .iconSync = models.iconSync.get(),
      .ignoredItems = *cleaner->ignoredItems,
      .permissionSkipCount = dashboard->permissionSkipCount(),
      .access = {.supportsDirectDistributionScans = models.isDeveloperID,
                 .hasHomeAccessBookmark = models.homeAccessBookmarkStore->isAuthorized(),
                 .obstacle = models.ongoingWork->obstacleText(FileWork::check, copy),
                 .fullDiskAccessStatus = *state->fullDiskAccessStatus},
      .selection = stateBinding(state, &MacDashboardState::settingsCategorySelection),
      .actions = {.grantHomeAccess = [flow] { flow->chooseHomeFolder(); },
                  .revokeHomeAccess = [flow] { flow->revokeHomeAccess(); },
                  .scanScopeChanged = [flow] { flow->forgetResults(); },
                  .openPrivacySettings = [flow] { flow->openPrivacySettings(); },
                  .revealInFinder =
                      [dashboard = dashboard](const Path& folder) { dashboard->reveals.reveal(folder); },
                  .showIgnoredItemAgain =
                      [cleaner](const std::string& id) { return cleaner->showIgnoredItemAgain(id); },
                  .showAllIgnoredItemsAgain = [cleaner] { cleaner->showAllIgnoredItemsAgain(); }},
      .copy = copy};
}
