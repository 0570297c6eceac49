#pragma once

#include "TidewellUI/Quitting/MacAutoCleanRunGuard.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/GuardedCleanup.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Wording/Message.h"
#include "foundation/MainQueue.h"
#include "foundation/SilentFolders.h"

/// What the models have in common that find the user's files, move them to the Trash and put them back: the
/// phases, the runs, and what can still come back.
class ManualCleanupModel : public Observable, public std::enable_shared_from_this<ManualCleanupModel> {
 public:
  enum class Phase { idle, scanning, ready, cleaning, restoring, finished };

  Published<Phase> phase{this, Phase::idle};
  Published<bool> lastScanWasCancelled{this};

  /// What was moved to the Trash from here and isn't back; never null.
  Published<std::shared_ptr<const RestorableMoves>> moves{this, std::make_shared<const RestorableMoves>()};
  /// What a store or a scan says. It stays until people have seen it and begin something else.
  Published<std::optional<Message>> errorMessage{this};
  /// It stands on a page that people see.
  virtual void noteErrorWasSeen() { seenError_ = *errorMessage; }

  /// What people have to know meanwhile: that a move or undo waits for a disk, or is about to stop.
  std::optional<std::string> runNote(const TidewellCopy& copy) const;

  /// Files are being moved or put back.
  bool isMoving() const { return *phase == Phase::cleaning || *phase == Phase::restoring; }
  /// Or something else goes on that nothing may begin beside.
  virtual bool isBusy() const { return *phase == Phase::scanning || isMoving(); }

  /// A scan ends at once. A move or restore ends after the item in hand, and says what it did.
  virtual void cancel() = 0;

  /// Says that a move didn't begin.
  void refuse(OutcomeRefusal why);
  /// Others change the Trash, too: finds out what of all that was moved is still there. `remains` are what a
  /// deletion left that has ended just now.
  void lookAtTrash(const std::vector<TrashPurgeFailure>& remains = {});
  /// Forgets what was found and all that followed from it.
  void reset();
  /// The same, but what was moved can still be put back.
  void resetKeepingLastResults();

  /// Protects moves and restores from the program's end. It is handed in, since its switch belongs to the
  /// desktop.
  const MacAutoCleanRunGuard runGuard;

  /// What all models with such work have in common.
  struct Shared {
    std::shared_ptr<CleanupHistory> history;
    std::shared_ptr<OngoingFileWork> ongoingWork;
    std::shared_ptr<LatestOutcome> latestOutcome;
  };

 protected:
  ManualCleanupModel(TidewellRuntimeDependencies runtime, Shared shared, MacAutoCleanRunGuard guard);
  virtual ~ManualCleanupModel();

  /// Goes on to this phase; `ongoingWork` knows of it for as long as it lasts.
  void enter(Phase entered);
  /// The same for what people have begun.
  void begin(Phase begun);
  virtual void forgetFindings() = 0;

  /// Whether an undo of these things may begin. It can go on beside that of another model.
  bool canRestore(const MacTrashBatch::Items& chosen) const;

  /// For the run of a move or restore.
  GuardedCleanup guardedCleanup(CleanupAuditSource source) const;
  /// Runs `work` within the guard. What it did always counts for the history and for what people read;
  /// `apply` is only given it when nothing has taken its place.
  template <class Work, class Apply>
  void run(Work work, Apply apply) {
    run_ = run<std::invoke_result_t<Work&>>(weak_from_this(), runGuard, ++runNumber_, std::move(work),
                                            std::move(apply));
  }
  /// Asks the run to stop after the item in hand.
  void stopRun();

  const TidewellRuntimeDependencies runtime_;
  const Shared shared_;
  OngoingFileWork::Token token_;  ///< Of what goes on here.

 private:
  template <class Outcome, class Work, class Apply>
  static Task run(std::weak_ptr<ManualCleanupModel> model, MacAutoCleanRunGuard guard, std::int64_t number,
                  Work work, Apply apply) {
    auto stoppableWork = [work = std::move(work), wasCancelled = Task::isCancelled(), model,
                          number]() mutable {
      // Whoever cancels before the first step expects that nothing is touched.
      if (wasCancelled) Task::cancelCurrent();
      const WaitingNews news([&](const std::optional<Path>& place) {
        MainQueue::post([model, number, place] {
          if (const auto self = model.lock(); self && self->runNumber_ == number) self->awaitedPlace_ = place;
        });
      });
      return work();
    };
    Outcome outcome = co_await guard.runStoppable(TaskPriority::userInitiated, std::move(stoppableWork));
    const auto self = model.lock();
    if (!self) co_return;
    if (outcome.record) self->shared_.history->take(*outcome.record);
    const auto* undo = std::get_if<RestoreOutcome>(&outcome.outcome);
    self->undoLeftThings_ = undo && undo->leftCount + undo->remadeCount > 0;
    self->shared_.latestOutcome->end(std::move(outcome.outcome));
    if (self->runNumber_ == number) apply(std::move(outcome));
  }

  Published<std::optional<Path>> awaitedPlace_{this};  ///< By the run.
  Published<bool> isStopping_{this};
  Task run_;
  std::int64_t runNumber_ = 0;  ///< Of the run whose result counts.
  std::optional<Message> seenError_;
  bool undoLeftThings_ = false;             ///< In the Trash, as people read of the latest undo from here.
  std::vector<TrashPurgeFailure> remains_;  ///< What deletions left, until `moves` know it.
  LatestWork lookingAtTrash_{TaskPriority::utility};
};
