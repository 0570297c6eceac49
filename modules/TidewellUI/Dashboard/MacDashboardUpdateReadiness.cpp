#include "TidewellUI/Dashboard/MacDashboardUpdateReadiness.h"

namespace {

/// The phase stands for what goes on after the files have been moved, such as writing the history.
template <class Model>
bool isChangingFiles(const Model& model) {
  return *model.phase == Model::Phase::cleaning || *model.phase == Model::Phase::restoring
         || model.runGuard.hasProtectedRun();
}

}  // namespace

bool MacDashboardUpdateReadiness::canRelaunchForUpdate() const {
  const MacTrashModel& trash = *models_.trash;
  return !isChangingFiles(*models_.cleanerViewModel) && !isChangingFiles(*models_.insightsViewModel)
         && !trash.isRunInProgress() && !trash.runGuard().hasProtectedRun() && !trash.isAutoCleanRunning();
}

bool MacDashboardUpdateReadiness::prepareForUpdateIfReady() const {
  if (!canRelaunchForUpdate()) return false;
  if (*models_.cleanerViewModel->phase == CleanerViewModel::Phase::scanning)
    models_.cleanerViewModel->cancel();
  if (*models_.insightsViewModel->phase == MacInsightsViewModel::Phase::scanning)
    models_.insightsViewModel->cancel();
  return true;
}
