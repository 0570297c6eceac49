#include "TestBus.h"

#include <QApplication>
#include <QDBusMessage>
#include <unistd.h>

#include "foundation/MainQueue.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

void TestBus::start() {
  if (qApp) return;
  static const TestFolder folder;
  static const std::string address = "unix:path=" + (folder / "bus").bytes();
  static const Fork daemon([] {
    execlp("dbus-daemon", "dbus-daemon", "--session", "--nofork", "--nopidfile", "--address", address.c_str(),
           nullptr);
  });
  MainQueue::runUntil([] { return access((folder / "bus").c_str(), F_OK) == 0; });
  qputenv("DBUS_SESSION_BUS_ADDRESS", address.c_str());
  qputenv("DBUS_SYSTEM_BUS_ADDRESS", address.c_str());
  qputenv("XDG_RUNTIME_DIR", folder.path().c_str());
  qputenv("QT_QPA_PLATFORM", "offscreen");
  static int count = 1;
  static char name[] = "test";
  static char* arguments[] = {name, nullptr};
  new QApplication(count, arguments);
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

bool FakeService::handleMessage(const QDBusMessage& call, const QDBusConnection& connection) {
  const std::string method = call.member().toStdString();
  calls.emplace_back(method, call.arguments());
  const auto answer = answers.find(method);
  if (answer == answers.end()) return false;
  return connection.send(call.createReply(answer->second));
}
