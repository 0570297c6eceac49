#include "TidewellApplication/DeveloperIDUpdateCoordinator.h"

void DeveloperIDUpdateCoordinator::checkForUpdates() const {
  if (updater_.canCheckForUpdates()) updater_.checkForUpdates();
}

bool DeveloperIDUpdateCoordinator::postponeRelaunchUntilIdle(std::function<void()> relaunch) {
  waiting_.cancel();
  if (readiness_.prepareForUpdateIfReady()) return false;
  waiting_ = waitUntilIdle(readiness_, std::move(relaunch));
  return true;
}

Task DeveloperIDUpdateCoordinator::waitUntilIdle(MacDashboardUpdateReadiness readiness,
                                                 std::function<void()> relaunch) {
  while (co_await Task::sleep(0.25)) {
    if (!readiness.prepareForUpdateIfReady()) continue;
    relaunch();
    co_return;
  }
}
