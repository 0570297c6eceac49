#pragma once

#include "TidewellUI/Check/MacCheckCandidates.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"
#include "TidewellUI/Dashboard/MacDashboardState.h"
#include "foundation/LatestWork.h"

/// Moves what the user has chosen to the Trash, after asking, and puts it back.
///
/// It watches the session itself, so that a move that ends behind a hidden window is followed up, too.
class MacTrashMoves {
 public:
  MacTrashMoves(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state);

  /// Asks about what is chosen among the things that a page shows, and about nothing else.
  void requestMoveToTrash(const MacCheckCandidates& shown);

  // The answers
  void performConfirmedMove();
  void cancelMove();

  /// What the last move took to the Trash.
  const MacTrashBatch::Shared& batch() const;
  void restoreFollowUpItems();

  /// Leaves the page after a move. What was moved can still be put back from the Trash page.
  void finishAfterMove();

 private:
  void followUp();
  void noteUsedBytesAtMove(const Uuid& followUpID);
  void handleRestored();
  void pointTo(std::set<MacCheckBundle> returnedBundles);

  MacCleanerDashboardDependencies models_;
  std::shared_ptr<MacDashboardState> state_;
  MacTrashBatch::Shared returning_;  ///< While things are put back, what lay in the Trash before.
  LatestWork readingDiskAtMove_{TaskPriority::utility};
  Task pointing_;
  std::vector<Observation> observations_;
};
