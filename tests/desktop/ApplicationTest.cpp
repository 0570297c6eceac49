#include <QApplication>
#include <QDBusArgument>
#include <QDBusObjectPath>
#include <csignal>
#include <fcntl.h>
#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

#include "TestBus.h"
#include "desktop/Application.h"
#include "desktop/LoginItem.h"
#include "desktop/Notification.h"
#include "desktop/Window.h"
#include "foundation/Clock.h"
#include "foundation/MainQueue.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"
#include "views/Text.h"

namespace {

/// Writes down what it's asked, in the file that the environment names.
class Program final : public ApplicationDelegate {
 public:
  void applicationDidFinishLaunching() override {
    window_.emplace(Window::Options{.title = "Test", .size = {400, 300}}, text("Hello"));
    window_->reveal();
    woke_ = Application::computerWoke().observe([] { note("woke"); });
    if (std::getenv("NOTIFIES")) notify();
    if (std::getenv("TELLS_ITS_PATIENCE")) note(std::to_string(QApplication::doubleClickInterval()));
    note(LoginItem::hasStartedThisProgram() ? "launched at login" : "launched");
  }
  bool applicationShouldGiveWay() override { return std::getenv("GIVES_WAY"); }
  void applicationShouldHandleReopen() override { note("reopened"); }
  TerminateReply applicationShouldTerminate() override {
    note("asked to end");
    if (!std::getenv("HOLDS_ITS_END")) return TerminateReply::now;
    Clock::callAfter(0.5, [] { MainQueue::post([] { Application::replyToShouldTerminate(true); }); });
    return TerminateReply::later;
  }

 private:
  static void note(const std::string& line) {
    const int file = open(std::getenv("NOTES"), O_WRONLY | O_APPEND | O_CREAT, 0600);
    dprintf(file, "%s\n", line.c_str());
    close(file);
  }
  static Task notify() {
    const Notification notification = {"low", "Low", "space"};
    const auto shown = co_await notification.show();
    note(shown ? "shown" : shown.error());
  }

  std::optional<Window> window_;
  Observation woke_;
};

class StartedProgram {
 public:
  explicit StartedProgram(const Path& folder, const char* variable = nullptr, const char* argument = nullptr)
      : process_([&] {
          setenv("TMPDIR", folder.c_str(), 1);
          const int nowhere = open("/dev/null", O_WRONLY);
          dup2(nowhere, STDOUT_FILENO);
          dup2(nowhere, STDERR_FILENO);
          setenv("NOTES", (folder / "notes").c_str(), 1);
          if (variable) setenv(variable, "1", 1);
          execl("/proc/self/exe", "desktop_tests", "--gtest_filter=Program.DISABLED_Runs",
                "--gtest_also_run_disabled_tests", argument, nullptr);
        }) {}
  Fork* operator->() { return &process_; }

 private:
  Fork process_;
};

class Life : public testing::Test {
 protected:
  Life() { TestBus::start(); }

  std::vector<std::string> notes() const {
    std::ifstream file((folder / "notes").bytes());
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) lines.push_back(line);
    return lines;
  }
  bool comesTo(const std::vector<std::string>& lines) const {
    return TestBus::runUntil([&] { return notes() == lines; });
  }

  const TestFolder folder;
};

TEST_F(Life, ASecondStartBringsTheFirstProgramForwardAndEnds) {
  StartedProgram first(folder.path());
  ASSERT_TRUE(comesTo({"launched"}));
  EXPECT_TRUE(StartedProgram(folder.path())->succeeded());
  EXPECT_TRUE(comesTo({"launched", "reopened"}));
}

TEST_F(Life, GivesSlowHandsTimeForADoubleClick) {
  StartedProgram program(folder.path(), "TELLS_ITS_PATIENCE");
  EXPECT_TRUE(comesTo({"600", "launched"}));
}

TEST_F(Life, ALoginItemSaysSoAndLeavesARunningProgramWhereItIs) {
  StartedProgram first(folder.path(), nullptr, "--at-login");
  ASSERT_TRUE(comesTo({"launched at login"}));
  EXPECT_TRUE(StartedProgram(folder.path(), nullptr, "--at-login")->succeeded());
  EXPECT_TRUE(StartedProgram(folder.path())->succeeded());
  EXPECT_TRUE(comesTo({"launched at login", "reopened"}));
}

TEST_F(Life, AStartThatAsksToQuitEndsTheProgramIfThereIsOne) {
  const std::string quit(Application::quitMark);
  EXPECT_TRUE(StartedProgram(folder.path(), nullptr, quit.c_str())->succeeded());
  EXPECT_TRUE(notes().empty());
  StartedProgram program(folder.path());
  ASSERT_TRUE(comesTo({"launched"}));
  EXPECT_TRUE(StartedProgram(folder.path(), nullptr, quit.c_str())->succeeded());
  EXPECT_TRUE(program->succeeded());
  EXPECT_EQ(notes().back(), "asked to end");
}

