#pragma once

#include "TidewellUI/AutoClean/MacAutoCleanScheduler.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"
#include "foundation/LatestWork.h"

/// Keeps the daily cleanup going beside the work that people start themselves: neither begins while the other
/// changes files, and the screens show at once what a run did.
class DailyCleanup {
 public:
  explicit DailyCleanup(MacCleanerDashboardDependencies models);

  const MacAutoCleanRunGuard& runGuard() const { return runGuard_; }

 private:
  void showResults() const;

  const MacCleanerDashboardDependencies models_;
  const MacAutoCleanRunGuard runGuard_;
  const std::shared_ptr<MacAutoCleanScheduler> scheduler_;
  LatestWork settling_{TaskPriority::utility};
};
