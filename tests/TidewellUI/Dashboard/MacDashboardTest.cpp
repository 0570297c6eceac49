#include <gtest/gtest.h>

#include "TidewellUI/Dashboard/MacCheckHistory.h"
#include "TidewellUI/Dashboard/MacDashboard.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/SystemData/MacSystemDataModel.h"
#include "testsupport/TestHome.h"

TEST(MacDashboard, TellsWhatPeopleDidFromWhatTheProgramDoesByItself) {
  const TestHome home;
  const CleanupAuditStore history(CleanupAuditStore::defaultFileURL());
  const auto record = [&](double date, std::optional<CleanupAuditTrigger> trigger) {
    ASSERT_TRUE(
        history.appendReportingSuccess({.id = Uuid::random(), .occurredAt = {date}, .trigger = trigger}));
  };
  record(200, std::nullopt);
  record(300, CleanupAuditTrigger::autoClean);
  record(Date::now().seconds + 86'400, std::nullopt);  // While the clock was wrong.
  MacCheckHistory{.date = Date{100}}.save();
  MacDashboard dashboard(MacCleanerDashboardDependencies::live());
  ASSERT_TRUE(MainQueue::runUntil([&] { return *dashboard.models.history->isLoaded; }));
  EXPECT_EQ(dashboard.lastActivityDate(), Date{200});
  MacCheckHistory{.date = Date{250}}.save();
  EXPECT_EQ(dashboard.lastActivityDate(), Date{250});
  dashboard.models.history->entries =
      history.append({.id = Uuid::random(), .occurredAt = {400}, .source = CleanupAuditSource::macInsights});
  EXPECT_EQ(dashboard.lastActivityDate(), Date{400}) << "something was moved on the pages of files";
}

TEST(MacDashboard, MeasuresOtherDataAnewAfterWorkOnFiles) {
  const TestHome home;
  const MacDashboard dashboard(MacCleanerDashboardDependencies::live());
  MacSystemDataModel& data = *dashboard.models.systemData;
  data.phase = MacSystemDataModel::Phase::finished;
  data.startIfNeeded();
  EXPECT_EQ(*data.phase, MacSystemDataModel::Phase::finished);
  auto work = dashboard.models.ongoingWork->begin(FileWork::purge);
  MainQueue::run();
  work = nullptr;
  MainQueue::run();
  data.startIfNeeded();
  EXPECT_EQ(*data.phase, MacSystemDataModel::Phase::measuring);
}

TEST(MacDashboard, ShowsTheFreeSpaceOfNowAfterAReminderAndAnUndo) {
  const TestHome home;
  MacDashboard dashboard(MacCleanerDashboardDependencies::live());
  const auto expectNewFigures = [&](const char* after) {
    EXPECT_TRUE(MainQueue::runUntil([&] { return dashboard.state->diskSnapshot->totalBytes > 0; })) << after;
    dashboard.state->diskSnapshot = DiskCapacitySnapshot::unavailable();
  };
  expectNewFigures("the start");
  dashboard.models.status->snapshot = TidewellMenuBarStatusSnapshot{.diskTotalBytes = 10};
  expectNewFigures("a look at the machine");
  auto undo = dashboard.models.ongoingWork->begin(FileWork::restore);
  MainQueue::run();
  undo = nullptr;
  expectNewFigures("an undo");
}
