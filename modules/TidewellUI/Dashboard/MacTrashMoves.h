#pragma once

#include "TidewellUI/Check/MacCheckFindings.h"
#include "TidewellUI/Dashboard/MacCheckFlow.h"

/// Moves what the user has chosen to the Trash, after asking, and puts it back.
///
/// It watches the session itself, so that a move that ends behind a hidden window is followed up, too.
class MacTrashMoves {
 public:
  MacTrashMoves(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state);

  /// Each asks about what is chosen among the things that its page shows, and about nothing else.
  void moveCheckSelectionToTrash(const MacCheckFindings& findings);
  void requestMoveToTrash(const CleanerViewModel::SelectionSnapshot& snapshot);

  // The answers
  void performConfirmedMove();
  void cancelMove();

  void restoreFollowUpItems();
  void restoreCleanedItems(const std::set<std::string>& ids);

  /// Looks again what of the last move still lies in the Trash, and how much space there is. Others change
  /// both.
  void lookAtBatch();
  /// Leaves the page after a move. What was moved can still be put back from the Trash page.
  void finishAfterMove();

 private:
  /// Says that nothing was moved, since something else goes on.
  void refuse();
  void handlePhase(CleanerViewModel::Phase before, CleanerViewModel::Phase now);
  void followUp();
  void noteUsedBytesAtMove(const Uuid& followUpID);
  void handleRestored(const RestoreResult& result);
  void pointTo(std::set<MacCheckBundle> returnedBundles);

  MacCleanerDashboardDependencies models_;
  std::shared_ptr<MacDashboardState> state_;
  LatestWork readingDiskAtMove_{TaskPriority::utility}, lookingAtBatch_{TaskPriority::utility};
  Task pointing_;
  std::vector<Observation> observations_;
};
