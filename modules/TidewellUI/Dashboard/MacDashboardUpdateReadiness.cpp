#include "TidewellUI/Dashboard/MacDashboardUpdateReadiness.h"

namespace {

/// The phase stands for what goes on after the files have been moved, such as writing the history.
bool isChangingFiles(const ManualCleanupModel& model) {
  return model.isMoving() || model.runGuard.hasProtectedRun();
}

}  // namespace

bool MacDashboardUpdateReadiness::canRelaunchForUpdate() const {
  const MacTrashModel& trash = *models_.trash;
  return !isChangingFiles(*models_.cleanerViewModel) && !isChangingFiles(*models_.insightsViewModel)
         && !trash.isRunInProgress() && !trash.runGuard().hasProtectedRun() && !trash.isAutoCleanRunning();
}

bool MacDashboardUpdateReadiness::prepareForUpdateIfReady() const {
  if (!canRelaunchForUpdate()) return false;
  models_.stopScans();
  return true;
}
