#include <gmock/gmock.h>
#include <utility>

#include "testsupport/TestClock.h"
#include "views/ViewDriver.h"
#include "views/Views.h"
#include "views/tree/ViewTree.h"

namespace {

using Log = std::vector<std::string>;

/// Somebody presses buttons that stand close below each other, at places and times of their own.
class Haste : public testing::Test {
 protected:
  Haste() { show({"a", "b"}); }

  void show(const Log& names, const View& panel = {}) {
    const auto row = [this](const std::string& name) {
      return button(text(name) | frame({.width = 100, .height = rowHeight}),
                    [=, this] { log.push_back(name); })
             | environment(views::isUnhurriedKey, name == "Delete") | id(name);
    };
    tree.show(scroll(vstack({.alignment = Alignment::leading, .spacing = 0}, forEach(names, row),
                            Color::clear() | frame({.width = 100, .height = 400})))
              | sheet(panel));
    tree.resize({100, 200});
    tree.update();
    tree.afterPainting();
  }
  /// Lets the test's clock go on to that time, in milliseconds as all times here.
  views::Press pressAt(std::uint64_t time, double y) {
    clock.pass(static_cast<double>(time - std::exchange(time_, time)) / 1000);
    return {.time = Clock::uptime() / 1'000'000, .position = {50, y}};
  }
  void press(double y, std::uint64_t start, std::uint64_t end) {
    tree.interaction().pointerPressed(pressAt(start, y));
    tree.interaction().pointerReleased(pressAt(end, y));
  }
  /// The program was busy, and gets to it only then.
  void pressLate(std::uint64_t time, std::uint64_t arrival) {
    views::Press press = pressAt(arrival, 6);
    press.time -= arrival - time;
    tree.interaction().pointerPressed(press);
    tree.interaction().pointerReleased(press);
  }

  static constexpr double rowHeight = 12;
  TestClock clock;
  const ViewDriver toolkit{View(), {10, 10}};
  views::ViewTree tree{[] {}};
  Log log;

 private:
  std::uint64_t time_ = 0;
};

}  // namespace

TEST_F(Haste, TakesNoPressForWhatThePressBeforeHasBrought) {
  press(6, 1000, 1700);
  show({"new", "b"});
  press(8, 1800, 1850);
  press(8, 2050, 2090);
  EXPECT_EQ(log, Log{"a"}) << "counted from when it came up";
  press(8, 2150, 2200);
  EXPECT_EQ(log, (Log{"a", "new"})) << "whoever goes on pressing means it";
}

TEST_F(Haste, TakesNoPressForWhatHasComeUpLongAfterThePressBefore) {
  press(6, 1000, 1050);
  show({"Checking"});
  pressAt(4000, 6);
  show({"new"});
  press(6, 4300, 4350);
  EXPECT_EQ(log, Log{"a"});
}

TEST_F(Haste, CountsFromWhenAHiddenWindowIsBack) {
  press(6, 1000, 1050);
  tree.setShown(false);
  show({"new"});
  pressAt(5000, 6);
  tree.setShown(true);
  tree.update();
  tree.afterPainting();
  press(6, 5200, 5250);
  EXPECT_EQ(log, Log{"a"});
  press(6, 5450, 5500);
  EXPECT_EQ(log, (Log{"a", "new"}));
}

TEST_F(Haste, LetsPeopleDoTheSameToOneRowAfterTheOther) {
  show({"Remove, a", "Remove, b", "Remove, c"});
  press(6, 1000, 1080);
  show({"Remove, b", "Remove, c"});
  press(6, 1200, 1250);
  EXPECT_EQ(log, Log{"Remove, a"}) << "a double click";
  press(6, 1350, 1430);
  show({"Remove, c"});
  pressLate(1700, 1800);
  EXPECT_EQ(log, (Log{"Remove, a", "Remove, b", "Remove, c"}));
  show({"Remove, d"});
  press(6, 2050, 2130);
  EXPECT_EQ(log.back(), "Remove, d") << "people press when they press, however busy the program is";
}

TEST_F(Haste, WaitsLongerWhereNothingCanBeTakenBack) {
  press(6, 1000, 1050);
  show({"Delete"});
  press(6, 1950, 2000);
  press(6, 2300, 2350);
  EXPECT_EQ(log, Log{"a"}) << "people have to stop pressing first";
  press(6, 3350, 3400);
  EXPECT_EQ(log, (Log{"a", "Delete"}));
}

