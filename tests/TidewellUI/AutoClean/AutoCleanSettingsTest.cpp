#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/AutoClean/MacAutoCleanSettingsSection.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "foundation/MainQueue.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"

using testing::HasSubstr;

namespace {

constexpr std::string_view enable = "Clean up old build output once a day";
constexpr std::string_view deleteNow = "Delete right away, Can't be undone.";

/// The settings on a page, used as people use them.
class AutoCleanSettings : public testing::Test {
 protected:
  AutoCleanConfig stored() const { return store_.loadConfig().value(); }
  void waitFor(std::string_view text) {
    ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.has(text); })) << text << "\n" << driver_.readOut();
  }
  void askToEnable() {
    driver_.press(enable);
    waitFor("Turn on automatic cleanup?");
  }

  struct Home : TestHome {
    explicit Home(bool isDamaged) {
      if (isDamaged) write("AutoClean/state.json", "{");
    }
  };
  explicit AutoCleanSettings(bool isDamaged = false) : home_(isDamaged) {}

  const Home home_;
  const AutoCleanStore store_ = {home_ / "AutoClean"};
  MacAutoCleanSettingsModel model_{{.store = store_, .auditStore = CleanupAuditStore(home_ / "history")}};
  const MacAutoCleanSettingsSection section_ = {&model_, nullptr, {AppLanguage::english}};
  ViewDriver driver_{section_, {800, 1400}};
};

struct DamagedAutoCleanSettings : AutoCleanSettings {
  DamagedAutoCleanSettings() : AutoCleanSettings(true) {}
};

}  // namespace

TEST_F(AutoCleanSettings, CleansNothingUntilTheUserHasAgreed) {
  askToEnable();
  EXPECT_THAT(driver_.readOut(), HasSubstr("Build folders where coding agents worked: nothing now"));
  for (const std::string_view key : {"Return", "Escape"}) {
    driver_.key(key);
    EXPECT_FALSE(driver_.has("Turn on automatic cleanup?")) << key;
    EXPECT_FALSE(stored().isEnabled) << key;
    askToEnable();
  }
  driver_.press("Turn on");
  EXPECT_TRUE(stored().isEnabled);
  EXPECT_TRUE(store_.loadState()->lastRunStartedAt) << "not on the day it's turned on";
  EXPECT_TRUE(driver_.has("Next check"));

  driver_.press(enable);
  EXPECT_FALSE(stored().isEnabled) << "turning it off needs no question";
}

TEST_F(AutoCleanSettings, AsksAgainWhenTheSettingsChangedMeanwhile) {
  askToEnable();
  ASSERT_TRUE(store_.saveConfig({.staleAfterDays = 60}));
  driver_.press("Turn on");
  waitFor("Turn on automatic cleanup?");
  EXPECT_FALSE(stored().isEnabled);
  EXPECT_THAT(driver_.readOut(), HasSubstr("build output unused for 60 days"));
  driver_.press("Turn on");
  EXPECT_TRUE(stored().isEnabled);
  EXPECT_EQ(stored().staleAfterDays, 60);
}

TEST_F(AutoCleanSettings, DeletesRightAwayOnlyAfterAQuestion) {
  driver_.press(deleteNow);
  EXPECT_EQ(stored().disposal, AutoCleanDisposal::trashThenPurge);
  driver_.press("Cancel");
  EXPECT_EQ(stored().disposal, AutoCleanDisposal::trashThenPurge);
  driver_.press(deleteNow);
  driver_.key("Escape");
  EXPECT_EQ(stored().disposal, AutoCleanDisposal::trashThenPurge);

  driver_.press(deleteNow);
  driver_.press("Delete right away");
  EXPECT_EQ(stored().disposal, AutoCleanDisposal::deleteImmediately);
  driver_.press(
      "Move to Trash, then empty after 7 days, You can take items back out for at least 7 days. They take up "
      "space "
      "until then.");
  EXPECT_EQ(stored().disposal, AutoCleanDisposal::trashThenPurge);
}

