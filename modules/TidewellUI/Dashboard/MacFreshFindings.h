#pragma once

#include <array>

#include "TidewellUI/Dashboard/MacCheckFlow.h"
#include "foundation/Observable.h"

/// Keeps what the pages show in step with the disk and the Trash: what has left its place is listed on none
/// of them, whichever page it was moved from, and what came back is on all again.
class MacFreshFindings {
 public:
  MacFreshFindings(MacCleanerDashboardDependencies models, std::shared_ptr<MacCheckFlow> checkFlow);

  /// For whenever others may have changed either. After this program's own work it happens by itself.
  void lookAgain();

 private:
  void followWork();
  void lookAtFindings();

  MacCleanerDashboardDependencies models_;
  std::shared_ptr<MacCheckFlow> checkFlow_;
  bool haveFilesChanged_ = false;  ///< Since the last look.
  Observation watchesWork_, watchesDeletions_;
  std::array<Observation, 2> watchesMoves_;
};