TEST_F(Life, ASecondStartHandsOnWhatTheDesktopCallsIt) {
  FakeService running("org.example.Test", "/org/example/Test");
  running.answers["Activate"] = {};
  StartedProgram second(folder.path(), "DESKTOP_STARTUP_ID");
  ASSERT_TRUE(TestBus::runUntil([&] { return !running.calls.empty(); }));
  EXPECT_EQ(qdbus_cast<QVariantMap>(running.calls[0].second[0])["desktop-startup-id"].toString(), "1");
  EXPECT_TRUE(second->succeeded());
}

TEST_F(Life, ASecondStartTakesOverFromAProgramThatIsEnding) {
  StartedProgram first(folder.path(), "HOLDS_ITS_END");
  ASSERT_TRUE(comesTo({"launched"}));
  first->signal(SIGTERM);
  ASSERT_TRUE(comesTo({"launched", "asked to end"}));
  const StartedProgram second(folder.path(), nullptr, "--at-login");
  EXPECT_TRUE(comesTo({"launched", "asked to end", "launched at login"}));
}

TEST_F(Life, ASecondStartTakesOverFromAProgramThatGivesWay) {
  StartedProgram first(folder.path(), "GIVES_WAY");
  ASSERT_TRUE(comesTo({"launched"}));
  const StartedProgram second(folder.path());
  EXPECT_TRUE(comesTo({"launched", "asked to end", "launched"}));
  EXPECT_TRUE(first->succeeded());
}

TEST_F(Life, ASignalToEndIsAQuestionAndNoSuddenDeath) {
  for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
    StartedProgram program(folder.path(), "HOLDS_ITS_END");
    ASSERT_TRUE(TestBus::runUntil([&] { return !notes().empty() && notes().back() == "launched"; }));
    program->signal(signal);
    EXPECT_TRUE(program->succeeded());
    EXPECT_EQ(notes().back(), "asked to end");
  }
}

TEST_F(Life, TheEndOfTheSessionAsksOnlyOnceItIsDecided) {
  const QString name = "org.gnome.SessionManager";
  FakeService manager(name, "/org/gnome/SessionManager");
  manager.answers["RegisterClient"] = {
      QVariant::fromValue(QDBusObjectPath("/org/gnome/SessionManager/Client1"))};
  StartedProgram program(folder.path());
  ASSERT_TRUE(TestBus::runUntil([&] { return manager.calls.size() == 1; }));
  ASSERT_TRUE(comesTo({"launched"}));

  // Asked again and again, since it may not listen yet.
  ASSERT_TRUE(TestBus::runUntil([&] {
    manager.send("/org/gnome/SessionManager/Client1", name + ".ClientPrivate", "QueryEndSession", {0u});
    return manager.calls.size() > 1;
  }));
  EXPECT_EQ(manager.calls.back().first, "EndSessionResponse");
  EXPECT_EQ(notes().back(), "launched");

  manager.send("/org/gnome/SessionManager/Client1", name + ".ClientPrivate", "EndSession", {0u});
  EXPECT_TRUE(program->succeeded());
  EXPECT_EQ(notes().back(), "asked to end");
}

TEST_F(Life, AClickOnOneOfItsNotificationsBringsTheProgramForward) {
  const QString name = "org.freedesktop.Notifications";
  FakeService desktop(name, "/org/freedesktop/Notifications");
  desktop.answers = {{"GetCapabilities", {QStringList()}}, {"Notify", {7u}}};
  StartedProgram program(folder.path(), "NOTIFIES");
  ASSERT_TRUE(comesTo({"launched", "shown"}));
  desktop.send("/org/freedesktop/Notifications", name, "ActionInvoked", {6u, "default"});
  desktop.send("/org/freedesktop/Notifications", name, "ActionInvoked", {7u, "default"});
  EXPECT_TRUE(comesTo({"launched", "shown", "reopened"}));
}

TEST_F(Life, HearsThatTheComputerWakesAndGoesDown) {
  FakeService login("org.freedesktop.login1", "/org/freedesktop/login1");
  const auto say = [&](const char* what, bool isStarting) {
    login.send("/org/freedesktop/login1", "org.freedesktop.login1.Manager", what, {isStarting});
  };
  StartedProgram program(folder.path());
  ASSERT_TRUE(comesTo({"launched"}));
  say("PrepareForSleep", true);
  say("PrepareForSleep", false);
  ASSERT_TRUE(comesTo({"launched", "woke"}));
  say("PrepareForShutdown", true);
  EXPECT_TRUE(program->succeeded());
  EXPECT_EQ(notes().back(), "asked to end");
}

}  // namespace

/// What the tests below start as a process of its own.
TEST(Program, DISABLED_Runs) {
  Program program;
  Application::run({.name = "Test", .identifier = "org.example.Test"}, program);
}
