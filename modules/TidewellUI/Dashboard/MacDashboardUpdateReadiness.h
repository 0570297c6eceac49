#pragma once

#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"

/// Whether the program may end at this moment without cutting something off, as it does to start anew after
/// an update. A scan can be made again; a move, a restore or a deletion can't.
class MacDashboardUpdateReadiness {
 public:
  explicit MacDashboardUpdateReadiness(MacCleanerDashboardDependencies models) : models_(std::move(models)) {}

  bool canRelaunchForUpdate() const;
  /// Ends scans when it may. False when it has to wait, and then nothing has happened.
  bool prepareForUpdateIfReady() const;

 private:
  MacCleanerDashboardDependencies models_;
};
