/*
 * Runs a private `dbus-daemon` in a scratch folder, points the process at it and plays desktop
 * services on it. `TestBus::start()` has to come before the rest, because it sets the bus
 * addresses that later connections read and creates the `QApplication`. A `FakeService` holds a
 * connection of its own, so calls to it and its signals travel over the real bus.
 */
#include "TestBus.h"

#include <QApplication>
#include <QDBusMessage>
#include <cstdlib>
#include <gtest/gtest.h>
#include <unistd.h>

#include "foundation/Files.h"
#include "foundation/MainQueue.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace {

const TestFolder& busFolder() {
  static const TestFolder folder;
  return folder;
}

}  // namespace

void TestBus::start() {
  if (qApp) return;
  const TestFolder& folder = busFolder();
  static const std::string address = "unix:path=" + (folder / "bus").bytes();
  static const Fork daemon([&] {
    // The daemon looks for service files under `dbus-1/services` in this folder, which is where
    // `offer()` writes them.
    setenv("XDG_DATA_HOME", folder.path().c_str(), 1);
    execlp("dbus-daemon", "dbus-daemon", "--session", "--nofork", "--nopidfile", "--address", address.c_str(),
           nullptr);
  });
  // The socket's file appears once the daemon has bound it. Connecting earlier would fail.
  MainQueue::runUntil([&] { return access((folder / "bus").c_str(), F_OK) == 0; });
  qputenv("DBUS_SESSION_BUS_ADDRESS", address.c_str());
  qputenv("DBUS_SYSTEM_BUS_ADDRESS", address.c_str());
  qputenv("XDG_RUNTIME_DIR", folder.path().c_str());
  qputenv("QT_QPA_PLATFORM", "offscreen");
  // `QApplication` keeps references to the count and the arguments, so they must outlive this
  // call.
  static int count = 1;
  static char name[] = "test";
  static char* arguments[] = {name, nullptr};
  new QApplication(count, arguments);
}

void TestBus::offer(const std::string& service, const std::string& command) {
  const Path file = busFolder() / "dbus-1/services" / (service + ".service");
  ASSERT_TRUE(files::makeFolders(file.parent()));
  ASSERT_TRUE(files::write(file, "[D-BUS Service]\nName=" + service + "\nExec=" + command + "\n"));
  const QString bus = "org.freedesktop.DBus";
  // Has the daemon read its service files again, so that the new one counts at once.
  QDBusConnection::sessionBus().call(
      QDBusMessage::createMethodCall(bus, "/org/freedesktop/DBus", bus, "ReloadConfig"));
}

bool TestBus::runUntil(const std::function<bool()>& done, double seconds) {
  return MainQueue::runUntil(
      [&] {
        QCoreApplication::processEvents();
        return done();
      },
      seconds);
}

FakeService::FakeService(const QString& name, const QString& path)
    : name_(name),
      connection_(QDBusConnection::connectToBus(QDBusConnection::SessionBus, name)),
      path_(path) {
  connection_.registerVirtualObject(path, this, QDBusConnection::SubPath);
  connection_.registerService(name);
}

FakeService::~FakeService() {
  connection_.unregisterService(name_);
  connection_.unregisterObject(path_);
  QDBusConnection::disconnectFromBus(name_);
}

void FakeService::send(const QString& path, const QString& interface, const QString& signal,
                       const QVariantList& values) {
  QDBusMessage message = QDBusMessage::createSignal(path, interface, signal);
  message.setArguments(values);
  connection_.send(message);
}

// Records the call before anything else, so tests also see unanswered ones. True without a reply
// leaves the caller waiting. False makes Qt reply with an error.
bool FakeService::handleMessage(const QDBusMessage& call, const QDBusConnection& connection) {
  const std::string method = call.member().toStdString();
  calls.emplace_back(method, call.arguments());
  if (isBusy) return true;
  const auto answer = answers.find(method);
  if (answer == answers.end()) return false;
  return connection.send(call.createReply(answer->second));
}
