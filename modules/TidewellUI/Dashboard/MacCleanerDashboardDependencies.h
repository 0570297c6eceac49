#pragma once

#include <memory>
#include <string>
#include <vector>

#include "TidewellUI/Session/MacDistributionRuntime.h"

class CleanerViewModel;
class CleanupHistory;
class CustomScanFolderStore;
class HomeAccessBookmarkStore;
class LatestOutcome;
class MacAgentNoticeSettingsModel;
class MacAutoCleanRunGuard;
class MacAutoCleanSettingsModel;
class MacDashboardCoordinator;
class MacInsightsViewModel;
class MacLoginItemModel;
class MacMainAnimalBundleIconSync;
class MacNowModel;
class MacOtherAppDataConsent;
class MacSystemDataModel;
class MacTrashModel;
class ManualCleanupModel;
class OngoingFileWork;
class TidewellMenuBarStatusModel;
struct TidewellCopy;

/// The models that the program keeps for as long as it runs, whether a window shows them or not. Copies share
/// them. Include the headers of those that you use.
struct MacCleanerDashboardDependencies {
  /// Whether this is the edition that looks at the disk without being shown each folder first.
  bool isDeveloperID = false;
  std::shared_ptr<CleanupHistory> history;
  std::shared_ptr<OngoingFileWork> ongoingWork;
  std::shared_ptr<LatestOutcome> latestOutcome;
  std::shared_ptr<CleanerViewModel> cleanerViewModel;
  std::shared_ptr<MacInsightsViewModel> insightsViewModel;
  std::shared_ptr<MacTrashModel> trash;
  std::shared_ptr<MacSystemDataModel> systemData;
  std::shared_ptr<MacAutoCleanSettingsModel> autoClean;      ///< Null where there is no daily cleanup.
  std::shared_ptr<MacAgentNoticeSettingsModel> agentNotice;  ///< Null where the program has no notice tool.
  std::shared_ptr<MacNowModel> now;                          ///< What agents did; null without `agentNotice`.
  std::shared_ptr<MacLoginItemModel> loginItem;              ///< Null for a program that isn't installed.
  std::shared_ptr<MacMainAnimalBundleIconSync> iconSync;     ///< Null where the icon can't follow the animal.
  std::shared_ptr<CustomScanFolderStore> customFolderStore;
  std::shared_ptr<HomeAccessBookmarkStore> homeAccessBookmarkStore;
  std::shared_ptr<MacOtherAppDataConsent> otherAppDataConsent;
  std::shared_ptr<MacDashboardCoordinator> coordinator;
  std::shared_ptr<TidewellMenuBarStatusModel> status;  ///< And the reminders of a full disk.

  void stopScans() const;
  /// Of all that changes the user's files, but for the daily cleanup: the program's end waits for them.
  std::vector<MacAutoCleanRunGuard> runGuards() const;

  /// What there is to say on the open page, which shows what `model` has found.
  std::vector<std::string> news(const ManualCleanupModel& model, const TidewellCopy& copy) const;

  /// The real ones, over the user's settings, history and Trash.
  static MacCleanerDashboardDependencies live(bool isDeveloperID = MacDistributionRuntime::isDeveloperID());
};
