#include <gmock/gmock.h>

#include "TidewellUI/Animals/MacNowAnimal.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Settings/MacSettingsView.h"
#include "desktop/TestDesktop.h"
#include "foundation/MainQueue.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

TaskOf<bool> answer(bool value) {
  co_return value;
}

/// The page in a window that follows the settings, over a home of its own.
class SettingsPage : public testing::Test {
 protected:
  struct Home : TestHome {
    Home() { Settings::standard().set("tidewell.language", "en"); }
  };
  struct Window {
    SettingsPage* test;

    View body(ViewContext& context) const {
      const TidewellLook look = storedLook(context);
      return test->page({look.language}) | tidewellLook(look);
    }
  };

  MacSettingsView page(TidewellCopy copy) {
    const auto log = [this](std::string action) { return [=, this] { calls_.push_back(action); }; };
    return {.customFolders = &folders_,
            .homeAccess = &homeAccess_,
            .reminders = reminders_.get(),
            .ignoredItems = ignored_,
            .permissionSkipCount = permissionSkipCount_,
            .access = access_,
            .selection = {[this] { return category_; }, [this](auto category) { category_ = category; }},
            .actions = {.grantHomeAccess = log("grant"),
                        .revokeHomeAccess = log("revoke"),
                        .scanScopeChanged = log("scope changed"),
                        .openPrivacySettings = log("privacy settings"),
                        .revealInFinder = [](const Path&) {},
                        .showIgnoredItemAgain =
                            [this](const std::string& id) {
                              calls_.push_back("show " + id);
                              return id != "gone";
                            },
                        .showAllIgnoredItemsAgain = log("show all"),
                        .checkForUpdates = checkForUpdates_},
            .copy = copy};
  }
  void open(std::string_view category) {
    driver_.press(category);
    driver_.show(Window{this});
  }
  /// Goes there with the keyboard and presses it.
  void use(std::string_view control) {
    for (int steps = 0; driver_.focused() != control && steps < 40; ++steps) driver_.key("Tab");
    ASSERT_EQ(driver_.focused(), control);
    driver_.key("Space");
  }
  std::optional<std::string> stored(std::string_view key) { return Settings::standard().text(key); }

  const Home home_;
  TestDesktop desktop_;
  CustomScanFolderStore folders_;
  HomeAccessBookmarkStore homeAccess_;
  bool isAllowed_ = true;
  std::shared_ptr<TidewellMenuBarStatusModel> reminders_ =
      std::make_shared<TidewellMenuBarStatusModel>(TidewellMenuBarStatusModel::Options{
          .scheduling = {.isPossible = true, .requestAuthorization = [this] { return answer(isAllowed_); }},
          .capture = [] { return TidewellMenuBarStatusSnapshot(); }});
  std::vector<IgnoredCleanupItem> ignored_;
  std::int64_t permissionSkipCount_ = 0;
  std::function<void()> checkForUpdates_;
  MacAccessPolicy access_ = {.supportsDirectDistributionScans = true};
  std::optional<MacSettingsCategory> category_ = MacSettingsCategory::display;
  std::vector<std::string> calls_;
  ViewDriver driver_{Window{this}, {992, 772}};
};

}  // namespace

TEST_F(SettingsPage, StoresEachChoiceAndShowsItAtOnce) {
  const double height = driver_.find("Appearance").bounds.height;
  driver_.press("Extra Large");
  EXPECT_EQ(stored("tidewell.textScale"), "extraLarge");
  EXPECT_TRUE(driver_.has("Preview at Extra Large size"));
  EXPECT_GT(driver_.find("Appearance").bounds.height, height);

  driver_.press("Dark");
  EXPECT_EQ(stored("tidewell.appearanceMode"), "dark");
  EXPECT_EQ(driver_.find("Dark").isOn, true);
  EXPECT_TRUE(driver_.has("English, Dark, Extra Large text"));

  use("Main animal");
  driver_.press("Fox");
  EXPECT_EQ(stored("tidewell.mainAnimal"), "fox");
  EXPECT_THAT(driver_.readOut(), HasSubstr("\"Main animal\" = \"Fox\""));

  use("Language");
  driver_.choose("Deutsch");
  EXPECT_EQ(stored("tidewell.language"), "de");
  EXPECT_TRUE(driver_.has("Einstellungen")) << driver_.readOut();

  Settings::standard().set("tidewell.appearanceMode", "sepia");
  EXPECT_EQ(driver_.find("System").isOn, true) << "what it doesn't know";
}

TEST_F(SettingsPage, CanBeUsedWithTheKeyboardInTheSmallestWindow) {
  Settings::standard().set("tidewell.language", "de");
  Settings::standard().set("tidewell.textScale", "extraLarge");
  driver_.set(Environment::dynamicTypeSize, DynamicTypeSize::accessibility5);
  driver_.resize({776, 652});
  std::set<std::string> reached;
  for (driver_.key("Tab"); reached.insert(driver_.focused()).second; driver_.key("Tab")) {
    for (const char* arrow : {"Left", "Left", "Left", "Right", "Right", "Right"}) {
      driver_.key(arrow);
      reached.insert(driver_.focused());
    }
  }
  for (const char* control : {"Prüfumfang", "Anzeige", "Sprache", "Dunkel", "Sehr groß", "Haupttier"})
    EXPECT_TRUE(reached.contains(control)) << control << "\n" << driver_.readOut();
}

