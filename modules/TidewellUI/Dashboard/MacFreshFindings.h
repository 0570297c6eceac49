#pragma once

#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"
#include "foundation/Observable.h"

/// Keeps what the pages list in step with the disk: what has left its place is on none of them, whichever
/// page it was moved from, and what came back is on all again.
class MacFreshFindings {
 public:
  explicit MacFreshFindings(MacCleanerDashboardDependencies models);

  /// For whenever others may have changed the disk. After this program's own work it happens by itself.
  void lookAgain();

 private:
  void followWork();

  MacCleanerDashboardDependencies models_;
  bool haveFilesChanged_ = false;  ///< Since the last look.
  Observation watchesWork_, watchesMoves_;
};
