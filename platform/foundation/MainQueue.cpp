#include "foundation/MainQueue.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <unistd.h>

#include "foundation/Cancellation.h"

namespace {

struct Queue {
  std::mutex mutex;
  std::condition_variable posted;
  std::deque<MainQueue::Block> blocks;
  std::function<void()> wake;
  bool isWakeUpOnItsWay = false;

  /// The wake-up to call once the lock is released, if the event loop needs one.
  std::function<void()> wakeUpIfNeeded() {
    if (!wake || blocks.empty() || isWakeUpOnItsWay) return [] {};
    isWakeUpOnItsWay = true;
    return wake;
  }
};

/// Never destroyed: detached work may still post while the process ends.
Queue& queue() {
  static Queue& instance = *new Queue;
  return instance;
}

}  // namespace

void MainQueue::post(Block block) {
  std::unique_lock lock(queue().mutex);
  queue().blocks.push_back(std::move(block));
  const auto wake = queue().wakeUpIfNeeded();
  lock.unlock();
  queue().posted.notify_one();
  wake();
}

void MainQueue::run() {
  while (runNext()) {
  }
}

bool MainQueue::runUntil(const std::function<bool()>& done, double seconds) {
  const auto deadline = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  while (!done()) {
    if (runNext()) continue;
    if (std::chrono::steady_clock::now() >= deadline) return false;
    // Other threads may bring about what `done` asks for without posting anything.
    std::unique_lock lock(queue().mutex);
    queue().posted.wait_for(lock, std::chrono::milliseconds(2), [] { return !queue().blocks.empty(); });
  }
  return true;
}

void MainQueue::setWakeUp(std::function<void()> wake) {
  std::unique_lock lock(queue().mutex);
  queue().wake = std::move(wake);
  queue().isWakeUpOnItsWay = false;
  const auto wakeNow = queue().wakeUpIfNeeded();
  lock.unlock();
  wakeNow();
}

bool MainQueue::holdsWindow() {
  if (gettid() != getpid()) return false;
  const std::lock_guard lock(queue().mutex);
  return queue().wake != nullptr;
}

bool MainQueue::runNext() {
  std::unique_lock lock(queue().mutex);
  queue().isWakeUpOnItsWay = false;
  if (queue().blocks.empty()) return false;
  Block block = std::move(queue().blocks.front());
  queue().blocks.pop_front();
  // Before the block runs: it may open a nested loop that has to serve the rest.
  const auto wake = queue().wakeUpIfNeeded();
  lock.unlock();
  wake();
  const Cancellation::Scope noTask(nullptr);
  block();
  return true;
}
