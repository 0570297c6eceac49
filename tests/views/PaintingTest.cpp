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
               text("Step " + std::to_string(step)) |
                   foreground(step % 2 ? Color::hex(0xC4281C) : Color::black()),
               Color::hex(0x498FE4) | frame({.width = 20.0 + 30 * step, .height = 8}) |
                   animation(Animation::easeOut(0.2), step),
               hstack({}, button("Turn", [=] { local.set(&Local::isTurned, !local->isTurned); }),
                      Color::black() | frame({.width = 24, .height = 6}) | rotated(local->isTurned ? 90 : 0) |
                          offset(local->isTurned ? 12 : 0, 0) | opacity(local->isTurned ? 0.5 : 1)),
               button("Note", [=] { local.set(&Local::isNoted, !local->isNoted); }),
               when(local->isNoted,
                    [] { return text("A note that pushes the rest down") | frame({.width = 90}); }),
               scroll(forEach(std::vector{1, 2, 3, 4, 5, 6},
                              [](int row) { return text("Row " + std::to_string(row)); })) |
                   frame({.width = 100, .height = 50}) | clipped(roundedRectangle(8))) |
           padding(12) | fill(Alignment::topLeading) | background(Color::hex(0xFBF4E8));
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
