#include "TidewellUI/Dashboard/MacDashboardUpdateReadiness.h"

#include <algorithm>
#include <array>

#include "TidewellUI/Session/OngoingFileWork.h"

bool MacDashboardUpdateReadiness::canRelaunchForUpdate() const {
  using enum FileWork;
  return std::ranges::none_of(std::array{move, restore, purge, dailyCleanup},
                              [this](FileWork work) { return models_.ongoingWork->isGoingOn(work); });
}

bool MacDashboardUpdateReadiness::prepareForUpdateIfReady() const {
  if (!canRelaunchForUpdate()) return false;
  models_.stopScans();
  return true;
}
