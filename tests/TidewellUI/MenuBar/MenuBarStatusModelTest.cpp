#include <gmock/gmock.h>

#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

TaskOf<bool> answer(std::shared_ptr<Stream<bool>> answers) {
  co_return (co_await answers->next()).value_or(false);
}
TaskOf<std::expected<void, std::string>> deliveryResult(std::expected<void, std::string> result) {
  co_return result;
}

class MenuBarStatusModel : public testing::Test {
 protected:
  std::shared_ptr<TidewellMenuBarStatusModel> start() {
    return std::make_shared<TidewellMenuBarStatusModel>(
        TidewellMenuBarStatusModel::Options{
            .scheduling = {.isPossible = isPossible_,
                           .requestAuthorization = [this] { return answer(answers_); },
                           .deliver =
                               [this](const Notification& notification) {
                                 if (failure_) return deliveryResult(std::unexpected(*failure_));
                                 delivered_.push_back(notification.body);
                                 return deliveryResult({});
                               }},
            .capture =
                [this] {
                  return TidewellMenuBarStatusSnapshot{.capturedAt = {static_cast<double>(++captures_)},
                                                       .diskTotalBytes = 1000,
                                                       .diskFreeBytes = free_};
                }},
        settings_);
  }

  /// Lets the model finish what `look` began.
  void awaitNextSnapshot(const TidewellMenuBarStatusModel& model, const std::function<void()>& look) {
    const Date before = model.snapshot->capturedAt;
    look();
    ASSERT_TRUE(MainQueue::runUntil([&] { return model.snapshot->capturedAt > before; }));
    clock_.pass(0);
  }
  void refresh(TidewellMenuBarStatusModel& model) {
    awaitNextSnapshot(model, [&] { model.refreshNow(); });
  }

  TestHome home_;
  TestClock clock_;
  Settings settings_{home_ / "settings.json"};
  const std::shared_ptr<Stream<bool>> answers_ = std::make_shared<Stream<bool>>(Stream<bool>::ofAll());
  bool isPossible_ = true;
  std::optional<std::string> failure_;
  std::atomic<std::int64_t> free_ = 100;
  std::atomic<int> captures_ = 0;
  std::vector<std::string> delivered_;
};

}  // namespace

TEST_F(MenuBarStatusModel, RemindsOfAFullDiskEverySixHoursAtMost) {
  auto model = start();
  EXPECT_THAT(*model->activeReminders, SizeIs(1));
  refresh(*model);
  EXPECT_THAT(delivered_, IsEmpty()) << "nobody has asked for reminders";

  model->requestRemindersEnabled(true);
  answers_->send(true);
  clock_.pass(0);
  EXPECT_THAT(delivered_, SizeIs(1));
  clock_.pass(6 * 3600 - 1);
  refresh(*model);
  EXPECT_THAT(delivered_, SizeIs(1));
  model = start();  // The program may have been started anew meanwhile.
  clock_.pass(1);
  refresh(*model);
  EXPECT_THAT(delivered_, SizeIs(2));

  clock_.setDate(Date::now() - 365 * 24 * 3600);
  refresh(*model);
  EXPECT_THAT(delivered_, SizeIs(3)) << "the clock was a year ahead";

  clock_.pass(7 * 3600);
  free_ = 101;
  refresh(*model);
  EXPECT_THAT(delivered_, SizeIs(3)) << "a tenth of the disk is free, and a little more";
}

TEST_F(MenuBarStatusModel, FollowsTheLastWishWhenAnAnswerComesLate) {
  const auto model = start();
  model->requestRemindersEnabled(true);
  model->requestRemindersEnabled(false);
  answers_->send(true);
  clock_.pass(0);
  EXPECT_FALSE(*model->remindersEnabled);
  EXPECT_THAT(delivered_, IsEmpty());
}

TEST_F(MenuBarStatusModel, SaysWhenTheDesktopShowsNoReminders) {
  auto model = start();
  model->requestRemindersEnabled(true);
  answers_->send(false);
  clock_.pass(0);
  EXPECT_FALSE(*model->remindersEnabled);
  EXPECT_TRUE(*model->reminderPermissionDenied);

  // The same in a session on another desktop.
  settings_.set("tidewell.menuBarRemindersEnabled", true);
  model = start();
  EXPECT_TRUE(model->areRemindersOn());
  for (const bool areShown : {false, true}) {
    refresh(*model);
    answers_->send(areShown);
    clock_.pass(0);
    EXPECT_EQ(model->areRemindersOn(), areShown);
    EXPECT_TRUE(*model->remindersEnabled) << "the wish stays";
  }

  // A copy of the program that can't show any finds the wish in the settings.
  settings_.set("tidewell.menuBarRemindersEnabled", true);
  isPossible_ = false;
  model = start();
  EXPECT_FALSE(*model->remindersEnabled);
  EXPECT_TRUE(*model->reminderPermissionDenied);
}

TEST_F(MenuBarStatusModel, TriesAgainWhatTheDesktopWasNotReadyFor) {
  settings_.set("tidewell.menuBarRemindersEnabled", true);
  failure_ = "The session has just begun.";
  const auto model = start();
  refresh(*model);
  EXPECT_EQ(*model->lastReminderError, failure_);
  EXPECT_TRUE(*model->remindersEnabled);

  failure_.reset();
  refresh(*model);
  EXPECT_THAT(delivered_, SizeIs(1));
  EXPECT_EQ(*model->lastReminderError, std::nullopt);
}

TEST_F(MenuBarStatusModel, LooksOftenOnlyWhileSomebodyDoes) {
  const auto model = start();
  const auto expectNextLookAfter = [&](double seconds) {
    const int before = captures_;
    clock_.pass(seconds - 1);
    EXPECT_EQ(captures_, before) << "within " << seconds;
    awaitNextSnapshot(*model, [&] { clock_.pass(1); });
  };
  model->startPolling();
  for (const double seconds : {60, 60}) expectNextLookAfter(seconds);
  model->beginVisiblePolling();
  model->beginVisiblePolling();
  model->endVisiblePolling();
  for (const double seconds : {5, 5, 5}) expectNextLookAfter(seconds);
  model->endVisiblePolling();
  for (const double seconds : {60, 60}) expectNextLookAfter(seconds);
  EXPECT_EQ(captures_, 1 + 7) << "the first when it's made";
}
