#include <gtest/gtest.h>

#include "testsupport/TestClock.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

/// A page on which much can change.
struct Page {
  struct Local {
    int step = 0;
    bool isTurned = false;
    bool isNoted = false;
  };

  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    const int step = local->step;
    const auto card =
        roundedRectangle(12).filled(Color::white(), Shadow{Color::black().withOpacity(0.3), 8, {0, 4}});
    return vstack(
               {.alignment = Alignment::leading, .spacing = 6},
               button("Count", [=] { local.set(&Local::step, step + 1); }) | padding(6) | background(card),
               text("Step " + std::to_string(step))
                   | foreground(step % 2 ? Color::hex(0xC4281C) : Color::black()),
               Color::hex(0x498FE4) | frame({.width = 20.0 + 30 * step, .height = 8})
                   | animation(Animation::easeOut(0.2), step),
               hstack({}, button("Turn", [=] { local.set(&Local::isTurned, !local->isTurned); }),
                      Color::black() | frame({.width = 24, .height = 6}) | rotated(local->isTurned ? 90 : 0)
                          | offset(local->isTurned ? 12 : 0, 0) | opacity(local->isTurned ? 0.5 : 1)),
               button("Note", [=] { local.set(&Local::isNoted, !local->isNoted); }),
               when(local->isNoted,
                    [] { return text("A note that pushes the rest down") | frame({.width = 90}); }),
               scroll(forEach(std::vector{1, 2, 3, 4, 5, 6},
                              [](int row) { return text("Row " + std::to_string(row)); }))
                   | frame({.width = 100, .height = 50}) | clipped(roundedRectangle(8)))
           | padding(12) | fill(Alignment::topLeading) | background(Color::hex(0xFBF4E8));
  }
};

}  // namespace

TEST(Painting, LeavesNothingOldOnTheScreen) {
  TestClock clock;
  ViewDriver driver(Page{}, {260, 320});
  const auto expectClean = [&](const std::string& after) {
    EXPECT_EQ(driver.screen(), driver.picture()) << "after " << after;
  };
  expectClean("the start");
  for (const char* name : {"Count", "Turn", "Note", "Count", "Turn", "Note"}) {
    driver.press(name);
    clock.pass(0.1);
    expectClean(std::string(name) + ", half way");
    clock.pass(0.3);
    expectClean(name);
  }
  driver.scroll("Row 1", 25);
  expectClean("scrolling");
  driver.key("Tab");
  expectClean("moving the focus");
  driver.key("Tab");
  expectClean("moving the focus on");
}

TEST(Scroll, ShadesTheEdgesBeyondWhichThereIsMore) {
  const auto page = [](double height) { return scroll(Color::white() | frame({.height = height})); };
  ViewDriver driver(page(100), {200, 100});
  const auto shaded = [&] {
    const Image picture = driver.picture();
    return std::pair(picture.at(100, 0) != Color::white(), picture.at(100, 99) != Color::white());
  };
  EXPECT_EQ(shaded(), std::pair(false, false));
  driver.show(page(300));
  EXPECT_EQ(shaded(), std::pair(false, true));
  driver.key("End");
  EXPECT_EQ(shaded(), std::pair(true, false));
}

TEST(Symbols, StandAtTheHeightOfCapitalLetters) {
  Outline square;
  square.addRect({6, 6, 12, 12});
  // The middle of what is painted in the columns from `start` to `end`.
  const auto middle = [](const Image& picture, int start, int end) {
    int top = picture.height();
    int bottom = 0;
    for (int y = 0; y < picture.height(); ++y) {
      for (int x = start; x < end; ++x) {
        if (picture.at(x, y).red > 0.5) continue;
        top = std::min(top, y);
        bottom = y + 1;
      }
    }
    return (top + bottom) / 2.0;
  };
  for (const double size : {11.0, 14.0, 20.0, 33.0}) {
    ViewDriver driver(
        hstack({.alignment = Alignment::firstTextBaseline, .spacing = 0}, text("H") | frame({.width = 40}),
               symbol({.filled = square}) | frame({.width = 40}))
            | font({size}) | background(Color::white()),
        {80, 60});
    EXPECT_NEAR(middle(driver.picture(), 0, 40), middle(driver.picture(), 40, 80), 1) << size;
  }
}
