#pragma once

#include <atomic>
#include <coroutine>
#include <exception>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

#include "foundation/Cancellation.h"
#include "foundation/Clock.h"
#include "foundation/MainQueue.h"

// What `Task` and `Stream` are made of. To use tasks, `Task.h` is all there is to read.

/// A coroutine that has stopped at a `co_await`, with the task it belongs to.
class Continuation {
 public:
  Continuation() = default;
  Continuation(std::coroutine_handle<> coroutine, std::shared_ptr<Cancellation> cancellation)
      : coroutine_(coroutine), cancellation_(std::move(cancellation)) {}
  template <class Promise>
  explicit Continuation(std::coroutine_handle<Promise> coroutine)
      : Continuation(coroutine, coroutine.promise().cancellation()) {}

  /// Goes on in a turn of the main queue. From any thread.
  void resumeLater() const;
  /// Goes on in this turn, as soon as the running coroutine has stopped or ended.
  void resumeNext() const;
  /// Goes on now, followed by whatever asks for `resumeNext`.
  void resume() const;

 private:
  std::coroutine_handle<> coroutine_;
  std::shared_ptr<Cancellation> cancellation_;
};

/// What the handles of a task share with the work itself.
class TaskState : public std::enable_shared_from_this<TaskState> {
 public:
  TaskState() = default;
  ~TaskState();

  std::shared_ptr<Cancellation> cancellation() { return {shared_from_this(), &cancellation_}; }

  /// Lets `coroutine`, which stands before its first line, begin in a turn of the main queue.
  void beginLater(std::coroutine_handle<> coroutine);
  /// Begins in this turn instead, and continues `caller` in the turn in which it ends. False when
  /// it has begun already.
  bool beginAsPartOf(const Continuation& caller);

  void finish();
  bool isFinished() const { return isFinished_; }
  /// Continues `waiter` in a turn after the end. False when that has passed.
  bool continueAtEnd(const Continuation& waiter);
  /// Blocks until the end.
  void wait() const { isFinished_.wait(false); }

  void setFailure(std::exception_ptr failure) { failure_ = std::move(failure); }
  /// Throws what the work has thrown.
  void throwFailure();

 private:
  Cancellation cancellation_;
  std::coroutine_handle<> beginning_;
  std::optional<Continuation> caller_;
  std::exception_ptr failure_;

  std::atomic<bool> isFinished_ = false;
  std::mutex mutex_;
  std::vector<Continuation> waiters_;
};

template <class T>
struct TaskResult : TaskState {
  std::optional<T> value;

  T take() {
    throwFailure();
    return std::exchange(value, std::nullopt).value();
  }
};

template <>
struct TaskResult<void> : TaskState {
  void take() { throwFailure(); }
};

template <class T>
class TaskAwaiter {
 public:
  /// Whether a task that has not begun yet becomes a part of the one that waits.
  enum Relation { asOther, asPart };
  TaskAwaiter(std::shared_ptr<TaskState> state, Relation relation)
      : state_(std::move(state)), relation_(relation) {}

  bool await_ready() const { return !state_ || state_->isFinished(); }

  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> coroutine) {
    const Continuation caller(coroutine);
    if (relation_ == asPart && state_->beginAsPartOf(caller)) {
      passOnCancel_.emplace([state = state_] { state->cancellation()->request(); });
      return true;
    }
    return state_->continueAtEnd(caller);
  }

  T await_resume() {
    passOnCancel_.reset();
    if constexpr (std::is_void_v<T>) {
      if (state_) state_->throwFailure();
    } else {
      return static_cast<TaskResult<T>&>(*state_).take();
    }
  }

 private:
  std::shared_ptr<TaskState> state_;
  Relation relation_;
  std::optional<OnCancel> passOnCancel_;
};

template <class T>
class TaskPromise {
 public:
  std::shared_ptr<Cancellation> cancellation() const { return result_->cancellation(); }

  auto initial_suspend() {
    struct Begin : std::suspend_always {
      TaskState& state;
      void await_suspend(std::coroutine_handle<> coroutine) { state.beginLater(coroutine); }
    };
    return Begin{{}, *result_};
  }
  std::suspend_never final_suspend() noexcept {
    result_->finish();
    return {};
  }
  void unhandled_exception() { result_->setFailure(std::current_exception()); }

 protected:
  std::shared_ptr<TaskResult<T>> result_ = std::make_shared<TaskResult<T>>();
};

/// What `Task::sleep` gives to `co_await`.
class TaskSleep {
 public:
  explicit TaskSleep(double seconds) : seconds_(seconds) {}

  bool await_ready() const { return false; }
  template <class Promise>
  void await_suspend(std::coroutine_handle<Promise> coroutine) {
    start(Continuation(coroutine));
  }
  bool await_resume();

 private:
  struct Wait;
  void start(const Continuation& sleeper);

  double seconds_;
  std::shared_ptr<Wait> wait_;
  Clock::Alarm alarm_;
  std::optional<OnCancel> onCancel_;
};
