#include <gtest/gtest.h>

#include "TidewellUI/AutoClean/MacAutoCleanScheduler.h"
#include "foundation/Calendar.h"
#include "foundation/MainQueue.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"

namespace {

constexpr double minute = 60, hour = 3600, day = 24 * hour;

/// A program that is open over days, with cleanup at noon.
class MacAutoCleanSchedulerTest : public testing::Test {
 protected:
  struct Signal : Observable {};

  MacAutoCleanSchedulerTest() {
    EXPECT_TRUE(store_.saveConfig({.isEnabled = true}));
    turnOn();
  }
  void turnOn() {
    EXPECT_TRUE(store_.updateState([](AutoCleanState& state) {
      state.lastRunStartedAt = Date::now();
      return true;
    }));
  }
  void open() {
    scheduler_ = std::make_shared<MacAutoCleanScheduler>(
        AutoCleanRunner{.store = store_, .auditStore = CleanupAuditStore(home_ / "history")},
        MacAutoCleanRunGuard([](bool) {}), ongoingWork_);
    scheduler_->onRunFinished = [this](const AutoCleanRunSummary&) { ++runCount_; };
    scheduler_->start(minute, woke_, becameActive_);
  }
  /// In steps, so that runs end within them.
  void pass(double seconds) {
    for (const Date end = Date::now() + seconds; Date::now() < end;) {
      clock_.pass(std::min(5 * minute, end - Date::now()));
      EXPECT_TRUE(MainQueue::runUntil([&] { return !ongoingWork_->isGoingOn(FileWork::dailyCleanup); }));
    }
  }

  const TestHome home_;
  const AutoCleanStore store_ = {home_ / "AutoClean"};
  const Date morning_ = *calendar::firstTime(calendar::day({800'000'000}), 8, 0);
  TestClock clock_{morning_};
  Signal woke_, becameActive_;
  const std::shared_ptr<OngoingFileWork> ongoingWork_ = std::make_shared<OngoingFileWork>();
  int runCount_ = 0;
  std::shared_ptr<MacAutoCleanScheduler> scheduler_;
};

}  // namespace

TEST_F(MacAutoCleanSchedulerTest, RunsOnceADayFromTheNextDayOn) {
  open();
  pass(day);
  EXPECT_EQ(runCount_, 0) << "not on the day it was turned on";
  pass(5 * hour);
  EXPECT_EQ(runCount_, 1);
  pass(6 * day);
  EXPECT_EQ(runCount_, 7);
}

TEST_F(MacAutoCleanSchedulerTest, MakesUpForATimeAtWhichItWasClosedOrAsleep) {
  clock_.setDate(morning_ + 3 * day + 9 * hour);
  open();
  pass(2 * minute);
  EXPECT_EQ(runCount_, 1) << "once, however many days went by";

  clock_.setDate(morning_ + 4 * day + 5 * hour);
  woke_.changed();
  pass(1);
  EXPECT_EQ(runCount_, 2);
}

TEST_F(MacAutoCleanSchedulerTest, WaitsWhileFilesAreAtWorkAndFollowsTheSettings) {
  open();
  auto move = ongoingWork_->begin(FileWork::move);
  pass(day + 6 * hour);
  EXPECT_EQ(runCount_, 0);
  move = nullptr;
  pass(6 * minute);
  EXPECT_EQ(runCount_, 1);

  ASSERT_TRUE(store_.saveConfig({.isEnabled = false}));
  scheduler_->reschedule();
  pass(3 * day);
  EXPECT_EQ(runCount_, 1);
  turnOn();
  ASSERT_TRUE(store_.saveConfig({.isEnabled = true, .checkHour = 15}));
  scheduler_->reschedule();
  pass(22 * hour);
  EXPECT_EQ(runCount_, 1);
  pass(4 * hour);
  EXPECT_EQ(runCount_, 2);
}
