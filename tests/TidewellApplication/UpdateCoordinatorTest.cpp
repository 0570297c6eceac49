#include <gtest/gtest.h>

#include "TidewellApplication/DeveloperIDUpdateCoordinator.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"

namespace {

class UpdateCoordinator : public testing::Test {
 protected:
  const TestHome home_;
  TestClock clock_;
  const MacCleanerDashboardDependencies models_ = MacCleanerDashboardDependencies::live();
  int checks_ = 0;
  bool canCheck_ = true;
  DeveloperIDUpdateCoordinator coordinator_{
      MacDashboardUpdateReadiness(models_),
      {.canCheckForUpdates = [this] { return canCheck_; }, .checkForUpdates = [this] { ++checks_; }}};
};

}  // namespace

TEST_F(UpdateCoordinator, LetsAnUpdateWaitForWorkOnFilesAndForNothingElse) {
  int first = 0, second = 0;
  EXPECT_FALSE(coordinator_.postponeRelaunchUntilIdle([&] { ++first; }));

  models_.cleanerViewModel->startScan({.homeDirectory = home_.path()});
  EXPECT_FALSE(coordinator_.postponeRelaunchUntilIdle([&] { ++first; }));
  EXPECT_TRUE(*models_.cleanerViewModel->lastScanWasCancelled);

  for (const FileWork work : {FileWork::move, FileWork::restore, FileWork::purge, FileWork::dailyCleanup}) {
    second = 0;
    auto token = models_.ongoingWork->begin(work);
    EXPECT_TRUE(coordinator_.postponeRelaunchUntilIdle([&] { ++first; }));
    EXPECT_TRUE(coordinator_.postponeRelaunchUntilIdle([&] { ++second; }));
    clock_.pass(10);
    EXPECT_EQ(second, 0);
    token = nullptr;
    clock_.pass(10);
    EXPECT_EQ(second, 1);
  }
  EXPECT_EQ(first, 0) << "of several requests the last one counts";
}

TEST_F(UpdateCoordinator, ChecksWhenTheUpdaterCan) {
  coordinator_.checkForUpdates();
  canCheck_ = false;
  coordinator_.checkForUpdates();
  EXPECT_EQ(checks_, 1);
}
