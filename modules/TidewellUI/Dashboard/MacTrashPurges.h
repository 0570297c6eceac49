#pragma once

#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"
#include "TidewellUI/Dashboard/MacDashboardState.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Trash/MacTrashPurgeRequest.h"
#include "foundation/LatestWork.h"

/// Deletes things from the Trash for good, after asking, and follows up how that ended.
class MacTrashPurges {
 public:
  MacTrashPurges(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state);

  /// Asks, and deletes exactly what the question was about. `onConfirm` is told of it before.
  void confirm(std::optional<MacTrashPurgeRequest> request, const TidewellLook& look,
               std::function<void(const MacTrashPurgeRequest&)> onConfirm = {});
  /// The same for what the last move put there.
  void confirmBatch(const TidewellLook& look);

 private:
  void handOnMoves();
  void handleEnd(const MacTrashPurgeOutcome& outcome);
  /// What has left the list isn't selected any more, or it would be when it's back there.
  void tidySelection();

  MacCleanerDashboardDependencies models_;
  std::shared_ptr<MacDashboardState> state_;
  LatestWork puttingTogether_;
  std::vector<Observation> observations_;
};
