#include <cmath>
#include <gtest/gtest.h>

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellCheckboxMark.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellFlatBar.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Design/TidewellGroupedList.h"
#include "TidewellUI/Design/TidewellGroupedRow.h"
#include "TidewellUI/Design/TidewellHeroButtonStyle.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Design/TidewellSegmentedControl.h"
#include "testsupport/TestClock.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

const auto& palette = TidewellDesign::palette(TidewellTheme::light);

/// On the light ground, in the standard text size.
View onGround(const View& view) {
  return view | fill(Alignment::topLeading) | background(palette.background)
         | tidewellLook({TidewellAppearanceMode::light, TidewellTextScale::standard, AppLanguage::english});
}

/// How many points of the picture's row `y` have that colour.
int count(const Image& picture, int y, Color color) {
  int found = 0;
  for (int x = 0; x < picture.width(); ++x) found += picture.at(x, y) == color;
  return found;
}

}  // namespace

TEST(TidewellFlatBar, ShowsEvenTheSmallestShareAndNeverMoreThanAll) {
  const struct {
    double fraction;
    int filled;
  } cases[] = {{-0.5, 0}, {std::nan(""), 0}, {0, 0}, {0.001, 3}, {0.4, 80}, {1, 200}, {1.7, 200}};
  for (const auto& [fraction, filled] : cases) {
    ViewDriver driver(onGround(TidewellFlatBar{fraction} | frame({.width = 200})), {220, 20});
    EXPECT_NEAR(count(driver.picture(), 3, palette.ink), filled, 2) << fraction;
    EXPECT_EQ(count(driver.picture(), 3, palette.ink) > 0, filled > 0) << fraction;
  }
}

TEST(TidewellCheckboxMark, ShowsABarForAMixedChoiceEvenWhenItIsOn) {
  const auto picture = [](TidewellCheckboxMark mark) {
    return ViewDriver(onGround(mark), {20, 20}).picture();
  };
  EXPECT_EQ(picture({.isOn = true, .isMixed = true}), picture({.isMixed = true}));
  EXPECT_NE(picture({.isOn = true}), picture({.isMixed = true}));
  EXPECT_EQ(picture({}).at(10, 10), palette.background);
}

TEST(TidewellGroupedRow, IsOneElementThatSaysWhetherItIsChosen) {
  const auto row = [](TidewellRowAccessory accessory) {
    return TidewellGroupedRow{"Caches", "All of them", accessory, text("2 GB")};
  };
  ViewDriver driver(TidewellGroupedList{.title = "Found",
                                        .rows = group(row(TidewellRowAccessory::checkbox(true)),
                                                      row(TidewellRowAccessory::checkbox(false)),
                                                      row(TidewellRowAccessory::chevron()))},
                    {400, 300});
  EXPECT_EQ(driver.readOut(),
            "text \"Found\" header\n"
            "check box \"Caches, All of them, 2 GB\" on\n"
            "check box \"Caches, All of them, 2 GB\" off\n"
            "text \"Caches\"\ntext \"All of them\"\ntext \"2 GB\"\n");
}

TEST(TidewellGroupedList, ShowsALineBetweenRowsAndNothingWithoutAny) {
  const View row = TidewellGroupedRow{"Caches"};
  ViewDriver driver(onGround(TidewellGroupedList{.rows = group(row, View(), row)}), {200, 120});
  int lines = 0;
  for (int y = 0; y < 120; ++y) lines += count(driver.picture(), y, palette.separator) > 150;
  EXPECT_EQ(lines, 1);

  driver.show(onGround(TidewellGroupedList{.rows = View()}));
  EXPECT_EQ(count(driver.picture(), 0, palette.background), 200);
}

TEST(TidewellGroupedList, ShowsWhichRowHasTheFocusAndIsChosenWhenRowsAreButtons) {
  const auto row = [](std::string title, bool isOn) {
    return button(TidewellGroupedRow{std::move(title), {}, TidewellRowAccessory::checkbox(isOn)}, [] {});
  };
  ViewDriver driver(onGround(TidewellGroupedList{.rows = group(row("Caches", false), row("Logs", true))}),
                    {200, 120});
  driver.key("Tab");
  EXPECT_EQ(driver.readOut(), "check box \"Caches\" off focused\ncheck box \"Logs\" on\n");
  // The line around the row isn't cut off at the edges of the list.
  const Image picture = driver.picture();
  for (const int x : {2, 197}) EXPECT_LT(picture.at(x, 20).green, 0.6) << x;
}

