#include <gtest/gtest.h>
#include <thread>
#include <vector>

#include "foundation/MainQueue.h"

TEST(MainQueue, KeepsTheOrderOfEachThread) {
  std::vector<std::pair<int, int>> order;
  std::vector<std::thread> threads;
  for (int thread = 0; thread < 4; ++thread)
    threads.emplace_back([&, thread] {
      for (int i = 0; i < 500; ++i) MainQueue::post([&order, thread, i] { order.emplace_back(thread, i); });
    });
  EXPECT_TRUE(MainQueue::runUntil([&] { return order.size() == 2000; }));
  for (auto& thread : threads) thread.join();
  std::vector<int> next(4);
  for (const auto& [thread, i] : order) EXPECT_EQ(i, next[static_cast<size_t>(thread)]++);
}

TEST(MainQueue, WakesTheEventLoopOnceForEachBlockAlsoInANestedLoop) {
  int wakeUps = 0;
  std::string text;
  MainQueue::post([&] { text += "a("; });
  MainQueue::setWakeUp([&] { ++wakeUps; });
  const auto loop = [&] {
    while (wakeUps > 0) {
      --wakeUps;
      MainQueue::runNext();
    }
  };
  MainQueue::post([&] {
    text += "dialog[";
    MainQueue::post([&] { text += "later"; });
    loop();
    text += "]";
  });
  MainQueue::post([&] { text += "waiting "; });
  loop();
  MainQueue::setWakeUp(nullptr);
  EXPECT_EQ(text, "a(dialog[waiting later]");
}
