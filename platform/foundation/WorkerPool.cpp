#include "foundation/WorkerPool.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <sys/resource.h>
#include <thread>
#include <unistd.h>

namespace {

class Workers {
 public:
  explicit Workers(int niceness) : niceness_(niceness) {}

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
    // On Linux this concerns the calling thread alone.
    setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), niceness_);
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

  const int niceness_;
  std::mutex mutex_;
  std::condition_variable workCame_;
  std::deque<std::move_only_function<void()>> work_;
  size_t idle_ = 0;
  int threads_ = 0;
};

}  // namespace

void WorkerPool::run(TaskPriority priority, std::move_only_function<void()> work) {
  // Never destroyed: their threads go on while the process ends.
  static Workers& userInitiated = *new Workers(0);
  static Workers& utility = *new Workers(10);
  (priority == TaskPriority::utility ? utility : userInitiated).run(std::move(work));
}
