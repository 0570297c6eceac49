/*
 * Operates the dashboard through the texts on its buttons and checks that the agents page, the
 * check and the automatic cleanup lead to one another and show their current state. The fixture
 * prepares a home and its settings, builds the models on them and lays the view over the models.
 * Tests then press, wait for texts that arrive through the main queue, or change a model directly
 * and look at the view again.
 */
#include <gmock/gmock.h>

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "desktop/TestDesktop.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"

namespace {

/// The dashboard of somebody who has Codex.
class AgentsPage : public testing::Test {
 protected:
  struct Home : TestHome {
    Home() {
      write(".codex/hooks.json", "{}");
      Settings::standard().set("tidewell.language", "en");
      // With these two marked as seen, the dashboard opens uncovered. The agents page still has
      // its cover, which the tests close with "Got it".
      Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean");
    }
  };
  static MacCleanerDashboardDependencies models(const Path& home) {
    auto models = MacCleanerDashboardDependencies::live(true);
    const NoticeStorage storage = {*NoticeStorage::defaultDirectory()};
    models.agentNotice =
        std::make_shared<MacAgentNoticeSettingsModel>(MacAgentNoticeSettingsModel::Dependencies{
            .connector = AgentHookConnector(home / "tool"), .storage = storage, .home = home});
    // Has to follow the replacement of agentNotice, or it would be built on the live model instead
    // of the one for the test home.
    models.now = MacNowModel::live(models.agentNotice);
    return models;
  }
  // A failed ASSERT leaves only this function, and the test itself goes on, so the message
  // includes what the view shows at that moment.
  void waitFor(std::string_view text) {
    ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.has(text); })) << text << "\n" << driver_.readOut();
  }

  // The order of these members matters: the home must be ready before the models read it, and the
  // dashboard must outlive the driver, whose view points to it.
  const Home home_;
  TestDesktop desktop_;
  MacDashboard dashboard_{models(home_.path())};
  ViewDriver driver_{MacCleanerDashboardView{&dashboard_}, {1240, 820}};
};

}  // namespace

TEST_F(AgentsPage, IsReachedFromTheCheckAndLeadsBackToIt) {
  driver_.press("See what agents left");
  driver_.press("Got it");
  waitFor("Codex, Connect");
  EXPECT_FALSE(driver_.has("Show check result"));

  driver_.press("Check by hand");
  EXPECT_EQ(*dashboard_.models.coordinator->selectedSection, MacDashboardSection::dashboard);
  // The button back to the result, absent before, needs a finished check, so the test stops here
  // if none arrives.
  ASSERT_TRUE(
      MainQueue::runUntil([&] { return dashboard_.checkFlow->checkPhase() == MacCheckPhase::result; }));

  driver_.press("Agents");
  driver_.press("Show check result");
  EXPECT_EQ(*dashboard_.models.coordinator->selectedSection, MacDashboardSection::dashboard);
}

TEST_F(AgentsPage, KeepsUpWithTheDailyCleanup) {
  driver_.press("Agents");
  driver_.press("Got it");
  waitFor("Automatic cleanup off");
  dashboard_.models.autoClean->isConfigUnreadable = true;
  EXPECT_FALSE(driver_.has("Automatic cleanup off")) << "nothing is better than something wrong";
  dashboard_.models.autoClean->isConfigUnreadable = false;
  // Due since midnight. Before its time, the button tells that as well.
  dashboard_.models.autoClean->config = AutoCleanConfig{.isEnabled = true, .checkHour = 0};
  waitFor("Automatic cleanup on");
  dashboard_.models.autoClean->isStateUnreadable = true;
  EXPECT_FALSE(driver_.has("Automatic cleanup on")) << "it has stopped";
  // The state is still unreadable, but a default configuration is off, and that can be said
  // without knowing the state.
  dashboard_.models.autoClean->config = AutoCleanConfig();
  driver_.press("Automatic cleanup off");
  EXPECT_EQ(*dashboard_.models.coordinator->selectedSection, MacDashboardSection::settings);
  EXPECT_EQ(*dashboard_.state->settingsCategorySelection, MacSettingsCategory::autoClean);
}
