#include <gmock/gmock.h>

#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

/// Everything that people press or turn, in a page that is too long for its window.
struct Page {
  struct Local {
    bool isTicked = false;
    int days = 7;
    TimeOfDay time = {9, 5};
  };
  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    return scroll(vstack({},
                         button("Row", [=] { local.set(&Local::isTicked, !local->isTicked); })
                             | accessibility({.isOn = local->isTicked}),
                         stepper({.label = "Days", .value = local.binding(&Local::days)}),
                         timeField("Time", local.binding(&Local::time)),
                         Color::clear() | frame({.height = 600})));
  }
};

}  // namespace

TEST(Fingers, EitherScrollOrPress) {
  ViewDriver driver(Page{}, {200, 300});
  const std::string before = driver.readOut();
  for (const char* name : {"Row", "Days", "Time"}) {
    const double place = driver.find(name).bounds.y;
    driver.swipe(name, 60);
    EXPECT_LT(driver.find(name).bounds.y, place - 30) << name;
    driver.swipe(name, -200);
    EXPECT_EQ(driver.find(name).bounds.y, place) << "back at the beginning";
    EXPECT_EQ(driver.readOut(), before) << name;
  }
  driver.tap("Row");
  driver.tap("Days");
  EXPECT_TRUE(driver.find("Row").isOn.value());
  EXPECT_EQ(driver.find("Days").value, "8");
  driver.tap("Time");
  EXPECT_EQ(driver.focused(), "Time");
}
