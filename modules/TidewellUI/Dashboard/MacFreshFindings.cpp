#include "TidewellUI/Dashboard/MacFreshFindings.h"

#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/SystemData/MacSystemDataModel.h"

MacFreshFindings::MacFreshFindings(MacCleanerDashboardDependencies models) : models_(std::move(models)) {
  watchesWork_ = models_.ongoingWork->observe([this] { followWork(); });
  // That the file manager has put something back turns out a moment after a look.
  watchesMoves_ = models_.insightsViewModel->moves.observe(
      [this](const auto&, const auto& now) { models_.cleanerViewModel->lookAgain(now); });
}

void MacFreshFindings::followWork() {
  const bool areChanging = models_.ongoingWork->isChangingFiles();
  haveFilesChanged_ |= areChanging;
  // A check beside the daily cleanup may have seen what that took away a moment later.
  if (!haveFilesChanged_ || areChanging || models_.ongoingWork->isGoingOn(FileWork::check)) return;
  haveFilesChanged_ = false;
  models_.systemData->markAsOutdated();
  lookAgain();
}

void MacFreshFindings::lookAgain() {
  models_.cleanerViewModel->lookAgain(*models_.insightsViewModel->moves);
  models_.insightsViewModel->lookAgain();
}
