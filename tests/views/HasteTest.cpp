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
      const View it =
          button(text(name) | frame({.width = 100, .height = rowHeight}), [=, this] { log.push_back(name); });
      return (name == "Stop"               ? it | offAtFirst()
              : name == "Delete"           ? it | offUntilCalm()
              : name.starts_with("Remove") ? it | pressedRowByRow()
                                           : it)
             | id(name);
    };
    tree.show(scroll(vstack({.alignment = Alignment::leading, .spacing = 0}, forEach(names, row),
                            Color::clear() | frame({.width = 100, .height = 400})))
              | sheet(panel));
    tree.resize({100, 200});
    paint();
  }
  void paint() {
    tree.update();
    tree.afterPainting();
  }
  /// Lets the test's clock go on to that time, in milliseconds as all times here.
  views::Press pressAt(std::uint64_t time, double y) {
    clock.pass(static_cast<double>(time - std::exchange(time_, time)) / 1000);
    paint();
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
  press(6, 1000, 1050);
  show({"new", "b"});
  press(8, 1200, 1250);
  press(8, 1500, 1550);
  EXPECT_EQ(log, Log{"a"}) << "however often people press";
  press(8, 2500, 2550);
  EXPECT_EQ(log, (Log{"a", "new"}));
}

TEST_F(Haste, RemovesOneRowAfterTheOther) {
  show({"Remove 1", "Remove 2", "Remove 3"});
  press(6, 1000, 1050);
  show({"Remove 2", "Remove 3"});
  press(6, 1250, 1300);
  EXPECT_EQ(log, Log{"Remove 1"}) << "a double click";
  press(6, 1600, 1650);
  show({"Remove 3"});
  press(6, 1950, 2000);
  EXPECT_EQ(log, (Log{"Remove 1", "Remove 2", "Remove 3"}));
}

TEST_F(Haste, TakesThePressOfWhoeverHasWaited) {
  press(6, 1000, 1050);
  show({"Checking"});
  pressAt(4000, 6);
  show({"new"});
  press(6, 4050, 4100);
  EXPECT_EQ(log, (Log{"a", "new"}));
}

TEST_F(Haste, StopsWhatSomebodyWantsStoppedHoweverOftenTheyPress) {
  press(6, 1000, 1050);
  show({"Stop"});
  for (const std::uint64_t time : {1200, 1550, 1900}) press(6, time, time + 50);
  EXPECT_EQ(log, Log{"a"});
  press(6, 2250, 2300);
  EXPECT_EQ(log, (Log{"a", "Stop"}));
  show({"a"});
  for (const std::uint64_t time : {2600, 2950, 3300}) press(6, time, time + 50);
  EXPECT_EQ(log.size(), 2) << "and begins nothing anew";
}

TEST_F(Haste, CountsByWhenPeoplePressHoweverBusyTheProgramIs) {
  pressLate(1000, 5000);
  show({"new"});
  pressLate(1200, 7000);
  pressLate(5000, 7001);
  EXPECT_EQ(log, Log{"a"});
}

TEST_F(Haste, DeletesNothingUntilPeopleHaveSeenItCalmly) {
  show({"Delete", "b"});
  press(6, 900, 950);
  press(18, 1800, 1850);
  press(6, 2700, 2750);
  EXPECT_EQ(log, Log{"b"}) << "wherever they press";
  press(6, 3900, 3950);
  EXPECT_EQ(log, (Log{"b", "Delete"}));
  press(18, 4000, 4050);
  press(6, 4500, 4550);
  EXPECT_EQ(log, (Log{"b", "Delete", "b", "Delete"})) << "and takes each press from then on";
}

TEST_F(Haste, DeletesNothingForAPressThatTheDesktopHeldBack) {
  bool standsStill = false;
  const auto before = std::exchange(views::hasDesktopAnswered, [&] { return !standsStill; });
  show({"Delete"});
  pressAt(500, 6);
  standsStill = true;
  pressAt(3000, 6);
  standsStill = false;
  press(6, 3010, 3060);
  EXPECT_EQ(log, Log());
  press(6, 4200, 4250);
  EXPECT_EQ(log, Log{"Delete"});
  views::hasDesktopAnswered = before;
}

TEST_F(Haste, DeletesNothingForAKeyThatIsHeld) {
  show({"Delete"});
  tree.interaction().moveFocus(true);
  const auto key = [&](std::uint64_t time, bool isRepeat) {
    views::Press press = pressAt(time, 0);
    press.key = {.key = ' ', .text = " ", .isRepeat = isRepeat};
    tree.interaction().key(press);
  };
  key(500, false);
  for (std::uint64_t time = 800; time < 2000; time += 50) key(time, true);
  key(2100, false);
  EXPECT_EQ(log, Log());
  key(3300, false);
  EXPECT_EQ(log, Log{"Delete"}) << "and who means it can do it with the keyboard alone";
}

TEST_F(Haste, TakesNoPressForWhatAMenuHasUncovered) {
  press(30, 0, 50);  // Opens it.
  pressAt(3000, 6);
  tree.interaction().haste().hasUncovered({50, 6});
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
  key(2000, false);
  EXPECT_EQ(log, (Log{"a", "new"}));
}

TEST_F(Haste, LeavesAloneWhatPeopleMean) {
  press(6, 1000, 1050);
  press(18, 1100, 1150);
  press(18, 1200, 1250);
  EXPECT_EQ(log, (Log{"a", "b", "b"})) << "neighbours, and one twice";
  show({"new", "other"});
  press(6, 1300, 1350);
  EXPECT_EQ(log.back(), "new") << "the pointer has moved";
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
