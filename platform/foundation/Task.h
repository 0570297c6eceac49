#pragma once

#include <coroutine>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

#include "foundation/Cancellation.h"
#include "foundation/TaskState.h"
#include "foundation/WorkerPool.h"

class Task;
template <class T>
class TaskOf;
template <class T>
using TaskReturning = std::conditional_t<std::is_void_v<T>, Task, TaskOf<T>>;

/// Work that goes on while its starter does something else.
///
/// A function that returns `Task` and says `co_await` runs on the main queue, in turns. Calling it
/// starts it, and its first turn comes later; what it needs, it takes as parameters:
///
///     Task SessionModel::loadHistory(std::weak_ptr<SessionModel> session, HistoryStore store) {
///       const auto loading = Task::detached(TaskPriority::utility, [store] { return store.newest(100); });
///       auto entries = co_await loading;
///       if (const auto self = session.lock()) self->show(std::move(entries));
///     }
///
/// Called within `co_await`, such a function is a part of the task that waits: it begins at once, is
/// cancelled with it, and goes on without a turn in between.
///
///     TaskOf<bool> askAndCheck(Folder folder) {
///       if (!co_await askForAccess(folder)) co_return false;
///       ...
///
/// To cancel is to ask. The work goes on, sees `Task::isCancelled()` at any depth, and still
/// returns its value; a task that is cancelled before its first turn runs nevertheless. Detached
/// work isn't cancelled with the task that waits for it, unless that is said:
///
///     const auto worker = Task::detached(TaskPriority::userInitiated, [folder] { return scan(folder); });
///     const OnCancel stopWorker([worker] { worker.cancel(); });
///     Report report = co_await worker;
///
/// Keep to this:
/// - Coroutines are static or free functions, or lambdas without captures: after the first
///   `co_await` the object or the captures may be gone. Parameters are values, never references.
/// - Hold models weakly, and lock them only for as long as it takes to change them.
/// - An exception that leaves a task reaches whoever awaits it; when nobody does, it is logged.
class Task {
 public:
  /// No task. Cancelling it does nothing, and awaiting it is over at once.
  Task() = default;
  explicit operator bool() const { return state_ != nullptr; }

  /// Runs `work` on a thread of its own, where it may block as long as it likes.
  template <class Work>
  static TaskReturning<std::invoke_result_t<Work&>> detached(TaskPriority priority, Work&& work);

  /// `co_await Task::sleep(0.5)` waits that many seconds, those included that the computer sleeps.
  /// True when the time is over; false when the task was cancelled, which ends the wait early.
  static TaskSleep sleep(double seconds) { return TaskSleep(seconds); }

  /// Has the task in which this code runs been asked to stop? Always false outside of tasks.
  static bool isCancelled();
  /// Cancels the task in which this code runs; in a call that another task awaits, that call alone.
  static void cancelCurrent();

  /// Asks the task to stop and runs its `OnCancel` handlers before returning. From any thread.
  void cancel() const;

  /// Blocks until the task has ended: for detached work that needs the main queue's answer. Never on
  /// the main thread.
  void wait() const;

  /// Ends the program at once, whatever its tasks are doing: it neither waits for them nor takes
  /// away what they use. A program that has started any ends with this, not with `return`.
  [[noreturn]] static void endProgram(int status);

  struct promise_type;
  TaskAwaiter<void> operator co_await() const& { return {state_, TaskAwaiter<void>::asOther}; }
  TaskAwaiter<void> operator co_await() && { return {std::move(state_), TaskAwaiter<void>::asPart}; }

 protected:
  explicit Task(std::shared_ptr<TaskState> state) : state_(std::move(state)) {}
  std::shared_ptr<TaskState> state_;
};

/// A task that ends with a value, for the first who awaits it.
template <class T>
class TaskOf : public Task {
 public:
  TaskOf() = default;

  /// As `Task::wait`, with the value.
  T wait() const {
    Task::wait();
    return result().take();
  }

  struct promise_type;
  TaskAwaiter<T> operator co_await() const& { return {state_, TaskAwaiter<T>::asOther}; }
  TaskAwaiter<T> operator co_await() && { return {std::move(state_), TaskAwaiter<T>::asPart}; }

 private:
  friend class Task;
  using Task::Task;
  TaskResult<T>& result() const { return static_cast<TaskResult<T>&>(*state_); }
};

struct Task::promise_type : TaskPromise<void> {
  Task get_return_object() { return Task(result_); }
  void return_void() {}
};

template <class T>
struct TaskOf<T>::promise_type : TaskPromise<T> {
  TaskOf get_return_object() { return TaskOf(this->result_); }
  void return_value(T value) { this->result_->value.emplace(std::move(value)); }
};

/// True for parameters that a coroutine can rely on after its first `co_await`.
template <class Parameter>
inline constexpr bool staysWithTask =
    !std::is_reference_v<Parameter> || std::is_empty_v<std::remove_cvref_t<Parameter>>;

/// Refuses the other ones. This is checked in a function body because a lambda, whose captures count
/// as a parameter, is no complete type before.
template <class Promise, class... Parameters>
struct CheckedPromise : Promise {
  CheckedPromise() {
    static_assert((staysWithTask<Parameters> && ...),
                  "A task is a static or free function, or a lambda without captures, and takes values: "
                  "the object, the captures or what a reference means may be gone when it goes on");
  }
};

template <class Result, class... Parameters>
  requires std::is_base_of_v<Task, Result>
struct std::coroutine_traits<Result, Parameters...> {
  using promise_type = CheckedPromise<typename Result::promise_type, Parameters...>;
};

template <class Work>
TaskReturning<std::invoke_result_t<Work&>> Task::detached(TaskPriority priority, Work&& work) {
  using Value = std::invoke_result_t<Work&>;
  auto result = std::make_shared<TaskResult<Value>>();
  WorkerPool::run(priority,
                  [result, work = std::optional<std::decay_t<Work>>(std::forward<Work>(work))]() mutable {
                    const Cancellation::Scope scope(result->cancellation());
                    try {
                      if constexpr (std::is_void_v<Value>) {
                        (*work)();
                      } else {
                        result->value.emplace((*work)());
                      }
                    } catch (...) {
                      result->setFailure(std::current_exception());
                    }
                    work.reset();  // Whoever awaits the value may count on what the work held being let go.
                    result->finish();
                  });
  return TaskReturning<Value>(std::move(result));
}
