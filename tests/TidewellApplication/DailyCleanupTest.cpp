#include <cstdlib>
#include <gtest/gtest.h>

#include "TidewellApplication/DailyCleanup.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/TidewellLaunchScanProbe.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "testsupport/TestHome.h"

TEST(DailyCleanup, ShowsEverywhereWhatWasRecordedMeanwhile) {
  const TestHome home;
  const auto models = MacCleanerDashboardDependencies::live(true);
  ASSERT_TRUE(MainQueue::runUntil([&] { return *models.history->isLoaded; }));
  const CleanupAuditEntry run = {
      .id = Uuid::random(), .occurredAt = Date::now(), .trigger = CleanupAuditTrigger::autoClean};
  ASSERT_TRUE(CleanupAuditStore(CleanupAuditStore::defaultFileURL()).appendReportingSuccess(run));

  const DailyCleanup cleanup(models);
  EXPECT_TRUE(MainQueue::runUntil([&] { return models.history->entries->size() == 1; }));
  EXPECT_FALSE(models.trash->isAutoCleanRunning());
}

TEST(DailyCleanup, IsOnlyThereWhereItMayRun) {
  const TestHome home;
  const auto isThere = [](bool isDeveloperID = true) {
    return MacCleanerDashboardDependencies::live(isDeveloperID).autoClean != nullptr;
  };
  EXPECT_FALSE(isThere(false));
  EXPECT_TRUE(isThere());
  setenv(TidewellLaunchScanProbe::rootVariable, home.makeFolder("root").bytes().c_str(), 1);
  setenv(TidewellLaunchScanProbe::reportVariable, (home / "report.json").bytes().c_str(), 1);
  EXPECT_FALSE(isThere()) << "a probe finds what was laid out for it";
  unsetenv(TidewellLaunchScanProbe::rootVariable);
  unsetenv(TidewellLaunchScanProbe::reportVariable);
}
