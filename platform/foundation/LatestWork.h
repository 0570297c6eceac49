#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <type_traits>
#include <utility>

#include "foundation/Clock.h"
#include "foundation/MainQueue.h"
#include "foundation/Task.h"

/// Work off the main thread, of which only the latest counts:
///
///     measuring_.start([folder] { return measure(folder); }, [this](Measurement found) { show(found); });
///
/// Another start, `cancel` and the end of this object ask what goes on to stop, and its result reaches
/// nobody. So a member of a model may hand out `this`, while the work itself takes copies: it may go on
/// for a while. Belongs to the main thread.
class LatestWork {
 public:
  explicit LatestWork(TaskPriority priority = TaskPriority::userInitiated) : priority_(priority) {}
  ~LatestWork() { cancel(); }
  LatestWork(const LatestWork&) = delete;
  LatestWork& operator=(const LatestWork&) = delete;

  /// Runs `work` on a thread of its own, and hands its result to `apply` in a later turn.
  template <class Work, class Apply>
  void start(Work work, Apply apply) {
    start(std::make_shared<Run>(), std::move(work), std::move(apply));
  }

  /// The same for work that says how far it is, by a function that any thread may call as often as it likes:
  ///
  ///     scanning_.start<Progress>([folder](const auto& report) { return scan(folder, report); },
  ///                               [this](Progress now) { progress = now; }, [this](Report found) { … });
  ///
  /// `show` hears the first value at once, then the newest every 80 ms, the last one before the result is
  /// handed over, and nothing after that.
  template <class Progress, class Work, class Apply>
  void start(Work work, std::function<void(Progress)> show, Apply apply) {
    const auto run = std::make_shared<Run>();
    const auto reports = std::make_shared<Reports<Progress>>(run, std::move(show));
    run->showLastReport = [reports] { reports->showNewest(); };
    const std::function<void(Progress)> report = [reports](Progress value) {
      reports->receive(std::move(value));
    };
    start(run, [report, work = std::move(work)]() mutable { return work(report); }, std::move(apply));
  }

  void cancel() {
    const auto run = std::exchange(run_, nullptr);
    if (!run) return;
    run->isLatest = false;
    run->worker.cancel();
  }

  /// Until the moment in which the result is handed over.
  bool isRunning() const { return run_ && run_->isLatest; }

 private:
  struct Run {
    bool isLatest = true;
    Task worker;
    std::function<void()> showLastReport;
  };

  /// Progress on its way to the main thread.
  template <class Progress>
  class Reports : public std::enable_shared_from_this<Reports<Progress>> {
   public:
    Reports(std::weak_ptr<Run> run, std::function<void(Progress)> show)
        : run_(std::move(run)), show_(std::move(show)) {}

    void receive(Progress value) {
      const std::lock_guard lock(mutex_);
      newest_ = std::move(value);
      if (std::exchange(isAwaited_, true)) return;
      const double wait = shownAt_ ? 0.08 - static_cast<double>(Clock::uptime() - *shownAt_) / 1e9 : 0;
      const auto showLater = [self = this->shared_from_this()] {
        MainQueue::post([self] { self->showNewest(); });
      };
      if (wait <= 0) {
        showLater();
      } else {
        Clock::callAfter(wait, showLater);
      }
    }

    void showNewest() {
      std::unique_lock lock(mutex_);
      std::optional<Progress> value = std::exchange(newest_, std::nullopt);
      isAwaited_ = false;
      if (value) shownAt_ = Clock::uptime();
      lock.unlock();
      const auto run = run_.lock();
      if (value && run && run->isLatest) show_(*std::move(value));
    }

   private:
    const std::weak_ptr<Run> run_;
    const std::function<void(Progress)> show_;
    std::mutex mutex_;
    std::optional<Progress> newest_;
    std::optional<std::uint64_t> shownAt_;
    bool isAwaited_ = false;
  };

  template <class Work, class Apply>
  void start(std::shared_ptr<Run> run, Work work, Apply apply) {
    cancel();
    const auto worker = Task::detached(priority_, std::move(work));
    run->worker = worker;
    run_ = run;
    finish(std::move(run), worker, std::move(apply));
  }

  template <class Worker, class Apply>
  static Task finish(std::shared_ptr<Run> run, Worker worker, Apply apply) {
    if constexpr (std::is_same_v<Worker, Task>) {
      co_await worker;
      if (end(*run)) apply();
    } else {
      auto result = co_await worker;
      if (end(*run)) apply(std::move(result));
    }
  }

  /// Whether the result still counts.
  static bool end(Run& run) {
    if (run.isLatest && run.showLastReport) run.showLastReport();
    return std::exchange(run.isLatest, false);
  }

  const TaskPriority priority_;
  std::shared_ptr<Run> run_;
};
