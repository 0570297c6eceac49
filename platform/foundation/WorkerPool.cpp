#include "foundation/WorkerPool.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

namespace {

/// On Linux both calls concern this thread alone, and those that it starts. The disk's idle class won't do:
/// whoever holds a lock then keeps it for as long as others use the disk.
void leaveMachineToOthers() {
  [[maybe_unused]] const int priority = nice(10);
  // As <linux/ioprio.h> has them, which C++ can't read on every system.
  constexpr int thread = 1, usualClass = 2 << 13, lowestLevel = 7;
  syscall(SYS_ioprio_set, thread, 0, usualClass | lowestLevel);
}

class Workers {
 public:
  explicit Workers(TaskPriority priority) : priority_(priority) {}

  void run(std::move_only_function<void()> work) {
    const std::lock_guard lock(mutex_);
    work_.push_back(std::move(work));
    if (idle_ >= work_.size() || threads_ == mostThreads) {
      workCame_.notify_one();
      return;
    }
    ++threads_;
    std::thread([this] { serve(); }).detach();
  }

 private:
  static constexpr int mostThreads = 64;

  [[noreturn]] void serve() {
    if (priority_ == TaskPriority::utility) leaveMachineToOthers();
    std::unique_lock lock(mutex_);
    while (true) {
      ++idle_;
      workCame_.wait(lock, [this] { return !work_.empty(); });
      --idle_;
      auto work = std::move(work_.front());
      work_.pop_front();
      lock.unlock();
      work();
      work = nullptr;
      lock.lock();
    }
  }

  const TaskPriority priority_;
  std::mutex mutex_;
  std::condition_variable workCame_;
  std::deque<std::move_only_function<void()>> work_;
  size_t idle_ = 0;
  int threads_ = 0;
};

struct Pools {
  const pid_t owner = getpid();
  Workers userInitiated = Workers(TaskPriority::userInitiated);
  Workers utility = Workers(TaskPriority::utility);
};

/// After a fork the new process has none of the threads, and nobody there to give back a lock that one of
/// them held. So it begins anew, and leaves the work that waited to the other one.
Pools& pools() {
  // Never destroyed: their threads go on while the process ends.
  static constinit std::atomic<Pools*> latest = nullptr;
  Pools* known = latest;
  if (known && known->owner == getpid()) return *known;
  auto own = std::make_unique<Pools>();
  return latest.compare_exchange_strong(known, own.get()) ? *own.release() : *known;
}

}  // namespace

void WorkerPool::run(TaskPriority priority, std::move_only_function<void()> work) {
  (priority == TaskPriority::utility ? pools().utility : pools().userInitiated).run(std::move(work));
}
