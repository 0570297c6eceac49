#include "TidewellUI/Dashboard/MacFreshFindings.h"

#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/SystemData/MacSystemDataModel.h"
#include "TidewellUI/Trash/MacTrashModel.h"

MacFreshFindings::MacFreshFindings(MacCleanerDashboardDependencies models,
                                   std::shared_ptr<MacCheckFlow> checkFlow)
    : models_(std::move(models)), checkFlow_(std::move(checkFlow)) {
  watchesWork_ = models_.ongoingWork->observe([this] { followWork(); });
  // That the file manager has put something back turns out a moment after a look.
  const auto lookAgain = [this](const auto&, const auto&) {
    models_.cleanerViewModel->lookAgain(*models_.insightsViewModel->moves);
  };
  watchesMoves_ = {models_.cleanerViewModel->moves.observe(lookAgain),
                   models_.insightsViewModel->moves.observe(lookAgain)};
  // At once: a deletion goes on until nobody offers any more what has gone.
  watchesDeletions_ = models_.latestOutcome->outcome.observe([this](const auto&, const auto& now) {
    const auto* outcome = std::get_if<MacTrashPurgeOutcome>(&now);
    if (!outcome) return;
    models_.cleanerViewModel->lookAtTrash(*outcome->failed);
    models_.insightsViewModel->lookAtTrash(*outcome->failed);
  });
}

void MacFreshFindings::followWork() {
  const bool areChanging = models_.ongoingWork->isChangingFiles();
  haveFilesChanged_ |= areChanging;
  // A check beside the daily cleanup may have seen what that took away a moment later.
  if (!haveFilesChanged_ || areChanging || models_.ongoingWork->isGoingOn(FileWork::check)) return;
  haveFilesChanged_ = false;
  models_.systemData->markAsOutdated();
  lookAtFindings();
}

void MacFreshFindings::lookAgain() {
  models_.trash->refresh();  // It follows this program's work by itself.
  lookAtFindings();
}

void MacFreshFindings::lookAtFindings() {
  models_.cleanerViewModel->lookAgain(*models_.insightsViewModel->moves);
  models_.insightsViewModel->lookAgain();
  checkFlow_->refreshDiskSnapshot();
}
