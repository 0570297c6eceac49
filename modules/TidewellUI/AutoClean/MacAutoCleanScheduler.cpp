#include "TidewellUI/AutoClean/MacAutoCleanScheduler.h"

#include <algorithm>

#include "AutoClean/AutoCleanSchedule.h"

namespace {

// Seconds
constexpr double retryWait = 300;    ///< While something else goes on.
constexpr double longestWait = 900;  ///< Clocks can be set, and settings changed elsewhere.

}  // namespace

MacAutoCleanScheduler::MacAutoCleanScheduler(AutoCleanRunner runner, MacAutoCleanRunGuard runGuard,
                                             std::shared_ptr<OngoingFileWork> ongoingWork)
    : runner_(std::move(runner)), runGuard_(std::move(runGuard)), ongoingWork_(std::move(ongoingWork)) {}

void MacAutoCleanScheduler::start(double launchDelay, const Observable& computerWoke,
                                  const Observable& becameActive) {
  if (waiting_) return;
  for (const Observable* occasion : {&computerWoke, &becameActive})
    observations_.push_back(occasion->observe([this] {
      if (isPastLaunchDelay_) check(weak_from_this());
    }));
  waitFor(launchDelay);
}

void MacAutoCleanScheduler::reschedule() {
  if (waiting_) waitFor(nextWaitSeconds());
}

void MacAutoCleanScheduler::waitFor(double seconds) {
  waiting_.cancel();
  waiting_ = wait(weak_from_this(), seconds);
}

Task MacAutoCleanScheduler::wait(std::weak_ptr<MacAutoCleanScheduler> scheduler, double seconds) {
  while (co_await Task::sleep(seconds)) {
    if (const auto self = scheduler.lock()) self->isPastLaunchDelay_ = true;
    // A task of its own, which a change of the settings doesn't end with this one.
    const Task checking = check(scheduler);
    co_await checking;
    const auto self = scheduler.lock();
    if (!self || Task::isCancelled()) co_return;
    seconds = self->nextWaitSeconds();
  }
}

Task MacAutoCleanScheduler::check(std::weak_ptr<MacAutoCleanScheduler> scheduler) {
  auto self = scheduler.lock();
  if (!self || !self->isDue()) co_return;
  if (self->ongoingWork_->obstacle(FileWork::dailyCleanup)) {
    self->waitFor(retryWait);
    co_return;
  }
  const auto token = self->ongoingWork_->begin(FileWork::dailyCleanup);
  const auto run = [runner = self->runner_, guard = self->runGuard_] {
    return guard.runProtected([&] { return runner.runIfDue([&] { return guard.isStopRequested(); }); });
  };
  self = nullptr;
  const auto worker = Task::detached(TaskPriority::utility, run);
  const std::optional<AutoCleanRunSummary> summary = co_await worker;
  self = scheduler.lock();
  if (self && summary && self->onRunFinished) self->onRunFinished(*summary);
}

bool MacAutoCleanScheduler::isDue() const {
  const auto config = runner_.store.loadConfig();
  const auto state = runner_.store.loadState();
  return config && state && AutoCleanSchedule::isDue(*config, *state, Date::now());
}

double MacAutoCleanScheduler::nextWaitSeconds() const {
  if (ongoingWork_->isGoingOn(FileWork::dailyCleanup)) return retryWait;
  const auto config = runner_.store.loadConfig();
  const auto state = runner_.store.loadState();
  const Date now = Date::now();
  const auto next = config && state ? AutoCleanSchedule::nextCheck(*config, *state, now) : std::nullopt;
  if (!next) return longestWait;
  const double seconds = next->seconds - now.seconds;
  return seconds > 0 ? std::min(seconds, longestWait) : retryWait;
}
