#include "TidewellUI/Dashboard/MacFreshFindings.h"

#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/SystemData/MacSystemDataModel.h"

MacFreshFindings::MacFreshFindings(MacCleanerDashboardDependencies models) : models_(std::move(models)) {
  watchesWork_ = models_.ongoingWork->observe([this] { followWork(); });
}

void MacFreshFindings::followWork() {
  const bool wereChanging = std::exchange(areFilesChanging_, models_.ongoingWork->isChangingFiles());
  if (!wereChanging || areFilesChanging_) return;
  models_.systemData->markAsOutdated();
  lookAgain();
}

void MacFreshFindings::lookAgain() {
  models_.cleanerViewModel->lookAgain(*models_.insightsViewModel->moves);
  models_.insightsViewModel->lookAgain();
}