TEST_F(Haste, GivesPeopleTheTimeThatABusyProgramTook) {
  pressLate(1000, 5000);
  show({"Delete"});
  pressLate(2500, 5001);
  pressLate(4000, 5002);
  EXPECT_EQ(log, Log{"a"}) << "all three came before anything could be seen";
  pressLate(6500, 6500);
  EXPECT_EQ(log, (Log{"a", "Delete"}));

  pressAt(8500, 6);
  show({"new"});
  pressLate(8400, 8501);
  pressLate(8700, 9500);
  EXPECT_EQ(log.size(), 2) << "it took two seconds to paint, and stood still again after that";
}

TEST_F(Haste, TakesNoPressForWhatAMenuHasUncovered) {
  press(30, 0, 50);  // Opens it.
  pressAt(3000, 6);
  tree.interaction().haste().hasUncovered({50, 6});
  tree.afterPainting();
  press(6, 3200, 3200);
  EXPECT_EQ(log, Log());
  press(30, 3300, 3300);
  press(6, 3350, 3350);
  EXPECT_EQ(log, Log{"a"}) << "the pointer has been elsewhere";
}

TEST_F(Haste, TakesAHeldKeyForOnePress) {
  const auto key = [&](std::uint64_t time, bool isRepeat) {
    views::Press press = pressAt(time, 0);
    press.key = {.key = ' ', .isRepeat = isRepeat};
    tree.interaction().key(press);
  };
  tree.interaction().moveFocus(true);
  key(1000, false);
  show({"new"});
  for (const std::uint64_t time : {1500, 1530, 1560}) key(time, true);
  EXPECT_EQ(log, Log{"a"});
  key(1700, false);
  EXPECT_EQ(log, (Log{"a", "new"}));
}

TEST_F(Haste, LeavesAloneWhatPeopleMean) {
  press(10, 1000, 1050);
  press(14, 1100, 1150);
  press(14, 1200, 1250);
  EXPECT_EQ(log, (Log{"a", "b", "b"})) << "neighbours, and one twice";
  show({"new", "other"});
  press(2, 1300, 1350);
  EXPECT_EQ(log.back(), "new") << "the pointer has moved";
  show({"c", "d"});
  tree.interaction().scroll({50, 2}, {0, rowHeight});
  tree.update();
  press(2, 1400, 1450);
  EXPECT_EQ(log.back(), "d") << "the wheel has turned";
}

TEST_F(Haste, LeavesAloneWhatPeopleGoOnToByTab) {
  for (const std::uint64_t time : {1000, 1100}) {
    tree.interaction().moveFocus(true);
    tree.interaction().key({.time = time, .key = {.key = ' '}});
  }
  EXPECT_EQ(log, (Log{"a", "b"}));
}

TEST_F(Haste, LetsAFingerPressOnlyWhatItHasComeDownOn) {
  const views::Press tap = {.time = 1000, .position = {50, 6}, .reach = 25};
  tree.interaction().fingerPressed(tap);
  show({"new", "b"});
  tree.interaction().fingerLifted(tap);
  EXPECT_EQ(log, Log());
}

TEST_F(Haste, PressesNothingThatWasCoveredMeanwhile) {
  tree.interaction().pointerPressed({.time = 1000, .position = {50, 6}});
  show({"a", "b"}, text("Wait"));
  tree.interaction().pointerReleased({.time = 1500, .position = {50, 6}});
  EXPECT_EQ(log, Log());
}

TEST(Presses, CountEachWhenTheyComeAllAtOnce) {
  struct Counter {
    View body(ViewContext& context) const {
      const auto count = context.state<int>();
      return button(std::to_string(*count), [=, next = *count + 1] { count.set(next); });
    }
  };
  ViewDriver driver(Counter(), {100, 100});
  driver.pressTwice({50, 50});
  EXPECT_TRUE(driver.has("2"));
}

TEST(Presses, CountOnceForAKeyThatIsHeld) {
  int count = 0;
  ViewDriver driver(button("Remove", [&] { ++count; }), {100, 100});
  driver.key("Tab");
  driver.hold("Space");
  EXPECT_EQ(count, 1);
  driver.hold("Space");
  EXPECT_EQ(count, 2);
}
