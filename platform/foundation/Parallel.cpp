#include "foundation/Parallel.h"

#include <algorithm>
#include <atomic>
#include <system_error>
#include <thread>
#include <vector>

#include "foundation/Cancellation.h"
#include "foundation/FolderWalk.h"

namespace {

/// Numbers that a thread takes at a time, so that short calls don't queue up for them.
constexpr size_t portion = 16;

}  // namespace

void inParallel(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  const auto takePart = [&] {
    for (size_t from = next.fetch_add(portion); from < count; from = next.fetch_add(portion))
      for (size_t index = from; index < std::min(from + portion, count); ++index) work(index);
  };
  std::vector<std::jthread> helpers;
  const auto& cancellation = Cancellation::current();
  try {
    while (helpers.size() + 1 < std::min<size_t>((count + portion - 1) / portion, FolderWalk::mostThreads))
      helpers.emplace_back([&] {
        const Cancellation::Scope scope(cancellation);
        takePart();
      });
  } catch (const std::system_error&) {
    // The machine has no more threads to give; those that there are do it.
  }
  takePart();
}
