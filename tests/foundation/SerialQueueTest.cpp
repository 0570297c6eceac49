/*
 * Checks that SerialQueue::run passes on an exception and still runs one block at a time
 * afterwards: eight threads add 200 each to a plain int, which must reach 1600.
 */
#include <gtest/gtest.h>
#include <thread>
#include <vector>

#include "foundation/SerialQueue.h"

TEST(SerialQueue, RunsOneBlockAtATimeAlsoAfterOneThrew) {
  SerialQueue queue;
  EXPECT_THROW(queue.run([] { throw 1; }), int);
  int count = 0;
  std::vector<std::thread> threads;
  for (int i = 0; i < 8; ++i)
    threads.emplace_back([&] {
      for (int round = 0; round < 200; ++round) queue.run([&] { ++count; });
    });
  for (auto& thread : threads) thread.join();
  EXPECT_EQ(queue.run([&] { return count; }), 1600);
}
