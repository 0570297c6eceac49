#pragma once

#include "TidewellUI/Dashboard/MacDashboardUpdateReadiness.h"
#include "foundation/Task.h"

/// Stands between the program and a component that updates it, where there is one: packages bring their
/// updates with the system's own, so this desktop has none.
class DeveloperIDUpdateCoordinator {
 public:
  struct Updater {
    std::function<bool()> canCheckForUpdates;
    std::function<void()> checkForUpdates;
  };
  DeveloperIDUpdateCoordinator(MacDashboardUpdateReadiness readiness, Updater updater)
      : readiness_(std::move(readiness)), updater_(std::move(updater)) {}
  ~DeveloperIDUpdateCoordinator() { waiting_.cancel(); }

  /// The user's wish. Nothing happens while a check can't begin.
  void checkForUpdates() const;

  /// Asked once an update is in place. After a yes, `relaunch` is called as soon as the program has come to
  /// rest; of several requests only that of the last one. After a no, the updater may go ahead.
  bool postponeRelaunchUntilIdle(std::function<void()> relaunch);

 private:
  static Task waitUntilIdle(MacDashboardUpdateReadiness readiness, std::function<void()> relaunch);

  const MacDashboardUpdateReadiness readiness_;
  const Updater updater_;
  Task waiting_;
};
