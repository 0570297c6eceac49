#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <pthread.h>
#include <utility>

/// The flag by which one task is asked to stop, with the handlers that want to know at once.
/// `Task` is the way to it for everyone else.
class Cancellation {
 public:
  /// Sets the flag and, the first time, runs the handlers on this thread.
  void request();
  bool isRequested() const { return isRequested_; }

  /// That of the task in which the calling code runs; null outside of tasks.
  static const std::shared_ptr<Cancellation>& current();

  /// Makes `cancellation` the current one of this thread for a while.
  class Scope {
   public:
    explicit Scope(std::shared_ptr<Cancellation> cancellation);
    ~Scope();
    Scope(const Scope&) = delete;
    Scope& operator=(const Scope&) = delete;

   private:
    std::shared_ptr<Cancellation> outer_;
  };

 private:
  friend class OnCancel;
  using Handler = std::function<void()>;

  std::atomic<bool> isRequested_ = false;
  std::mutex mutex_;
  std::list<const Handler*> handlers_;
  std::atomic<const Handler*> running_ = nullptr;
  pthread_t runner_ = {};
};

/// Runs `handler` when the surrounding task is cancelled while this object lives: at once, on the
/// thread that cancels. If the task is cancelled already, that is now.
///
///     const OnCancel stopWorker([worker] { worker.cancel(); });
///     auto report = co_await worker;
///
/// After `end`, and once this object is gone, the handler neither runs nor is still running.
class OnCancel {
 public:
  explicit OnCancel(std::function<void()> handler) : OnCancel(Cancellation::current(), std::move(handler)) {}
  /// The same for a flag that isn't that of the surrounding task.
  OnCancel(std::shared_ptr<Cancellation> cancellation, std::function<void()> handler);
  ~OnCancel() { end(); }
  OnCancel(const OnCancel&) = delete;
  OnCancel& operator=(const OnCancel&) = delete;

  void end() const;

 private:
  const std::shared_ptr<Cancellation> cancellation_;
  const Cancellation::Handler handler_;
};
