#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <thread>

#include "testsupport/TestFolder.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

struct Counting {
  struct Local {
    int presses = 0;
    bool isOn = false;
    bool isAsking = false;
  };
  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    const bool isPressed = local->presses > 0;
    std::optional<Dialog> question;
    if (local->isAsking) {
      const auto close = [=] { local.set(&Local::isAsking, false); };
      const auto thinkAndClose = [=] {
        std::this_thread::sleep_for(std::chrono::seconds(3));
        close();
      };
      question = {"question",
                  "Delete?",
                  "",
                  {{"Delete", close}, {"Cancel", thinkAndClose, Dialog::Button::Role::cancel}}};
    }
    return vstack({}, text(isPressed ? "Pressed once" : "Not pressed") | accessibilityFocus(isPressed),
                  button("Count",
                         [=] {
                           local.set(&Local::presses, 1);
                           announce("Counted");
                         }),
                  button("Caches", [=] { local.set(&Local::isOn, !local->isOn); })
                      | accessibility({.isOn = local->isOn}),
                  disclosure(text("More"), text("Details")),
                  button("Ask", [=] { local.set(&Local::isAsking, true); }))
           | dialog(question);
  }
};

}  // namespace

/// The window for the test below, which runs it as a program of its own.
TEST(ScreenReader, DISABLED_ShowsAWindow) {
  ViewDriver driver(Counting{}, {400, 300});
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  while (std::chrono::steady_clock::now() < end) {
    driver.settle();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
}

TEST(ScreenReader, HearsFromOutsideWhatEachPressChanges) {
  const TestFolder folder;
  const Path output = folder.path() / "output";
  const std::string program = std::filesystem::read_symlink("/proc/self/exe");
  const std::string command = "dbus-run-session -- /usr/bin/python3 -W ignore " SCREEN_READER_CLIENT " " +
                              program +
                              " --gtest_also_run_disabled_tests"
                              " --gtest_filter=ScreenReader.DISABLED_ShowsAWindow";
  EXPECT_EQ(system((command + " >" + output.bytes() + " 2>/dev/null </dev/null").c_str()), 0);
  EXPECT_EQ(contentOf(output),
            "button Count: Press\n"
            "label Pressed once\n"
            "announced: Counted\n"
            "check box Caches is checked\n"
            "button More is expanded\n"
            "button Cancel is focused, in dialog Delete?\n"
            "nobody waits for what a press does\n");
}
