#include "TidewellUI/Dashboard/MacDashboardUpdateReadiness.h"

#include <algorithm>

bool MacDashboardUpdateReadiness::canRelaunchForUpdate() const {
  // The models still have something to do after the files were moved, such as taking in the result.
  return !models_.cleanerViewModel->isMoving() && !models_.insightsViewModel->isMoving()
         && !models_.trash->isRunInProgress() && !models_.trash->isAutoCleanRunning()
         && std::ranges::none_of(models_.runGuards(), &MacAutoCleanRunGuard::hasProtectedRun);
}

bool MacDashboardUpdateReadiness::prepareForUpdateIfReady() const {
  if (!canRelaunchForUpdate()) return false;
  models_.stopScans();
  return true;
}