TEST(TidewellSegmentedControl, SaysWhatIsChosenAndWritesEveryPress) {
  std::vector<int> written;
  int chosen = 2;
  const Binding<int> selection([&] { return chosen; }, [&](int value) { written.push_back(value); });
  const auto control = [&] {
    return TidewellSegmentedControl<int>{selection, {{1, "Standard"}, {2, "Large"}}};
  };
  ViewDriver driver(control(), {300, 60});
  EXPECT_EQ(driver.readOut(),
            "group \"\" = \"Large\"\n  radio button \"Standard\" off\n  radio button \"Large\" on\n");
  driver.press("Large");
  driver.key("Left");
  driver.key("Space");
  EXPECT_EQ(written, (std::vector{2, 1}));

  chosen = 3;
  driver.show(control());
  EXPECT_FALSE(*driver.find("Standard").isOn || *driver.find("Large").isOn);
}

TEST(TidewellSegmentedControl, DoesntTakeTheStyleOfTheButtonsAroundIt) {
  const View control =
      TidewellSegmentedControl<int>{{[] { return 1; }, [](int) {}}, {{1, "Standard"}, {2, "Large"}}};
  const View among = control | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered});
  EXPECT_EQ(ViewDriver(among, {300, 60}).picture(), ViewDriver(control, {300, 60}).picture());
}

TEST(TidewellGlyphView, IsReadOutOnlyWithALabel) {
  ViewDriver driver(hstack({}, TidewellGlyphView{TidewellGlyph::trash, 16},
                           TidewellGlyphView{TidewellGlyph::warning, 16, "Needs attention"}),
                    {100, 40});
  EXPECT_EQ(driver.readOut(), "image \"Needs attention\"\n");
  EXPECT_EQ(driver.find("Needs attention").bounds.size(), Size(19, 19));
}

TEST(TidewellButtonStyle, KeepsThirtySixPointsToHitAndDimsWhatCantBePressed) {
  for (const auto kind :
       {TidewellButtonKind::primary, TidewellButtonKind::bordered, TidewellButtonKind::quiet}) {
    const View one = button("Go", [] {}) | buttonStyle(TidewellButtonStyle{kind});
    ViewDriver driver(onGround(one), {200, 60});
    EXPECT_EQ(driver.find("Go").bounds.height, 36);
    const Image enabled = driver.picture();
    driver.show(onGround(one | disabled(true)));
    EXPECT_NE(driver.picture(), enabled);
  }
}

TEST(TidewellButtonStyle, TakesClicksInAllOfItsRoundedRectangleAndNoneBeside) {
  int presses = 0;
  ViewDriver driver(onGround(button("Go", [&] { ++presses; })
                             | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet})),
                    {200, 60});
  const Rect place = driver.find("Go").bounds;
  for (const Point inside : {Point(1, 18), Point(8, 1), Point(5, 5)}) driver.press(place.origin() + inside);
  EXPECT_EQ(presses, 3);
  driver.press(place.origin() + Point(1, 1));
  EXPECT_EQ(presses, 3);
}

TEST(TidewellHeroButtonStyle, SinksOntoItsEdgeWhileItIsHeld) {
  struct Held {
    bool isPressed;
    View body(ViewContext& context) const {
      return TidewellHeroButtonStyle{}.body(context, {text("Go"), isPressed, false});
    }
  };
  TestClock clock;
  ViewDriver driver(onGround(Held{false} | padding(10)), {200, 100});
  const auto top = [&] { return driver.picture().at(40, 12) == palette.accent; };
  EXPECT_TRUE(top());
  EXPECT_EQ(driver.picture().at(40, 10 + 56 + 3), palette.primaryButtonLip);

  driver.show(onGround(Held{true} | padding(10)));
  clock.pass(2);
  driver.settle();
  EXPECT_FALSE(top());
  EXPECT_EQ(driver.picture().at(40, 10 + 56 + 3), palette.accent);

  driver.show(onGround(Held{true} | disabled(true) | padding(10)));
  clock.pass(2);
  driver.settle();
  EXPECT_EQ(driver.picture().at(40, 10 + 56 + 3), palette.background);
}
