#pragma once

#include <optional>
#include <vector>

#include "TidewellUI/Dashboard/MacCheckFlow.h"
#include "foundation/Date.h"
#include "foundation/Observable.h"
#include "foundation/Task.h"

/// Keeps what the pages show in step with the disk and the Trash, and alone decides when to look again: what
/// has left its place is listed on none of them, whichever page it was moved from, and what came back is on
/// all again.
class MacFreshFindings {
 public:
  MacFreshFindings(MacCleanerDashboardDependencies models, std::shared_ptr<MacCheckFlow> checkFlow);

  // After this program's own work, and when people open a page, it looks by itself. Others change both, too:

  /// For when people come back to the window.
  void lookAgain() { lookAgainAfter({}); }
  /// For as long as they see it. The file manager may stand beside it, and nobody clicks here to see that the
  /// Trash was emptied there.
  static Task followTrash(MacFreshFindings* findings);

 private:
  /// The Trash isn't measured again where that was done after this change to it.
  void lookAgainAfter(std::optional<Date> trashChange);
  void lookAfterChanges();
  void lookAtMovedThings(const std::vector<TrashPurgeFailure>& remains = {});
  void lookAtFindings();

  MacCleanerDashboardDependencies models_;
  std::shared_ptr<MacCheckFlow> checkFlow_;
  bool haveFilesChanged_ = false;  ///< Since the last look.
  std::vector<Observation> observations_;
};
