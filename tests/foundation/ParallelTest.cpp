/*
 * Checks that inParallel calls its body once per index, lets the other pieces finish while one is
 * slow, runs as many at once as its third argument says and carries the caller's task into its
 * pieces. Atomics shared by the pieces count the calls, and deadlines of 20 seconds turn a hang
 * into a failed expectation.
 */
#include <atomic>
#include <chrono>
#include <gtest/gtest.h>
#include <thread>

#include "foundation/Parallel.h"
#include "foundation/Task.h"

TEST(Parallel, DoesEachPieceOnce) {
  for (const size_t count : {0, 1, 16, 17, 5000}) {
    std::vector<std::atomic<int>> calls(count);
    inParallel(count, [&](size_t index) { ++calls[index]; });
    for (const auto& each : calls) EXPECT_EQ(each, 1);
  }
}

TEST(Parallel, KeepsNothingWaitingBehindALongPiece) {
  std::atomic<int> ended = 0;
  // Piece 0 ends only once the 19 others have, so a piece queued behind it on the same thread
  // would miss the deadline.
  inParallel(20, [&](size_t index) {
    const auto start = std::chrono::steady_clock::now();
    const auto isLate = [&] { return std::chrono::steady_clock::now() - start > std::chrono::seconds(20); };
    while (index == 0 && ended < 19 && !isLate()) std::this_thread::yield();
    EXPECT_TRUE(index > 0 || ended == 19);
    ++ended;
  });
}

TEST(Parallel, LetsAsManyWaitTogetherAsItIsTold) {
  constexpr int count = 100;
  std::atomic<int> waiting = 0;
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
  inParallel(
      count,
      [&](size_t) {
        ++waiting;
        while (waiting < count && std::chrono::steady_clock::now() < end) std::this_thread::yield();
      },
      count);
  EXPECT_EQ(waiting, count);
}

TEST(Parallel, BelongsToTheTaskOfItsCaller) {
  const auto task = Task::detached(TaskPriority::utility, [] {
    Task::cancelCurrent();
    std::atomic<int> cancelled = 0;
    // The bool adds 0 or 1, so a sum of 1000 means that each piece saw the cancellation.
    inParallel(1000, [&](size_t) { cancelled += Task::isCancelled(); });
    return cancelled.load();
  });
  EXPECT_EQ(task.wait(), 1000);
}
