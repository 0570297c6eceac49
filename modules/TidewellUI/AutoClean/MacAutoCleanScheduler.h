#pragma once

#include "AutoClean/AutoCleanRunner.h"
#include "TidewellUI/Quitting/MacAutoCleanRunGuard.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "foundation/Observable.h"

/// Tries the daily cleanup when it's due, for as long as the program is open: at its time, and when the
/// computer wakes or the user comes back.
///
/// Whether a run is due, the schedule says; the runner asks once more before it begins.
class MacAutoCleanScheduler : public std::enable_shared_from_this<MacAutoCleanScheduler> {
 public:
  /// While other work on the user's files goes on, the cleanup waits.
  MacAutoCleanScheduler(AutoCleanRunner runner, MacAutoCleanRunGuard runGuard,
                        std::shared_ptr<OngoingFileWork> ongoingWork);
  ~MacAutoCleanScheduler() { waiting_.cancel(); }

  /// Called after a run that did something.
  std::function<void(const AutoCleanRunSummary&)> onRunFinished;

  /// The first check comes after `launchDelay` seconds.
  void start(double launchDelay, const Observable& computerWoke, const Observable& becameActive);
  /// The settings have changed.
  void reschedule();

 private:
  static Task wait(std::weak_ptr<MacAutoCleanScheduler> scheduler, double seconds);
  static Task check(std::weak_ptr<MacAutoCleanScheduler> scheduler);
  void waitFor(double seconds);
  bool isDue() const;
  double nextWaitSeconds() const;

  const AutoCleanRunner runner_;
  const MacAutoCleanRunGuard runGuard_;
  const std::shared_ptr<OngoingFileWork> ongoingWork_;
  bool isPastLaunchDelay_ = false;
  Task waiting_;
  std::vector<Observation> observations_;
};
