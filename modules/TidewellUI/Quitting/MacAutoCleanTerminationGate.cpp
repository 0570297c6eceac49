#include "TidewellUI/Quitting/MacAutoCleanTerminationGate.h"

#include <algorithm>

#include "foundation/Log.h"

namespace {

constexpr double secondsBetweenLooks = 0.25;
constexpr int mostLooks = 120;

}  // namespace

MacAutoCleanTerminationGate::MacAutoCleanTerminationGate(std::vector<MacAutoCleanRunGuard> guards)
    : state_(std::make_shared<State>(std::move(guards))) {}

bool MacAutoCleanTerminationGate::State::isRunInFlight() const {
  return std::ranges::any_of(guards, &MacAutoCleanRunGuard::hasProtectedRun);
}

bool MacAutoCleanTerminationGate::shouldTerminate(std::function<void(bool)> reply) {
  for (const MacAutoCleanRunGuard& guard : state_->guards) guard.requestStop();
  if (!state_->isRunInFlight()) return true;
  if (!std::exchange(state_->isWaiting, true)) waitForRuns(state_, std::move(reply));
  return false;
}

Task MacAutoCleanTerminationGate::waitForRuns(std::shared_ptr<State> state, std::function<void(bool)> reply) {
  for (int looks = 0; looks < mostLooks && state->isRunInFlight(); ++looks)
    co_await Task::sleep(secondsBetweenLooks);
  if (state->isRunInFlight())
    Log("AutoCleanScheduler")
        .error("auto-clean run did not stop within the termination wait; the app terminates anyway");
  state->isWaiting = false;
  reply(true);
}
