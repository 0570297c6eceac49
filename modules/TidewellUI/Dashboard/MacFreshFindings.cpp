#include "TidewellUI/Dashboard/MacFreshFindings.h"

#include "TidewellUI/Dashboard/PauseInChanges.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/SystemData/MacSystemDataModel.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "desktop/FileManager.h"

MacFreshFindings::MacFreshFindings(MacCleanerDashboardDependencies models,
                                   std::shared_ptr<MacCheckFlow> checkFlow)
    : models_(std::move(models)), checkFlow_(std::move(checkFlow)) {
  observations_.push_back(models_.ongoingWork->observe([this] { lookAfterChanges(); }));
  observations_.push_back(models_.coordinator->observe([this] { lookAgain(); }));
  // That the file manager has put something back turns out with a look at what was moved.
  const auto noteChange = [this](const auto&, const auto&) {
    haveFilesChanged_ = true;
    lookAfterChanges();
  };
  observations_.push_back(models_.cleanerViewModel->moves.observe(noteChange));
  observations_.push_back(models_.insightsViewModel->moves.observe(noteChange));
  // With the history, the ledger gets what a run did that was killed.
  observations_.push_back(models_.history->isLoaded.observe([this](bool, bool) {
    if (models_.trash->wholeTrash->kind != MacTrashSizeState::notMeasured) models_.trash->refresh();
  }));
  // At once: an undo or a deletion goes on until nobody offers any more what has gone.
  observations_.push_back(models_.latestOutcome->outcome.observe([this](const auto&, const auto& now) {
    if (const auto* purged = std::get_if<MacTrashPurgeOutcome>(&now)) lookAtMovedThings(*purged->failed);
    if (std::holds_alternative<RestoreOutcome>(now)) lookAtMovedThings();
  }));
}

Task MacFreshFindings::followTrash(MacFreshFindings* findings) {
  PauseInChanges changes;  // To measure all of it takes a second or more.
  do {
    const Date change = co_await Task::detached(TaskPriority::utility, MacTrashModel::latestChange);
    if (Task::isCancelled()) co_return;
    // What this program does is looked at once it's over.
    if (findings->models_.ongoingWork->obstacle(FileWork::purge)) continue;
    if (changes.isTimeToLook(change)) findings->lookAgainAfter(change);
  } while (co_await Task::sleep(2));
}

void MacFreshFindings::lookAgainAfter(std::optional<Date> trashChange) {
  checkFlow_->refreshFullDiskAccessStatus();
  models_.trash->refresh(trashChange);
  lookAtMovedThings();
  lookAtFindings();
}

void MacFreshFindings::lookAfterChanges() {
  const bool areChanging = models_.ongoingWork->isChangingFiles();
  haveFilesChanged_ |= areChanging;
  // A check beside the daily cleanup may have seen what that took away a moment later.
  if (!haveFilesChanged_ || areChanging || models_.ongoingWork->isGoingOn(FileWork::check)) return;
  haveFilesChanged_ = false;
  FileManager::noteTrashChange();
  models_.systemData->markAsOutdated();
  lookAtFindings();
}

void MacFreshFindings::lookAtMovedThings(const std::vector<TrashPurgeFailure>& remains) {
  models_.cleanerViewModel->lookAtTrash(remains);
  models_.insightsViewModel->lookAtTrash(remains);
}

void MacFreshFindings::lookAtFindings() {
  models_.cleanerViewModel->lookAgain(*models_.insightsViewModel->moves);
  models_.insightsViewModel->lookAgain();
  checkFlow_->refreshDiskSnapshot();
}
