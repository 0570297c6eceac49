#pragma once

#include <atomic>
#include <functional>

#include "CleanerCore/Trash/ManualTrashWorkRecorder.h"
#include "CleanerCore/Trash/TrashContents.h"
#include "TidewellUI/Quitting/MacAutoCleanRunGuard.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Trash/MacTrashListProjection.h"
#include "TidewellUI/Trash/MacTrashPurgeProgress.h"
#include "TidewellUI/Trash/MacTrashPurgeRequest.h"
#include "TidewellUI/Trash/MacTrashSizeState.h"
#include "foundation/LatestWork.h"
#include "foundation/Observable.h"

/// The Trash as the screens know it: how much lies in it, what of that the user moved there from here, and
/// how far a deletion is.
///
/// A deletion goes on to its end even when this object has gone, and stands in the history either way.
class MacTrashModel : public Observable {
 public:
  struct Dependencies {
    CleanupAuditStore auditStore;
    std::optional<ManualTrashLedgerStore> ledgerStore;  ///< Absent when there is no place for one.
    MacAutoCleanRunGuard runGuard;
    std::shared_ptr<OngoingFileWork> ongoingWork;
    std::shared_ptr<LatestOutcome> latestOutcome;
  };
  explicit MacTrashModel(Dependencies dependencies);

  /// Of what can be deleted.
  Published<MacTrashSizeState> movedByYou{this}, wholeTrash{this};
  Published<std::optional<MacTrashPurgeProgress>> purge{this};  ///< While things are being deleted.
  Published<bool> isLedgerUnreadable{this, false};
  /// What the page lists of what the user moved there; never null.
  Published<std::shared_ptr<const MacTrashListProjection>> list{
      this, std::make_shared<const MacTrashListProjection>()};

  /// Others change the Trash, too: finds out anew what the user has moved there, and measures all of it. Once
  /// somebody has asked for that, it's measured again by itself after all work that may have changed it.
  /// It isn't measured where that was done after the `latestChange`, if one is given.
  void refresh(std::optional<Date> latestChange = {});
  /// Whenever they have changed. They count even when the ledger could not be written.
  void take(MacTrashMovesOfThisRun moves);

  /// When something last came into the Trash or left it. Asks the disk.
  static Date latestChange();

  bool canPurgeMovedByYou() const {
    return movedByYou->kind == MacTrashSizeState::measured && movedByYou->itemCount > 0;
  }
  bool canPurgeWholeTrash() const {
    return wholeTrash->kind == MacTrashSizeState::measured && !wholeTrashRequest_.items->empty();
  }
  // What to ask the user about; nothing when there is nothing to delete.
  /// Belongs off the main thread.
  static std::optional<MacTrashPurgeRequest> purgeRequest(const MacTrashBatch& batch);
  std::optional<MacTrashPurgeRequest> movedByYouPurgeRequest() const;
  std::optional<MacTrashPurgeRequest> wholeTrashPurgeRequest() const;

  /// Deletes for good. Call it only after the user has agreed.
  void startPurge(MacTrashPurgeRequest request);
  /// Ends a deletion as soon as possible, also within a large folder.
  void stopPurge();
  bool isRunInProgress() const { return purging_.isRunning(); }
  bool isAutoCleanRunning() const { return dependencies_.ongoingWork->isGoingOn(FileWork::dailyCleanup); }

  const MacAutoCleanRunGuard& runGuard() const { return dependencies_.runGuard; }

 private:
  struct Look;
  /// At what the user has moved there: a moment, however much else lies in the Trash.
  void startLooking();
  static Look look(const Dependencies& dependencies, const MacTrashMovesOfThisRun& moves);
  void apply(Look found);
  /// Of all that is in it, which can take seconds.
  void startMeasuring();
  static MacTrashPurgeOutcome run(const MacTrashPurgeRequest& request, const Dependencies& dependencies,
                                  const std::function<bool()>& isStopRequested,
                                  const std::function<void(MacTrashPurgeProgress)>& report);
  void finish(MacTrashPurgeOutcome outcome);
  void measureAfterWork();
  std::optional<MacTrashPurgeRefusal> refusal(const MacTrashPurgeRequest& request) const;

  const Dependencies dependencies_;
  // What can be deleted, without an id
  MacTrashPurgeRequest movedByYouRequest_, wholeTrashRequest_;
  std::optional<Date> measuredChange_;
  MacTrashMovesOfThisRun moves_;
  std::shared_ptr<std::atomic<bool>> stopFlag_;
  bool isChanging_ = false;  ///< Work goes on that puts things into the Trash or takes them out.
  Observation watchesWork_;
  LatestWork looking_, measuring_{TaskPriority::utility}, purging_;
};
