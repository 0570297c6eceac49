#include <gmock/gmock.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Page/MacSettingsCategoryRow.h"
#include "TidewellUI/Page/MacSettingsDisclosureRow.h"
#include "TidewellUI/Page/MacSettingsGroup.h"
#include "TidewellUI/Page/MacSettingsOptionalObserver.h"
#include "TidewellUI/Page/MacSettingsToggleRow.h"
#include "TidewellUI/Page/MacSettingsValueRow.h"
#include "TidewellUI/Page/Membership.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

const TidewellLook look = {TidewellAppearanceMode::light, TidewellTextScale::standard, AppLanguage::english};

View shown(const View& view) {
  return view | fill(Alignment::topLeading) | tidewellLook(look);
}

/// A page that remembers which explanations are open.
struct Page {
  std::set<MacSettingsInfoKey> open = {};

  MacSettingsInfo info(MacSettingsInfoKey key) {
    const Binding<std::set<MacSettingsInfoKey>> keys([this] { return open; },
                                                     [this](auto value) { open = value; });
    return {key, membership(keys, key), {AppLanguage::english}};
  }
};

}  // namespace

TEST(MacSettingsToggleRow, LeavesItsMarkToWhoeverOwnsIt) {
  int presses = 0;
  const auto row = [&](bool isOn) {
    return MacSettingsToggleRow{
        .title = "Notices", .detail = "All of them", .isOn = isOn, .action = [&] { ++presses; }};
  };
  ViewDriver driver(shown(row(false)), {400, 200});
  driver.press("Notices, All of them");
  EXPECT_EQ(presses, 1);
  EXPECT_EQ(driver.readOut(), "check box \"Notices, All of them\" off focused\n");
  driver.show(shown(row(true)));
  EXPECT_EQ(driver.readOut(), "check box \"Notices, All of them\" on focused\n");

  driver.show(shown(row(true) | disabled(true)));
  EXPECT_ANY_THROW(driver.press("Notices, All of them"));
  EXPECT_EQ(presses, 1);
}

TEST(MacSettingsToggleRow, SaysWhichChoiceItIs) {
  ViewDriver driver(
      shown(MacSettingsToggleRow{
          .title = "Trash", .mark = MacSettingsRowMark::singleChoice("Choice 1 of 2"), .action = [] {}}),
      {400, 100});
  EXPECT_EQ(driver.readOut(), "radio button \"Trash\" = \"Choice 1 of 2\" off\n");
}

TEST(MacSettingsToggleRow, UnfoldsItsExplanationWithoutBeingPressed) {
  Page page;
  int presses = 0;
  const auto row = [&] {
    return shown(MacSettingsToggleRow{.title = "Notices",
                                      .info = page.info(MacSettingsInfoKey::agentThresholds),
                                      .action = [&] { ++presses; }});
  };
  ViewDriver driver(row(), {400, 200});
  EXPECT_EQ(driver.find("Notices, Show details").value, "Collapsed");
  driver.key("Tab");
  driver.key("Tab");
  driver.key("Space");
  EXPECT_EQ(page.open, (std::set{MacSettingsInfoKey::agentThresholds}));
  driver.show(row());
  EXPECT_EQ(driver.find("Notices, Show details").value, "Expanded");
  EXPECT_TRUE(driver.has(explanation(MacSettingsInfoKey::agentThresholds, {AppLanguage::english})));
  EXPECT_EQ(presses, 0);
}

TEST(MacSettingsRow, GivesItsControlALineOfItsOwnRatherThanCuttingTheText) {
  const View row =
      MacSettingsRow{.title = "Language", .detail = "Of all texts", .trailing = button("English", [] {})};
  ViewDriver driver(shown(row), {500, 300});
  const auto isBelow = [&] { return driver.find("English").bounds.y > driver.find("Of all texts").bounds.y; };
  EXPECT_FALSE(isBelow());
  driver.resize({150, 300});
  EXPECT_TRUE(isBelow());
}

TEST(MacSettingsRow, LinesControlsUpWithAndWithoutAnInfoButton) {
  Page page;
  const auto row = [&](const char* control, std::optional<MacSettingsInfo> info) {
    return MacSettingsRow{
        .title = "Row", .info = info, .reservesInfoSlot = true, .trailing = button(control, [] {})};
  };
  ViewDriver driver(
      shown(MacSettingsGroup{
          .rows = group(row("One", page.info(MacSettingsInfoKey::mainAnimal)), row("Two", {}))}),
      {500, 300});
  EXPECT_EQ(driver.find("One").bounds.right(), driver.find("Two").bounds.right());
}

TEST(MacSettingsDisclosureRow, ShowsItsContentOnlyWhileItsOpen) {
  bool isOpen = false;
  const auto row = [&] {
    return shown(MacSettingsDisclosureRow{
        "Protected", {}, {[&] { return isOpen; }, [&](bool value) { isOpen = value; }}, text("~/Mail")});
  };
  ViewDriver driver(row(), {400, 200});
  EXPECT_EQ(driver.readOut(), "button \"Protected\" = \"Collapsed\" collapsed\n");
  driver.press("Protected");
  driver.show(row());
  EXPECT_EQ(driver.readOut(), "button \"Protected\" = \"Expanded\" expanded focused\ntext \"~/Mail\"\n");
}

TEST(MacSettingsValueRow, IsReadAsOneTitleWithItsValue) {
  ViewDriver driver(shown(MacSettingsValueRow{"Status", "On", "Since today"}), {400, 100});
  EXPECT_EQ(driver.readOut(), "text \"Status\" = \"On, Since today\"\n");
}

TEST(MacSettingsCategoryRow, ShowsTheKeyboardFocusByItself) {
  const View rows = vstack({}, MacSettingsCategoryRow{TidewellSymbol::bell, "Notices", true, [] {}},
                           MacSettingsCategoryRow{TidewellSymbol::folder, "Folders", false, [] {}});
  ViewDriver driver(shown(rows | padding(10)), {300, 150});
  const Image before = driver.picture();
  driver.key("Tab");
  EXPECT_NE(driver.picture(), before);
  EXPECT_EQ(driver.readOut(), "radio button \"Notices\" on focused\nradio button \"Folders\" off\n");
}

TEST(MacSettingsOptionalObserver, FollowsAModelAndDoesWithoutOne) {
  struct Model : Observable {
    Published<int> count{this, 1};
  };
  Model model;
  const auto content = [&] { return text(std::to_string(*model.count)); };
  ViewDriver driver(MacSettingsOptionalObserver{&model, content}, {100, 50});
  model.count = 2;
  EXPECT_TRUE(driver.has("2"));
  driver.show(MacSettingsOptionalObserver{nullptr, content});
  EXPECT_TRUE(driver.has("2"));
}