TEST_F(SettingsPage, ShowsHiddenItemsAgain) {
  ignored_ = {{.id = "a", .displayName = "Old", .path = "/home/mina/Old", .sizeBytes = 2'000'000},
              {.id = "gone", .displayName = "Gone", .path = "/home/mina/Gone"}};
  open("Check Scope");
  EXPECT_THAT(driver_.readOut(), HasSubstr("Custom folders: none, hidden items: 2"));
  EXPECT_THAT(driver_.readOut(), HasSubstr("/home/mina/Old")) << "many are called \"cache\"";
  EXPECT_EQ(driver_.find("Show Again, Old").hint, "/home/mina/Old") << "buttons are heard without their rows";
  driver_.press("Show Again, Gone");
  EXPECT_THAT(calls_, ElementsAre("show gone")) << "nothing has changed";
  driver_.press("Show Again, Old");
  driver_.press("Show All Again");
  EXPECT_THAT(calls_, ElementsAre("show gone", "show a", "scope changed", "show all", "scope changed"));

  ignored_ = {};
  driver_.show(Window{this});
  EXPECT_TRUE(driver_.has("No hidden cleanup candidates."));
  EXPECT_FALSE(driver_.has("Show All Again"));
}

TEST_F(SettingsPage, KeepsWhatIsUnfoldedWhileOtherCategoriesAreOpen) {
  open("Check Scope");
  driver_.press("Protected paths, System and programs protected");
  driver_.press("Custom Folders, Show details");
  open("Display");
  open("Check Scope");
  EXPECT_TRUE(driver_.has(
      "Recent items are skipped, but for the caches of known programs. Symbolic links are skipped, too."));
  EXPECT_EQ(driver_.find("Custom Folders, Show details").value, "Expanded");
}

TEST_F(SettingsPage, SpeaksOfAccessOnlyWhereSomethingCanBeDoneAboutIt) {
  EXPECT_FALSE(driver_.has("Folder Access"));
  permissionSkipCount_ = 3;
  driver_.show(Window{this});
  open("Folder Access");
  EXPECT_THAT(driver_.readOut(), HasSubstr("The latest scan found 3 permission-related skipped items."));
  EXPECT_THAT(driver_.readOut(), Not(HasSubstr("Full Disk Access")));

  desktop_.hasSystemSettings = true;
  driver_.show(Window{this});
  EXPECT_THAT(driver_.readOut(), HasSubstr("Add Pebblo in System Settings, then turn it on"));
  access_.fullDiskAccessStatus = MacFullDiskAccessStatus::probePassed;
  driver_.show(Window{this});
  EXPECT_THAT(driver_.readOut(), HasSubstr("Protected user-location read check passed"));
  driver_.press("Open Settings");

  access_ = {};
  driver_.show(Window{this});
  driver_.press("Select Home Folder");
  EXPECT_FALSE(homeAccess_.grantAccess(home_.makeFolder("Elsewhere")));
  EXPECT_TRUE(driver_.has((*homeAccess_.lastErrorMessage)->in({AppLanguage::english})));
  EXPECT_TRUE(homeAccess_.grantAccess(home_.path()));
  access_.obstacle = "Checking…";
  driver_.show(Window{this});
  EXPECT_ANY_THROW(driver_.press("Revoke Access")) << "a scan goes on with it";
  access_.obstacle = std::nullopt;
  driver_.show(Window{this});
  driver_.press("Revoke Access");
  EXPECT_THAT(calls_, ElementsAre("privacy settings", "grant", "revoke"));
}

TEST_F(SettingsPage, SwitchesRemindersOnWhereTheDesktopShowsThem) {
  constexpr std::string_view row =
      "Storage reminders, Notifies you when free space runs low. Nothing is moved.";
  open("Notifications");
  driver_.press(row);
  ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.has("Storage reminders on"); }));
  EXPECT_EQ(driver_.find(row).isOn, true);
  driver_.press(row);
  EXPECT_TRUE(driver_.has("Storage reminders off"));

  isAllowed_ = false;
  driver_.press(row);
  ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.has("This desktop doesn't show notifications."); }));
  EXPECT_EQ(driver_.find(row).isOn, false);
  EXPECT_THAT(driver_.announced(), ElementsAre("This desktop doesn't show notifications."));
  EXPECT_FALSE(driver_.has("Open Notification Settings"));
}

TEST_F(SettingsPage, LooksForUpdatesOnlyWhereTheProgramHasItsOwn) {
  open("Notifications");
  EXPECT_FALSE(driver_.has("Updates"));
  checkForUpdates_ = [this] { calls_.push_back("updates"); };
  driver_.show(Window{this});
  driver_.press("Check for Updates");
  EXPECT_THAT(calls_, ElementsAre("updates"));
}
