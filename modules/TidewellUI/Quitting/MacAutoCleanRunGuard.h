#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "foundation/Task.h"

/// Keeps long work on the user's files from being cut off when the program quits: the quit waits for runs
/// that are protected, and asks them to stop.
///
///     const MacAutoCleanRunGuard guard(SuddenTermination::setAllowed);
///     const auto move = [files] { return moveToTrash(files); };
///     auto result = co_await guard.runStoppable(TaskPriority::userInitiated, move);
///
/// Each model with such work has a guard of its own. Copies are handles of the same one. Everything here may
/// be called from any thread.
class MacAutoCleanRunGuard {
 public:
  /// Told `false` before each protected run, and `true` after it.
  using TerminationSwitch = std::function<void(bool isAllowed)>;
  explicit MacAutoCleanRunGuard(TerminationSwitch setSuddenTerminationAllowed)
      : shared_(std::make_shared<Shared>(std::move(setSuddenTerminationAllowed))) {}

  /// Calls `operation`, which should ask `isStopRequested` now and then, and gives what it returns.
  template <class Operation>
  std::invoke_result_t<Operation&> runProtected(Operation&& operation) const {
    const ProtectedRun run(*shared_);
    return operation();
  }

  /// The same in a task of its own, which is cancelled when a stop is requested, even if that was before, or
  /// when the task that waits for it is. It runs nevertheless, and says itself what it left undone.
  template <class Operation>
  TaskReturning<std::invoke_result_t<Operation&>> runStoppable(TaskPriority priority,
                                                               Operation operation) const {
    return runStoppable(*this, priority, std::move(operation));
  }

  bool hasProtectedRun() const { return shared_->protectedRunCount > 0; }

  /// For good: whatever begins after this is stopped, too.
  void requestStop() const { shared_->stop.request(); }
  bool isStopRequested() const { return shared_->stop.isRequested(); }

 private:
  struct Shared {
    explicit Shared(TerminationSwitch termination) : setSuddenTerminationAllowed(std::move(termination)) {}

    const TerminationSwitch setSuddenTerminationAllowed;
    std::atomic<int> protectedRunCount = 0;
    Cancellation stop;
  };

  class ProtectedRun {
   public:
    explicit ProtectedRun(Shared& guard) : guard_(guard) {
      ++guard_.protectedRunCount;
      guard_.setSuddenTerminationAllowed(false);
    }
    ~ProtectedRun() {
      guard_.setSuddenTerminationAllowed(true);
      --guard_.protectedRunCount;
    }
    ProtectedRun(const ProtectedRun&) = delete;
    ProtectedRun& operator=(const ProtectedRun&) = delete;

   private:
    Shared& guard_;
  };

  template <class Operation>
  static TaskReturning<std::invoke_result_t<Operation&>> runStoppable(MacAutoCleanRunGuard guard,
                                                                      TaskPriority priority,
                                                                      Operation operation) {
    const auto worker = Task::detached(priority, [guard, operation = std::move(operation)]() mutable {
      return guard.runProtected([&] {
        // The handlers below may come too late for the first steps.
        if (guard.isStopRequested()) Task::cancelCurrent();
        return operation();
      });
    });
    const auto cancelWorker = [worker] { worker.cancel(); };
    const OnCancel onStop(std::shared_ptr<Cancellation>(guard.shared_, &guard.shared_->stop), cancelWorker);
    const OnCancel onCancel(cancelWorker);
    co_return co_await worker;
  }

  std::shared_ptr<Shared> shared_;
};