TEST_F(AutoCleanSettings, ShowsHiddenCharactersInTheNamesOfFolders) {
  const Path disguised = home_.makeFolder("site\u202Egpj");
  ASSERT_TRUE(store_.updateState([&](AutoCleanState& state) {
    state.workingFolders = {{disguised.bytes(), Date::now()}};
    return true;
  }));
  model_.refresh();
  waitFor("~/site\uFFFDgpj, Don't touch this folder");
  driver_.press("~/site\uFFFDgpj, Don't touch this folder");
  EXPECT_THAT(stored().excludedWorkingFolders, testing::ElementsAre(disguised.bytes()));
}

TEST_F(DamagedAutoCleanSettings, CanOnlyBeTurnedOff) {
  EXPECT_THAT(driver_.readOut(), HasSubstr("it can't be turned on until that file is fixed or removed"));
  EXPECT_THAT(driver_.readOut(), HasSubstr("AutoClean/state.json"));
  EXPECT_FALSE(driver_.find(enable).isEnabled);
  EXPECT_FALSE(driver_.has("Current status"));

  ASSERT_TRUE(store_.saveConfig({.isEnabled = true}));
  model_.refresh();
  EXPECT_THAT(driver_.readOut(), HasSubstr("Automatic cleanup isn't checking now"));
  driver_.press(enable);
  EXPECT_FALSE(stored().isEnabled) << "it can always be turned off";
}

TEST_F(AutoCleanSettings, QuestionsStandWhereTheyWereAsked) {
  driver_.set(macCleanColumnPart, MacCleanColumnPart::alwaysVisible);
  driver_.press(enable);
  EXPECT_TRUE(MainQueue::runUntil([&] { return !model_.isPreparingEnable(); }));
  EXPECT_FALSE(driver_.has("Turn on automatic cleanup?"));
}

TEST(AutoCleanTexts, TellWhatWasDoneAndWhatIsLeft) {
  const TidewellCopy english{AppLanguage::english}, korean{AppLanguage::korean};
  const auto readOut = [](const std::vector<MacAutoCleanPanelItem>& items) {
    std::string lines;
    for (const auto& item : items) {
      if (const auto* line = std::get_if<MacAutoCleanValueLine>(&item))
        lines += line->title + ": " + line->value + "\n";
      if (const auto* statement = std::get_if<std::string>(&item)) lines += *statement + "\n";
    }
    return lines;
  };
  EXPECT_EQ(readOut(statusItems(std::nullopt, std::nullopt, english)), "Hasn't checked yet\n");
  const AutoCleanRunSummary summary = {
      .trashedCount = 1, .trashedBytes = 2048, .skippedCount = 2, .couldNotOpenTrash = true};
  EXPECT_THAT(readOut(statusItems(summary, std::nullopt, english)),
              testing::EndsWith("Moved to Trash: 1 item, 2 KB\nSkipped: 2 items\nFailed: 0 items\n"));

  const std::string readLately =
      "20 folders were left alone, because something has read them lately. A backup or a virus scan does "
      "that, "
      "too.";
  EXPECT_THAT(statusItems(AutoCleanRunSummary{.readLatelyCount = 20}, std::nullopt, english),
              testing::AllOf(testing::Contains(MacAutoCleanPanelItem(MacAutoCleanLimitLine{readLately})),
                             testing::SizeIs(3)))
      << "it doesn't count as skipped";
  EXPECT_THAT(detailLines({.skipped = {{AutoCleanSkipReason::readLately, 20}}}, english),
              testing::ElementsAre(readLately, "Working folders known now: 0"));

  EXPECT_EQ(readOut(trashTallyItems({}, english)), "Nothing that automatic cleanup moved is in the Trash.\n");
  EXPECT_EQ(readOut(trashTallyItems({.leftCount = 2, .leftBytes = 1024}, korean)),
            "직접 비울 것: 2개, 1KB\n");

  AutoCleanConfig nothing = {.enabledKinds = {}};
  EXPECT_EQ(nothingSelectedText(nothing, 3, english),
            "Nothing is selected to clean, so nothing will be cleaned.");
  nothing = {.isEnabled = true, .enabledKinds = {AutoCleanTargetKind::xcodeDerivedData}};
  EXPECT_THAT(*nothingSelectedText(nothing, 3, english), HasSubstr("still emptied on schedule"))
      << "there is none of what is chosen, so it isn't even offered";

  EXPECT_EQ(checkTimeText({.checkHour = 0, .checkMinute = 5}, korean), "오전 12:05");
}
