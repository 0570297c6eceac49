#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "TidewellUI/Quitting/MacAutoCleanRunGuard.h"

/// The program's answer when it has to end: not before the work on the user's files has stopped, unless that
/// takes half a minute. On the main thread.
class MacAutoCleanTerminationGate {
 public:
  explicit MacAutoCleanTerminationGate(std::vector<MacAutoCleanRunGuard> guards);

  /// Whether the program may end now. If not, `reply` is called with `true` once it may; while that is to
  /// come, further calls keep nothing of theirs.
  ///
  /// Only for an end that will come: it stops all guards for good.
  bool shouldTerminate(std::function<void(bool)> reply);

 private:
  struct State {
    std::vector<MacAutoCleanRunGuard> guards;
    bool isWaiting = false;

    bool isRunInFlight() const;
  };
  static Task waitForRuns(std::shared_ptr<State> state, std::function<void(bool)> reply);

  std::shared_ptr<State> state_;
};
