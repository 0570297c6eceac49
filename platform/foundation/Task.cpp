#include "foundation/Task.h"

#include <charconv>
#include <cstdio>
#include <fcntl.h>
#include <sys/socket.h>
#include <unistd.h>

#include "foundation/FolderNames.h"
#include "foundation/Log.h"
#include "foundation/MainQueue.h"
#include "foundation/SilentFolders.h"

namespace {

/// What `resumeNext` asked for. Coroutines run on the main thread only, so one is enough.
std::optional<Continuation> upNext;

/// Ends the connections that this process has made. A task that waits for a machine that is off can't be
/// ended, and the process stays with it, and whatever it has open: it would keep the program's name on the
/// bus.
void hangUp() {
  const auto open = FolderNames::in(Path("/proc/self/fd"));
  if (!open) return;
  for (const std::string_view name : *open) {
    int number = -1;
    std::from_chars(name.begin(), name.end(), number);
    // What others have handed down is theirs, too, such as the log of the whole session.
    const int flags = fcntl(number, F_GETFD);
    if (flags >= 0 && (flags & FD_CLOEXEC)) shutdown(number, SHUT_RDWR);
  }
}

std::string describe(const std::exception_ptr& failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const std::exception& exception) {
    return exception.what();
  } catch (...) {
    return "unknown exception";
  }
}

}  // namespace

void Continuation::resumeLater() const {
  MainQueue::post([*this] { resume(); });
}

void Continuation::resumeNext() const {
  upNext = *this;
}

void Continuation::resume() const {
  std::optional<Continuation> current = *this;
  while (current) {
    const Cancellation::Scope scope(current->cancellation_);
    current->coroutine_.resume();
    current = std::exchange(upNext, std::nullopt);
  }
}

TaskState::~TaskState() {
  if (failure_) Log("Task").error("ended by an exception that nobody awaited: " + describe(failure_));
}

void TaskState::beginLater(std::coroutine_handle<> coroutine) {
  beginning_ = coroutine;
  // From here on the main thread may run the coroutine to its end, and its frame may be gone.
  MainQueue::post([state = shared_from_this()] {
    if (state->beginning_)
      Continuation(std::exchange(state->beginning_, nullptr), state->cancellation()).resume();
  });
}

bool TaskState::beginAsPartOf(const Continuation& caller) {
  if (!beginning_) return false;
  caller_ = caller;
  Continuation(std::exchange(beginning_, nullptr), cancellation()).resumeNext();
  return true;
}

void TaskState::finish() {
  std::unique_lock lock(mutex_);
  isFinished_ = true;
  const std::vector<Continuation> waiters = std::exchange(waiters_, {});
  lock.unlock();
  isFinished_.notify_all();
  if (caller_) std::exchange(caller_, std::nullopt)->resumeNext();
  for (const Continuation& waiter : waiters) waiter.resumeLater();
}

bool TaskState::continueAtEnd(const Continuation& waiter) {
  const std::lock_guard lock(mutex_);
  if (isFinished_) return false;
  waiters_.push_back(waiter);
  return true;
}

void TaskState::throwFailure() {
  if (failure_) std::rethrow_exception(std::exchange(failure_, nullptr));
}

/// Ends once, by whichever comes first.
struct TaskSleep::Wait {
  explicit Wait(Continuation sleeping) : sleeper(std::move(sleeping)) {}

  void end(bool byTime) {
    if (hasEnded.exchange(true)) return;
    timeIsOver = byTime;
    sleeper.resumeLater();
  }

  const Continuation sleeper;
  std::atomic<bool> hasEnded = false;
  bool timeIsOver = false;
};

void TaskSleep::start(const Continuation& sleeper) {
  wait_ = std::make_shared<Wait>(sleeper);
  alarm_ = Clock::callAfter(seconds_, [wait = wait_] { wait->end(true); });
  onCancel_.emplace([wait = wait_] { wait->end(false); });
}

bool TaskSleep::await_resume() {
  onCancel_.reset();
  Clock::cancel(alarm_);
  // Whoever cancels the task takes away at once what it works with, be the time over or not.
  return wait_->timeIsOver && !Task::isCancelled();
}

bool Task::isCancelled() {
  const auto& current = Cancellation::current();
  return current && current->isRequested();
}

void Task::cancelCurrent() {
  if (const auto current = Cancellation::current()) current->request();
}

void Task::cancel() const {
  if (state_) state_->cancellation()->request();
}

void Task::wait() const {
  if (state_) state_->wait();
}

void Task::endProgram(int status) {
  std::fflush(nullptr);
  stopAsking();
  hangUp();
  _exit(status);
}
