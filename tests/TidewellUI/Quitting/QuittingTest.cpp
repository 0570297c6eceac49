#include <atomic>
#include <gmock/gmock.h>

#include "TidewellUI/Quitting/MacAutoCleanTerminationGate.h"
#include "testsupport/TestClock.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr auto ignore = [](bool) {};

/// Work that goes on until it's told to end, and says whether it was cancelled by then.
struct Work {
  std::shared_ptr<std::atomic<bool>> hasBegun = std::make_shared<std::atomic<bool>>(false);
  std::shared_ptr<std::atomic<bool>> mayEnd = std::make_shared<std::atomic<bool>>(false);

  bool operator()() const {
    *hasBegun = true;
    hasBegun->notify_all();
    mayEnd->wait(false);
    return Task::isCancelled();
  }
  void awaitBegin() const { hasBegun->wait(false); }
  void end() const {
    *mayEnd = true;
    mayEnd->notify_all();
  }
};

using Result = std::shared_ptr<std::optional<bool>>;

Task run(Work work, MacAutoCleanRunGuard guard, Result result) {
  *result = co_await guard.runStoppable(TaskPriority::userInitiated, work);
}

}  // namespace

class QuittingTest : public testing::Test {
 protected:
  bool wasCancelled() const {
    EXPECT_TRUE(MainQueue::runUntil([&] { return result_->has_value(); }));
    return result_->value_or(false);
  }

  const MacAutoCleanRunGuard guard_ = MacAutoCleanRunGuard(ignore);
  const MacAutoCleanRunGuard other_ = MacAutoCleanRunGuard(ignore);
  MacAutoCleanTerminationGate gate_ = MacAutoCleanTerminationGate({guard_, other_});
  std::vector<bool> replies_;
  const std::function<void(bool)> reply_ = [this](bool answer) { replies_.push_back(answer); };
  const Work work_;
  const Result result_ = std::make_shared<std::optional<bool>>();
};

TEST_F(QuittingTest, EndsAtOnceWithoutWorkAndLetsNoneBegin) {
  EXPECT_TRUE(gate_.shouldTerminate(reply_));
  EXPECT_TRUE(guard_.isStopRequested());
  EXPECT_TRUE(other_.isStopRequested());
  work_.end();
  run(work_, guard_, result_);
  EXPECT_TRUE(wasCancelled());
  EXPECT_THAT(replies_, IsEmpty());
}

TEST_F(QuittingTest, WaitsForWorkThatItHasCancelled) {
  run(work_, other_, result_);
  MainQueue::run();
  work_.awaitBegin();
  TestClock clock;
  EXPECT_FALSE(gate_.shouldTerminate(reply_));
  EXPECT_FALSE(gate_.shouldTerminate(reply_));
  clock.pass(2);
  EXPECT_THAT(replies_, IsEmpty());

  work_.end();
  EXPECT_TRUE(wasCancelled());
  clock.pass(0.25);
  EXPECT_THAT(replies_, ElementsAre(true));
  EXPECT_TRUE(gate_.shouldTerminate(reply_));
}

TEST_F(QuittingTest, GivesUpOnWorkThatNeverEnds) {
  TestClock clock;
  guard_.runProtected([&] {
    testing::internal::CaptureStderr();
    EXPECT_FALSE(gate_.shouldTerminate(reply_));
    clock.pass(29.9);
    EXPECT_THAT(replies_, IsEmpty());
    clock.pass(60);
    EXPECT_THAT(replies_, ElementsAre(true));
    EXPECT_EQ(
        testing::internal::GetCapturedStderr(),
        "Tidewell AutoCleanScheduler error: auto-clean run did not stop within the termination wait; the "
        "app terminates anyway\n");
  });
}

TEST_F(QuittingTest, CancelsWorkWithTheTaskThatWaitsForIt) {
  for (const bool isCancelled : {true, false}) {
    const Work work;
    const Task task = run(work, guard_, result_);
    MainQueue::run();
    work.awaitBegin();
    EXPECT_TRUE(guard_.hasProtectedRun());
    if (isCancelled) task.cancel();
    work.end();
    EXPECT_EQ(wasCancelled(), isCancelled);
    EXPECT_FALSE(guard_.hasProtectedRun());
    result_->reset();
  }
}

TEST_F(QuittingTest, AllowsSuddenTerminationOnlyBetweenRuns) {
  std::vector<bool> switched;
  const MacAutoCleanRunGuard guard([&](bool isAllowed) { switched.push_back(isAllowed); });
  EXPECT_THROW(guard.runProtected([&] {
    EXPECT_THAT(switched, ElementsAre(false));
    throw std::runtime_error("no room");
  }),
               std::runtime_error);
  EXPECT_THAT(switched, ElementsAre(false, true));
  EXPECT_FALSE(guard.hasProtectedRun());
}
