#include <QDBusMetaType>
#include <QDBusPendingCallWatcher>
#include <QDBusUnixFileDescriptor>
#include <QDBusVariant>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <poll.h>
#include <sys/stat.h>
#include <unistd.h>

#include "TestBus.h"
#include "desktop/DesktopAppearance.h"
#include "desktop/FileManager.h"
#include "desktop/LoginItem.h"
#include "desktop/Notification.h"
#include "desktop/SuddenTermination.h"
#include "desktop/TestDesktop.h"
#include "desktop/toolkit/Appearance.h"
#include "desktop/toolkit/Bus.h"
#include "foundation/ChildProcess.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/MainQueue.h"
#include "foundation/Trash.h"
#include "foundation/Volume.h"
#include "testsupport/TestHome.h"

using testing::_;
using testing::ElementsAre;
using testing::Pair;

namespace {

class Services : public testing::Test {
 protected:
  Services() { TestBus::start(); }

  /// What the task ends with.
  template <class Value>
  static Value resultOf(TaskOf<Value> task) {
    const auto result = std::make_shared<std::optional<Value>>();
    keep(std::move(task), result);
    EXPECT_TRUE(TestBus::runUntil([&] { return result->has_value(); }));
    return result->value();
  }

 private:
  template <class Value>
  static Task keep(TaskOf<Value> task, std::shared_ptr<std::optional<Value>> result) {
    Value value = co_await task;
    result->emplace(std::move(value));
  }
};

TEST_F(Services, TheFileManagerShowsSeveralThingsInOneWindow) {
  FakeService manager("org.freedesktop.FileManager1", "/org/freedesktop/FileManager1");
  manager.answers = {{"ShowItems", {}}, {"ShowFolders", {}}};
  const std::vector<Path> items = {Path("/a b/50%.txt"), Path("/a b/#1;\xFF")};
  EXPECT_TRUE(resultOf(FileManager::select(items)));
  const Path trash = Trash::ofHome().folder();
  EXPECT_TRUE(resultOf(FileManager::select({trash / "a", trash / "b"})));
  qputenv("XDG_CURRENT_DESKTOP", "KDE");
  EXPECT_TRUE(resultOf(FileManager::select(items)));
  qunsetenv("XDG_CURRENT_DESKTOP");

  ASSERT_EQ(manager.calls.size(), 3u);
  EXPECT_EQ(manager.calls[0].first, "ShowFolders") << "or it would open one for each";
  EXPECT_EQ(manager.calls[0].second[0].toStringList(), QStringList("file:///a%20b"));
  EXPECT_EQ(manager.calls[1].second[0].toStringList(), QStringList("trash:///"));
  EXPECT_EQ(manager.calls[2].first, "ShowItems");
  EXPECT_EQ(manager.calls[2].second[0].toStringList(),
            QStringList({"file:///a%20b/50%25.txt", "file:///a%20b/%231;%FF"}));
}

TEST_F(Services, OnKdesWaylandTheFileManagerComesForwardWithWhatItShowsAlready) {
  struct WindowManager : FakeService {
    using FakeService::FakeService;
    bool handleMessage(const QDBusMessage& call, const QDBusConnection& connection) override {
      if (call.member() == "run")
        wasThere = itemExists(Path(calls.back().second[0].toString().toStdString()));
      return FakeService::handleMessage(call, connection);
    }
    bool wasThere = false;
  };
  WindowManager windows("org.kde.KWin", "/Scripting");
  windows.answers = {{"loadScript", {7}}, {"run", {}}, {"unloadScript", {true}}};
  FakeService manager("org.freedesktop.FileManager1", "/org/freedesktop/FileManager1");
  const auto showOn = [&](const char* desktop, const char* display) {
    qputenv("XDG_CURRENT_DESKTOP", desktop);
    if (display) qputenv("WAYLAND_DISPLAY", display);
    const bool isShown = resultOf(FileManager::open(Path("/a")));
    qunsetenv("WAYLAND_DISPLAY");
    qunsetenv("XDG_CURRENT_DESKTOP");
    return isShown;
  };
  EXPECT_FALSE(showOn("KDE", "wayland-0"));
  manager.answers = {{"ShowFolders", {}}};
  EXPECT_TRUE(showOn("KDE", nullptr));
  EXPECT_TRUE(showOn("GNOME", "wayland-0"));
  EXPECT_TRUE(windows.calls.empty());
  EXPECT_TRUE(showOn("KDE", "wayland-0"));
  EXPECT_TRUE(TestBus::runUntil([&] { return windows.calls.size() == 6; })) << "the first may be too early";
  EXPECT_THAT(windows.calls, ElementsAre(Pair("loadScript", _), Pair("run", _), Pair("unloadScript", _),
                                         Pair("loadScript", _), Pair("run", _), Pair("unloadScript", _)));
  EXPECT_TRUE(windows.wasThere) << "it's read only then";
}

TEST_F(Services, KdeHearsThatTheTrashHasChanged) {
  QStringList places;
  const Observation kde =
      bus::observe(QDBusConnection::connectToBus(QDBusConnection::SessionBus, "kde"),
                   {"", "/", "org.kde.KDirNotify", "FilesAdded"},
                   [&](const QVariantList& values) { places << values.value(0).toString(); });
  FileManager::noteTrashChange();
  EXPECT_TRUE(TestBus::runUntil([&] { return !places.isEmpty(); }));
  EXPECT_EQ(places, QStringList("trash:/"));
}

TEST_F(Services, WhatLiesInTheTrashIsShownWhereItCanBeRestored) {
  FakeService manager("org.freedesktop.FileManager1", "/org/freedesktop/FileManager1");
  manager.answers = {{"ShowItems", {}}};
  const Path trash = Trash::ofHome().folder();
  const auto addressOf = [&](const Path& item) {
    EXPECT_TRUE(resultOf(FileManager::select({item})));
    return manager.calls.back().second[0].toStringList().join(' ').toStdString();
  };
  EXPECT_EQ(addressOf(trash / "50% \\ x"), "trash:///50%25%20%5C%20x");
  EXPECT_EQ(addressOf(trash / "folder/inner"), "trash:///folder/inner");
  qputenv("XDG_CURRENT_DESKTOP", "KDE");
  EXPECT_EQ(addressOf(trash / "a b"), "trash:/0-a%20b");
  qunsetenv("XDG_CURRENT_DESKTOP");

  EXPECT_FALSE(resultOf(FileManager::open(trash)));
  EXPECT_EQ(manager.calls.end()[-2].second[0].toStringList(), QStringList("trash:///"));
  EXPECT_EQ(manager.calls.back().second[0].toStringList(),
            QStringList(QString::fromStdString(trash.fileUrl())))
      << "one that doesn't know the Trash";
}

TEST_F(Services, WhatLiesInTheTrashOfAnotherDiskIsCalledByItsWholePath) {
  const Path disk("/dev/shm"), item = disk / ("pebblo-test a%" + std::to_string(getpid()));
  const auto volume = Volume::holding(disk);
  if (!volume || volume->mountPoint != disk || !files::writeNew(item, ""))
    GTEST_SKIP() << "there is no other disk here";
  const Path trashed = Trash::holding(item).value().moveIn(item).value();
  FakeService manager("org.freedesktop.FileManager1", "/org/freedesktop/FileManager1");
  manager.answers = {{"ShowItems", {}}};
  EXPECT_TRUE(resultOf(FileManager::select({trashed})));
  unlink(trashed.c_str());
  Trash(trashed.parent()).forget(trashed);

  const std::string user = std::to_string(getuid()), process = std::to_string(getpid());
  EXPECT_EQ(manager.calls[0].second[0].toStringList().value(0).toStdString(),
            "trash:///%5Cdev%5Cshm%5C.Trash-" + user + "%5Cfiles%5Cpebblo-test%2520a%2525" + process);
}

TEST_F(Services, TellsThoseWhoAreBusyFromThoseWhoRefuse) {
  const QString name = "org.freedesktop.FileManager1", path = "/org/freedesktop/FileManager1";
  const auto isSilent = [&] {
    const auto call = QDBusMessage::createMethodCall(name, path, name, "ShowItems");
    const bus::Reply reply = resultOf(bus::ask(QDBusConnection::sessionBus(), call, 100));
    return !reply && reply.error().isSilence;
  };
  EXPECT_FALSE(isSilent()) << "there is none";
  FakeService manager(name, path);
  EXPECT_FALSE(isSilent());
  manager.isBusy = true;
  EXPECT_TRUE(isSilent());
}

TEST_F(Services, SaysSoWhenThereIsNoFileManagerAndNobodyForNotifications) {
  EXPECT_FALSE(resultOf(FileManager::open(Path("/"))));
  EXPECT_FALSE(resultOf(Notification::areShown()));
  EXPECT_FALSE(resultOf(Notification{"low", "Low", "space"}.show()).has_value());
}

TEST_F(Services, ANotificationShowsItsTextAsItIsAndTakesThePlaceOfTheOneBefore) {
  FakeService desktop("org.freedesktop.Notifications", "/org/freedesktop/Notifications");
  desktop.answers = {{"GetCapabilities", {QStringList{"body", "body-markup"}}}, {"Notify", {7u}}};
  const Notification notification = {"low", "A & B", "<b>x</b> & y", "Open"};
  EXPECT_TRUE(resultOf(notification.show()));
  desktop.answers["GetCapabilities"] = {QStringList{"body"}};
  EXPECT_TRUE(resultOf(notification.show()));

  ASSERT_EQ(desktop.calls.size(), 4u);
  const QVariantList& first = desktop.calls[1].second;
  const QVariantList& second = desktop.calls[3].second;
  EXPECT_EQ(first[1].toUInt(), 0u);
  EXPECT_EQ(first[3].toString(), "A & B");
  EXPECT_EQ(first[4].toString(), "&lt;b&gt;x&lt;/b&gt; &amp; y");
  EXPECT_EQ(first[5].toStringList(), QStringList({"default", "Open"})) << "the title makes a button on Xfce";
  EXPECT_EQ(second[1].toUInt(), 7u);
  EXPECT_EQ(second[4].toString(), "<b>x</b> & y");
}

TEST_F(Services, AButtonOfANotificationDoesItsOwn) {
  const QString name = "org.freedesktop.Notifications";
  FakeService desktop(name, "/org/freedesktop/Notifications");
  desktop.answers = {{"GetCapabilities", {QStringList()}}, {"Notify", {9u}}};
  bool isPressed = false;
  const Notification notification = {
      .identifier = "running", .clickTitle = "Open", .button = {{"Quit", [&] { isPressed = true; }}}};
  EXPECT_TRUE(resultOf(notification.show()));
  const QStringList choices = desktop.calls.back().second[5].toStringList();
  ASSERT_EQ(choices.size(), 4);
  EXPECT_EQ(choices[3], "Quit");
  desktop.send("/org/freedesktop/Notifications", name, "ActionInvoked", {9u, choices[2]});
  EXPECT_TRUE(TestBus::runUntil([&] { return isPressed; }));

  Notification::withdrawAll();
  EXPECT_TRUE(TestBus::runUntil([&] { return desktop.calls.back().first == "CloseNotification"; }));
  EXPECT_EQ(desktop.calls.back().second[0].toUInt(), 9u);
}

TEST_F(Services, AShutdownWaitsUntilTheLastProtectedWorkHasEnded) {
  FakeService login("org.freedesktop.login1", "/org/freedesktop/login1");
  int ends[2];
  ASSERT_EQ(pipe(ends), 0);
  login.answers["Inhibit"] = {QVariant::fromValue(QDBusUnixFileDescriptor(ends[1]))};
  // Answers come in their order, so by then the program has had all earlier ones.
  const auto hearAnswers = [] {
    const QDBusPendingCallWatcher ping(QDBusConnection::systemBus().asyncCall(QDBusMessage::createMethodCall(
        "org.freedesktop.login1", "/org/freedesktop/login1", "org.freedesktop.DBus.Peer", "Ping")));
    bool isAnswered = false;
    QObject::connect(&ping, &QDBusPendingCallWatcher::finished, [&] { isAnswered = true; });
    return TestBus::runUntil([&] { return isAnswered; });
  };
  const auto isReleased = [&] {
    pollfd end = {.fd = ends[0], .events = 0, .revents = 0};
    return poll(&end, 1, 0) == 1 && (end.revents & POLLHUP);
  };

  SuddenTermination::setAllowed(false);
  SuddenTermination::setAllowed(false);
  ASSERT_TRUE(TestBus::runUntil([&] { return !login.calls.empty(); }));
  EXPECT_EQ(login.calls[0].second[3].toString(), "delay");
  login.answers.clear();
  close(ends[1]);
  ASSERT_TRUE(hearAnswers());
  SuddenTermination::setAllowed(true);
  ASSERT_TRUE(hearAnswers());
  EXPECT_FALSE(isReleased());
  SuddenTermination::setAllowed(true);
  EXPECT_TRUE(TestBus::runUntil(isReleased));
  close(ends[0]);
}

TEST_F(Services, FollowsTheLookThatTheUserChoosesForTheDesktop) {
  using Groups = QMap<QString, QVariantMap>;
  qDBusRegisterMetaType<Groups>();
  const QString path = "/org/freedesktop/portal/desktop";
  FakeService portal("org.freedesktop.portal.Desktop", path);
  portal.answers["ReadAll"] = {QVariant::fromValue(Groups{
      {"org.freedesktop.appearance", {{"color-scheme", 1u}}},
      {"org.gnome.desktop.interface", {{"enable-animations", false}, {"text-scaling-factor", 1.25}}}})};
  followAppearance();
  const DesktopAppearance& desktop = DesktopAppearance::shared();
  EXPECT_TRUE(TestBus::runUntil([&] { return *desktop.colorScheme == ColorScheme::dark; }));
  EXPECT_TRUE(*desktop.reducesMotion);
  EXPECT_EQ(*desktop.textSize, DynamicTypeSize::xxxLarge);

  portal.send(path, "org.freedesktop.portal.Settings", "SettingChanged",
              {"org.freedesktop.appearance", "color-scheme", QVariant::fromValue(QDBusVariant(0u))});
  EXPECT_TRUE(TestBus::runUntil([&] { return *desktop.colorScheme == ColorScheme::light; }));
}

TEST_F(Services, StartsWhoKnowsTheLookWhenNobodyHasYet) {
  const TestFolder folder;
  const Path started = folder / "started";
  // It fails, or the bus would hold what later tests ask the desktop, and hand it to one that doesn't expect
  // it.
  TestBus::offer("org.freedesktop.portal.Desktop", "/bin/sh -c 'touch " + started.bytes() + " && exit 1'");
  followAppearance();
  EXPECT_TRUE(TestBus::runUntil([&] { return itemExists(started); }));
}

TEST_F(Services, FollowsTheThemeOfXfceWhichHasNoOtherDarkColours) {
  const QString name = "org.xfce.Xfconf", path = "/org/xfce/Xfconf";
  FakeService settings(name, path);
  const auto theme = [](const char* called) { return QVariant::fromValue(QDBusVariant(called)); };
  settings.answers["GetProperty"] = {theme("Greybird-dark")};
  followAppearance();
  const DesktopAppearance& desktop = DesktopAppearance::shared();
  EXPECT_TRUE(TestBus::runUntil([&] { return *desktop.colorScheme == ColorScheme::dark; }));
  settings.send(path, name, "PropertyChanged", {"xsettings", "/Net/IconThemeName", theme("light")});
  settings.send(path, name, "PropertyChanged", {"xsettings", "/Net/ThemeName", theme("Greybird")});
  EXPECT_TRUE(TestBus::runUntil([&] { return *desktop.colorScheme == ColorScheme::light; }));
}

TEST(TestDesktop, AnswersInThePlaceOfTheDesktop) {
  TestDesktop desktop;
  const auto exportReport = [](std::vector<std::string>* log) -> Task {
    const SavePanel panel = {.message = "Where?", .suggestedName = "report", .extension = "csv"};
    const auto file = panel.choose();
    if (!file) co_return;
    const std::vector<Path> items(1, *file);
    const bool isShown = co_await FileManager::select(items);
    log->push_back(isShown ? "shown" : "not shown");
  };
  std::vector<std::string> log;
  exportReport(&log);
  MainQueue::run();
  desktop.fileToSave = Path("/report.csv");
  exportReport(&log);
  MainQueue::run();
  desktop.hasFileManager = false;
  exportReport(&log);
  MainQueue::run();
  EXPECT_THAT(log, ElementsAre("shown", "not shown"));
  EXPECT_THAT(desktop.selectedItems, ElementsAre(Path("/report.csv")));
}

TEST(LoginItem, TheDesktopStartsTheProgramWhateverItsPathHolds) {
  const TestHome folder;
  const Path program = folder.write("a \"b\" $HOME `c` \\d\\\ne/start", "#!/bin/sh\ntouch \"$0.ran$1\"\n");
  chmod(program.c_str(), 0700);
  const LoginItem item("org.example.Test", "Test", program);
  EXPECT_FALSE(item.isOn());
  ASSERT_TRUE(item.turnOn());
  EXPECT_TRUE(item.isOn());

  const Path entry = HostFolders().desktopSettings() / "autostart/org.example.Test.desktop";
  ASSERT_TRUE((ChildProcess{Path("/usr/bin/gio"), {"launch", entry.bytes()}}.run()));
  const Path trace(program.bytes() + ".ran--at-login");
  EXPECT_TRUE(MainQueue::runUntil([&] { return access(trace.c_str(), F_OK) == 0; }));
}

TEST(LoginItem, RefusesAProgramThatWontStay) {
  for (const char* program : {"/var/tmp/test", "/dev/shm/test", "/run/user/1000/test", "/media/disk/test"}) {
    const LoginItem item("org.example.Passing", "Test", Path(program));
    EXPECT_EQ(item.turnOn(), std::unexpected(FileError{EPERM, Path(program)}));
    EXPECT_FALSE(item.isOn());
  }
}

TEST(LoginItem, IsOffWhenTheDesktopHasSwitchedItOffOrItMeansAnotherProgram) {
  const LoginItem item("org.example.Other", "Test", Path("/opt/test"));
  const Path entry = HostFolders().desktopSettings() / "autostart/org.example.Other.desktop";
  for (const char* line : {"Hidden=true", "X-GNOME-Autostart-enabled=false"}) {
    ASSERT_TRUE(item.turnOn());
    std::ofstream(entry.bytes(), std::ios::app) << line << "\n";
    EXPECT_FALSE(item.isOn()) << line;
  }
  ASSERT_TRUE(item.turnOn());
  EXPECT_TRUE(item.isOn());
  EXPECT_FALSE(LoginItem("org.example.Other", "Test", Path("/usr/local/test")).isOn());
  ASSERT_TRUE(item.turnOff());
  ASSERT_TRUE(item.turnOff());
  EXPECT_FALSE(item.isOn());
}

TEST(LoginItem, ChangesOnlyWhatItHasToInTheEntryToWhichALinkLeads) {
  const TestHome home;
  const LoginItem item("org.example.Test", "Test", Path("/opt/a \\test"));
  const Path entry = home / ".config/autostart/org.example.Test.desktop";
  const std::string before = "# mine\n[Desktop Entry]\n", after = "Name=Mine\nX-GNOME-Autostart-Delay=9\n",
                    others = "[Desktop Action a]\nExec=a\n",
                    start = "Exec=\"/opt/a \\\\\\\\test\" --at-login\n";
  const Path real = home.write("dotfiles/entry", before + start + after + others);
  home.makeFolder(".config/autostart");
  std::filesystem::create_symlink("../../dotfiles/entry", entry.bytes());
  const std::string lines = "TryExec=/opt/a \\\\test\n" + start;
  const auto expect = [&](const std::string& state) {
    EXPECT_TRUE(FileStatus::of(entry)->isLink());
    EXPECT_EQ(contentOf(real), before + lines + state + after + others);
  };
  EXPECT_TRUE(item.isOn());
  item.renew();
  expect("X-GNOME-Autostart-enabled=true\n");
  ASSERT_TRUE(item.turnOff());
  EXPECT_FALSE(item.isOn());
  item.renew();
  expect("Hidden=true\n");
  ASSERT_TRUE(item.turnOn());
  EXPECT_TRUE(item.isOn());

  std::filesystem::remove(real.bytes());
  EXPECT_FALSE(item.turnOn());
  EXPECT_FALSE(item.isOn());
  EXPECT_TRUE(FileStatus::of(entry)->isLink());
}

}  // namespace
