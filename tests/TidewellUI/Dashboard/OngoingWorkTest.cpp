#include <gmock/gmock.h>

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "desktop/TestDesktop.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"

using enum FileWork;

namespace {

/// The dashboard of somebody who knows the program and has Codex, over a home folder with a cache and two
/// downloads.
class OngoingWork : public testing::Test {
 protected:
  struct Home : TestHome {
    Home() {
      write(".codex/hooks.json", "{}");
      write(".cache/thumbnails/large/one.png", std::string(200'000, 'x'));
      write("Downloads/manual.pdf", std::string(200'000, 'm'));
      write("Downloads/tickets.pdf", std::string(90'000, 't'));
      setModified(path(), Date::now() - 40 * 86'400.0);
      Settings::standard().set("tidewell.language", "en");
      Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean,agents,history,settings");
    }
  };

  static MacCleanerDashboardDependencies modelsWithAgents(const Path& home) {
    auto models = MacCleanerDashboardDependencies::live(true);
    models.agentNotice = std::make_shared<MacAgentNoticeSettingsModel>(
        MacAgentNoticeSettingsModel::Dependencies{.connector = AgentHookConnector(home / "tool"),
                                                  .storage = {*NoticeStorage::defaultDirectory()},
                                                  .home = home});
    models.now = MacNowModel::live(models.agentNotice);
    return models;
  }
  static void wait(const std::function<bool()>& done) { ASSERT_TRUE(MainQueue::runUntil(done)); }
  void waitFor(std::string_view text) {
    ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.has(text); })) << text << "\n" << driver_.readOut();
  }
  void open(const std::optional<MacCheckDetailRoute>& page) {
    models().coordinator->selectedSection = MacDashboardSection::dashboard;
    models().coordinator->checkDetail = page;
    driver_.settle();
  }
  const MacCleanerDashboardDependencies& models() const { return dashboard_.models; }

  /// While each kind of work goes on, the button that begins `wanted` either works or says what it waits for.
  void expectHonest(FileWork wanted, const std::string& button) {
    for (const FileWork running : {check, move, restore, purge, dailyCleanup}) {
      SCOPED_TRACE(button + ", while: " + fileWorkText(running, copy_));
      const auto token = models().ongoingWork->begin(running);
      const bool isOn = driver_.find(button).isEnabled;
      if (!isOn) EXPECT_EQ(driver_.tooltip(button), fileWorkText(running, copy_));
      if (!mayBeginBeside(wanted, running)) EXPECT_FALSE(isOn);
      // Only the Trash page keeps still while its own list is put back.
      if (mayBeginBeside(wanted, running) && running != restore) EXPECT_TRUE(isOn);
    }
    EXPECT_TRUE(driver_.find(button).isEnabled) << button << ", when nothing goes on";
  }

  const TidewellCopy copy_ = {AppLanguage::english};
  const Home home_;
  TestDesktop desktop_;
  MacDashboard dashboard_{modelsWithAgents(home_.path())};
  ViewDriver driver_{MacCleanerDashboardView{&dashboard_}, {1240, 820}};
};

}  // namespace

TEST_F(OngoingWork, TurnsEachButtonOffWithItsReasonOrLetsItWork) {
  expectHonest(check, "Check Storage");
  open(MacCheckDetailPage::systemData);
  expectHonest(check, "Check Storage");
  driver_.press("Agents");
  expectHonest(check, "Check by hand");
  driver_.press("Settings");
  driver_.press("Check Scope");
  expectHonest(check, "Add Folder");
  open(MacInsightFileSection::duplicates);
  expectHonest(check, "Start Insight Scan");
  open(MacCheckDetailPage::customFolders);
  expectHonest(check, "Scan now");

  open(std::nullopt);
  driver_.press("Check Storage");
  waitFor("Downloads, 284 KB");
  expectHonest(move, "Move 196 KB to Trash");
  expectHonest(check, "Check again");
  open(MacCheckBundle::cachesAndLogs);
  expectHonest(move, "Move 196 KB to Trash");
  open(MacInsightFileSection::downloads);
  const auto& insights = *models().insightsViewModel;
  models().insightsViewModel->toggleSelection(
      {(*insights.review)->files(MacInsightFileSection::downloads)[0]->id});
  expectHonest(move, "Move Selected to Trash");
  driver_.press("Move Selected to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Undo");
  expectHonest(restore, "Undo");

  open(std::nullopt);
  driver_.press("Move 196 KB to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Undo");
  expectHonest(restore, "Undo");
  wait([&] { return driver_.find("Delete from Trash").isEnabled; });
  expectHonest(purge, "Delete from Trash");
  open(MacCheckDetailPage::trash);
  waitFor("thumbnails, 196 KB");
  driver_.press("Select All");
  expectHonest(restore, "Undo");
  expectHonest(purge, "Empty Trash");
}

TEST_F(OngoingWork, LastsUntilNoPageOffersWhatHasGone) {
  driver_.press("Check Storage");
  waitFor("Downloads, 284 KB");
  const auto moveCaches = [this] {
    driver_.press("Move 196 KB to Trash");
    driver_.press("Move Selected to Trash");
    wait([&] { return (*models().trash->list)->restorableCount == 1; });
  };
  std::optional<size_t> offered;
  const auto end = models().ongoingWork->observe([&] {
    if (!models().ongoingWork->obstacle(move))
      offered = (*models().trash->list)->thisRunRows.size() + dashboard_.moves.batch()->items.size();
  });
  moveCaches();
  offered = std::nullopt;
  dashboard_.moves.restoreFollowUpItems();
  wait([&] { return offered.has_value(); });
  EXPECT_EQ(offered, 0u) << "after an undo";

  driver_.press("Caches and logs");
  moveCaches();
  offered = std::nullopt;
  models().trash->startPurge(*MacTrashModel::purgeRequest(*dashboard_.moves.batch()));
  wait([&] { return offered.has_value(); });
  EXPECT_EQ(offered, 0u) << "after a deletion";
}

TEST_F(OngoingWork, IsToldToTheFileManagerOnceItHasChangedTheTrash) {
  for (const FileWork work : {move, restore, purge, dailyCleanup}) {
    SCOPED_TRACE(fileWorkText(work, copy_));
    const int before = desktop_.notedTrashChanges;
    auto token = models().ongoingWork->begin(work);
    MainQueue::run();
    EXPECT_EQ(desktop_.notedTrashChanges, before) << "or it would list half of it";
    token = nullptr;
    wait([&] { return desktop_.notedTrashChanges > before; });
  }
}

TEST_F(OngoingWork, LetsACheckBeginBesideTheDailyCleanup) {
  const auto cleanup = models().ongoingWork->begin(dailyCleanup);
  driver_.press("Check Storage");
  waitFor("Downloads, 284 KB");
}

TEST_F(OngoingWork, TellsOfTheLatestDeedAlone) {
  driver_.press("Check Storage");
  waitFor("Downloads, 284 KB");
  driver_.press("Move 196 KB to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Undo");
  open(MacInsightFileSection::downloads);
  driver_.press("Select All");
  driver_.press("Move Selected to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Undo");

  // One press puts back what came from both, and is told as one.
  open(MacCheckDetailPage::trash);
  waitFor("tickets.pdf, 88 KB");
  driver_.press("Select All");
  driver_.press("Undo");
  waitFor("3 restored, 0 failed");
  EXPECT_EQ(std::ranges::count(driver_.announced(), "Restore complete"), 1);

  open(std::nullopt);
  driver_.press("Caches and logs");
  driver_.press("Move 196 KB to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Undo");
  open(MacCheckDetailPage::trash);
  EXPECT_FALSE(driver_.has("3 restored, 0 failed"));
}

TEST_F(OngoingWork, ShowsNoEarlierFilesUnderTheDateOfACheckThatWasStoppedHalfWay) {
  driver_.press("Check Storage");
  waitFor("Downloads, 284 KB");
  using Phase = ManualCleanupModel::Phase;
  const auto stop = models().insightsViewModel->phase.observe([this](Phase, Phase now) {
    if (now == Phase::scanning) models().stopScans();
  });
  driver_.press("Check again");
  waitFor("Downloads, Not looked at yet");
  EXPECT_FALSE(driver_.has("Downloads, 284 KB"));
  driver_.press("Downloads, Not looked at yet");
  EXPECT_TRUE(driver_.has("Start Insight Scan"));
}
