#include <atomic>
#include <gtest/gtest.h>

#include "foundation/Parallel.h"
#include "foundation/Task.h"

TEST(Parallel, DoesEachPieceOnce) {
  for (const size_t count : {0, 1, 16, 17, 5000}) {
    std::vector<std::atomic<int>> calls(count);
    inParallel(count, [&](size_t index) { ++calls[index]; });
    for (const auto& each : calls) EXPECT_EQ(each, 1);
  }
}

TEST(Parallel, BelongsToTheTaskOfItsCaller) {
  const auto task = Task::detached(TaskPriority::utility, [] {
    Task::cancelCurrent();
    std::atomic<int> cancelled = 0;
    inParallel(1000, [&](size_t) { cancelled += Task::isCancelled(); });
    return cancelled.load();
  });
  EXPECT_EQ(task.wait(), 1000);
}
