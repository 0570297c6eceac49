#include "foundation/Parallel.h"

#include <algorithm>
#include <atomic>
#include <system_error>
#include <thread>
#include <vector>

#include "foundation/Cancellation.h"

void inParallel(size_t count, const std::function<void(size_t)>& work, size_t threads) {
  std::atomic<size_t> next = 0;
  // One at a time: several neighbours may all be long, and would keep one thread while the others have ended.
  const auto takePart = [&] {
    for (size_t index = next++; index < count; index = next++) work(index);
  };
  std::vector<std::jthread> helpers;
  const auto& cancellation = Cancellation::current();
  try {
    while (helpers.size() + 1 < std::min(count, threads))
      helpers.emplace_back([&] {
        const Cancellation::Scope scope(cancellation);
        takePart();
      });
  } catch (const std::system_error&) {
    // The machine has no more threads to give; those that there are do it.
  }
  takePart();
}
