#pragma once

#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <utility>

/// Runs blocks one at a time, in the order in which they came, while their callers wait:
///
///     auto entries = historyQueue.run([&] { return readAndMend(file); });
///
/// For work with files that belongs off the main thread. A block runs on its caller's thread, as a
/// part of the caller's task, and must not use the same queue.
class SerialQueue {
 public:
  template <class Work>
  decltype(auto) run(Work&& work) {
    const Turn turn(*this);
    return std::forward<Work>(work)();
  }

 private:
  struct Turn {
    explicit Turn(SerialQueue& queue);
    ~Turn();
    Turn(const Turn&) = delete;
    SerialQueue& queue;
  };

  std::mutex mutex_;
  std::condition_variable turnCame_;
  std::uint64_t lastTicket_ = 0;
  std::uint64_t served_ = 0;
};
