#include <gmock/gmock.h>

#include "TidewellUI/Agents/MacNowPage.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::HasSubstr;
using testing::Not;

namespace {

using Shelf = MacNowScreenText::Shelf;

/// An agent with something of everything.
const Shelf grok = {.id = "agent-grok",
                    .title = "Grok",
                    .agent = AgentKind::grok,
                    .statusPill = MacNowScreenText::StatusPill{"Connected"},
                    .statusDetail = MacNowScreenText::Line{"Worked yesterday", "May 8, 11 PM"},
                    .headlineLabel = "Can be cleared",
                    .headline = "At least 4 GB",
                    .notice = MacNowScreenText::Line{"Last notice yesterday"},
                    .recentNoticeRows = {{.time = "May 7", .detail = "Memory pressure notice"},
                                         {.id = Uuid::random(), .time = "May 6"}},
                    .recentNoticesToggle = "Show recent notices: 2",
                    .notes = {"Free as much as this"},
                    .folderCount = "Folders: 3",
                    .connectionControl = MacNowScreenText::ConnectionControl{{}, "Connect", "Grok, Connect"},
                    .piles = {{.path = Path("/site/build"),
                               .name = "site/build",
                               .size = "4 GB",
                               .accessibilityLabel = "site/build, Show in Files, 4 GB",
                               .accessibilityValue = "Build output"}},
                    .morePlaces = "2 more places"};

class MacNowPageTest : public testing::Test {
 protected:
  View page(const MacNowScreenText& text) {
    const MacNowSceneText scene = {.agent = AgentKind::grok,
                                   .tapLine = "All is well.",
                                   .animalAccessibilityLabel = "Grok notice helper",
                                   .animalChooserLabel = "Grok animal"};
    return MacNowPage{
               .text = text,
               .scenes = {{grok.id, scene}},
               .controls = {&model_,
                            {[] { return MacAgentNoticeHostState(); }, [](const MacAgentNoticeHostState&) {}},
                            text.agentsWithCards(),
                            {AppLanguage::english}},
               .actions = {.onStartCheck = [this] { pressed_ += "check "; },
                           .onOpenSettings = [this] { pressed_ += "settings "; },
                           .onReveal = [this](const Path& path) { pressed_ += path.bytes() + " "; },
                           .onShowCheckResult = [this] { pressed_ += "result "; }},
               .chooseAnimal =
                   [this](AgentKind agent, MacNowAnimal animal) {
                     pressed_ += std::string(rawValue(agent)) + "=" + std::string(rawValue(animal));
                   }}
           | tidewellLook({TidewellAppearanceMode::light, TidewellTextScale::standard, AppLanguage::english});
  }

  const TestHome home_;
  MacAgentNoticeSettingsModel model_{
      {.connector = AgentHookConnector(home_ / "tool"), .storage = {home_ / "state"}, .home = home_.path()}};
  std::string pressed_;
};

}  // namespace

TEST_F(MacNowPageTest, UnfoldsWhatACardHas) {
  ViewDriver driver(page({.title = "Now", .shelves = {grok}}), {760, 900});
  const std::string folded = driver.readOut();
  EXPECT_THAT(
      folded,
      HasSubstr("group \"Grok\"\n    text \"Grok, Connected, Worked yesterday, May 8, 11 PM, Can be cleared, "
                "At least 4 GB, Last notice yesterday\"\n"));
  EXPECT_THAT(folded, Not(HasSubstr("site/build")));
  driver.press("Show recent notices: 2");
  EXPECT_THAT(driver.readOut(), HasSubstr("text \"May 7, Memory pressure notice\"\n    text \"May 6\"\n"));
  driver.press("Folders: 3");
  EXPECT_TRUE(driver.has("2 more places"));
  driver.press("site/build, Show in Files, 4 GB");
  EXPECT_EQ(pressed_, "/site/build ");

  driver.show(page({.title = "Now", .shelves = {grok, {.id = "agent-codex", .title = "Codex"}}}));
  EXPECT_TRUE(driver.has("2 more places")) << "what is open stays open";
}

TEST_F(MacNowPageTest, LetsAnAgentsAnimalSpeakAndChange) {
  ViewDriver driver(page({.shelves = {grok}}), {760, 900});
  const auto says = [&](std::string_view words) { return driver.readOut().contains(words); };
  EXPECT_TRUE(says("Last notice yesterday"));
  driver.press("Grok notice helper");
  EXPECT_FALSE(says("Last notice yesterday")) << "something else stands in its place";
  EXPECT_THAT(driver.announced(), testing::ElementsAre("All is well."));
  driver.press("Grok animal");
  driver.press("Fox");
  EXPECT_EQ(pressed_, "grok=fox");
}

TEST_F(MacNowPageTest, LeadsOn) {
  ViewDriver driver(page({.autoCleanLine = MacNowScreenText::Line{"Automatic cleanup on", "May 10"},
                          .lastCheckLine = MacNowScreenText::Line{"Last check: yesterday"},
                          .checkButtonTitle = "Check by hand",
                          .checkResultButtonTitle = "Show check result"}),
                    {760, 900});
  EXPECT_EQ(driver.find("Automatic cleanup on").value, "May 10");
  driver.press("Automatic cleanup on");
  driver.press("Show check result");
  driver.press("Check by hand");
  EXPECT_EQ(pressed_, "settings result check ");
}

TEST_F(MacNowPageTest, ShowsTheFirstCardAloneWhereRoomIsShort) {
  const Shelf unassigned = {.id = "unassigned", .title = "Not tied to an agent", .folderCount = "Folders: 1"};
  ViewDriver driver(page({.title = "Now", .unassigned = unassigned}), {760, 300});
  driver.set(macCleanColumnPart, MacCleanColumnPart::alwaysVisible);
  EXPECT_EQ(driver.readOut(), "text \"Now\" header\ntext \"Not tied to an agent\"\n");
}
