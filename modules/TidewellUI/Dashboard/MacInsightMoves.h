#pragma once

#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"
#include "TidewellUI/Dashboard/MacDashboardState.h"

/// Moves what the user has chosen among large files, downloads and duplicates to the Trash, after asking, and
/// puts it back.
///
/// It watches the insights itself, so that their ends are told whether a window shows them or not.
class MacInsightMoves {
 public:
  MacInsightMoves(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state);

  void request(MacInsightFileSection section);
  // The answers
  void performConfirmedMove();
  void cancelMove();

 private:
  MacCleanerDashboardDependencies models_;
  std::shared_ptr<MacDashboardState> state_;
  Observation phaseChanges_;
};
