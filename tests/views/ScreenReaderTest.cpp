#include <chrono>
#include <gtest/gtest.h>
#include <thread>

#include "foundation/ChildProcess.h"
#include "foundation/CurrentProcess.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

namespace {

/// A page with one of everything.
struct Everything {
  struct Local {
    std::string section = "Clean";
    std::string name = "Cat";
    TimeOfDay time = {9, 5};
    int days = 30;
    bool isOn = false;
    bool isDark = false;
    bool isMoved = false;
    bool isAsking = false;
    bool operator==(const Local&) const = default;
  };

  View body(ViewContext& context) const {
    const auto local = context.state<Local>();
    const auto choice = [&](const char* name, bool isDark) {
      return button(name, [=] { local.set(&Local::isDark, isDark); })
             | accessibility({.isOn = local->isDark == isDark, .isOneOfSeveral = true});
    };
    const View sections =
        selectionList<std::string>({"Clean", "Records"}, local.binding(&Local::section),
                                   [](const std::string& name, bool) { return text(name); });
    const View page = vstack({}, textField({.label = "Name", .text = local.binding(&Local::name)}),
                             timeField("Start", local.binding(&Local::time)),
                             stepper({.label = "Days", .value = local.binding(&Local::days)}),
                             group(choice("Light", false), choice("Dark", true)) | oneTabStop(),
                             button("Caches", [=] { local.set(&Local::isOn, !local->isOn); })
                                 | accessibility({.isOn = local->isOn}),
                             disclosure(text("More"), text("Details")),
                             button(local->isMoved ? "Undo" : "Move",
                                    [=] {
                                      announce("Moved to Trash");
                                      local.set(&Local::isMoved, true);
                                    }),
                             button("Ask", [=] { local.set(&Local::isAsking, true); }));
    return vstack({}, sections | accessibility({.label = "Navigation"}),
                  scroll(page) | accessibility({.label = local->section + " page"}))
           | dialog(question(local));
  }

 private:
  static std::optional<Dialog> question(const State<Local>& local) {
    if (!local->isAsking) return std::nullopt;
    const auto close = [=] { local.set(&Local::isAsking, false); };
    const auto thinkAndClose = [=] {
      std::this_thread::sleep_for(std::chrono::seconds(3));
      close();
    };
    return Dialog{.id = "question",
                  .title = "Delete?",
                  .message = "Gone for good.",
                  .buttons = {{"Delete", close}, {"Cancel", thinkAndClose, Dialog::Button::Role::cancel}}};
  }
};

}  // namespace

/// The window for the test below, which runs it as a program of its own.
TEST(ScreenReader, DISABLED_ShowsAWindow) {
  ViewDriver driver(Everything{}, {400, 500});
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  while (std::chrono::steady_clock::now() < end) {
    driver.settle();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
}

TEST(ScreenReader, SaysWhatEachKeyDoes) {
  const TestHome home;
  const auto client =
      ChildProcess{.program = Path("/usr/bin/dbus-run-session"),
                   .arguments = {"--", "/usr/bin/python3", "-B", "-W", "ignore", SCREEN_READER_CLIENT,
                                 CurrentProcess::program().bytes(), "--gtest_also_run_disabled_tests",
                                 "--gtest_filter=ScreenReader.DISABLED_ShowsAWindow"},
                   .keepsErrors = true,
                   .timeout = 120}
          .run();
  ASSERT_TRUE(client);
  EXPECT_EQ(client->status, 0) << client->output << client->errors;
}
