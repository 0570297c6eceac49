#include <atomic>
#include <gtest/gtest.h>
#include <semaphore>
#include <thread>
#include <vector>

#include "foundation/LatestWork.h"
#include "testsupport/TestClock.h"

namespace {

/// Work that goes on until the test lets it end, or until it's asked to stop.
struct Gate {
  std::atomic<bool> isOpen = false, wasStopped = false;
  void wait() {
    while (!isOpen && !Task::isCancelled()) std::this_thread::yield();
    wasStopped = Task::isCancelled();
  }
};

TEST(LatestWork, HandsOverOnlyTheResultOfTheLatestStart) {
  TestClock clock;
  const auto first = std::make_shared<Gate>(), second = std::make_shared<Gate>();
  std::vector<int> results;
  LatestWork work;
  work.start([first] { return first->wait(), 1; }, [&](int result) { results.push_back(result); });
  work.start([second] { return second->wait(), 2; }, [&](int result) { results.push_back(result); });
  EXPECT_TRUE(work.isRunning());
  second->isOpen = true;
  ASSERT_TRUE(MainQueue::runUntil([&] { return !results.empty() && first->wasStopped; }));
  clock.pass(0);
  EXPECT_EQ(results, std::vector{2});
  EXPECT_FALSE(work.isRunning());
}

TEST(LatestWork, IsSilentAfterItsOwnerHasGoneOrCancelled) {
  TestClock clock;
  for (const bool isCancelled : {true, false}) {
    const auto gate = std::make_shared<Gate>();
    bool wasCalled = false;
    auto work = std::make_unique<LatestWork>();
    work->start([gate] { gate->wait(); }, [&] { wasCalled = true; });
    if (isCancelled) {
      work->cancel();
      EXPECT_FALSE(work->isRunning());
    } else {
      work.reset();
    }
    ASSERT_TRUE(MainQueue::runUntil([&] { return gate->wasStopped.load(); }));
    clock.pass(0);
    EXPECT_FALSE(wasCalled);
  }
}

TEST(LatestWork, MayStartAgainOrGoWhenItsResultArrives) {
  auto work = std::make_unique<LatestWork>();
  int runs = 0;
  work->start([] {},
              [&] {
                EXPECT_FALSE(work->isRunning());
                work->start([] {},
                            [&] {
                              ++runs;
                              work.reset();
                            });
                ++runs;
              });
  ASSERT_TRUE(MainQueue::runUntil([&] { return runs == 2; }));
}

TEST(LatestWork, TellsProgressAtABearablePaceAndNeverAfterTheEnd) {
  TestClock clock;
  std::function<void(int)> report;
  const auto gate = std::make_shared<Gate>();
  std::atomic<bool> isReady = false;
  std::vector<int> heard;
  LatestWork work;
  work.start<int>(
      [&, gate](const std::function<void(int)>& tell) {
        report = tell;
        isReady = true;
        gate->wait();
        return 0;
      },
      [&](int progress) { heard.push_back(progress); }, [&](int) { heard.push_back(-1); });
  ASSERT_TRUE(MainQueue::runUntil([&] { return isReady.load(); }));

  report(1);
  clock.pass(0);
  EXPECT_EQ(heard, std::vector({1})) << "the first one at once";
  for (const int progress : {2, 3, 4}) report(progress);
  clock.pass(0.079);
  EXPECT_EQ(heard, std::vector({1}));
  clock.pass(0.002);
  EXPECT_EQ(heard, std::vector({1, 4})) << "then the newest";
  report(5);
  gate->isOpen = true;
  ASSERT_TRUE(MainQueue::runUntil([&] { return heard.back() == -1; }));
  report(6);
  clock.pass(1);
  EXPECT_EQ(heard, std::vector({1, 4, 5, -1})) << "the last one before the end";
}

}  // namespace
