#include "desktop/toolkit/OneAtATime.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusError>
#include <QDBusMessage>
#include <QDBusVirtualObject>
#include <QThread>
#include <cstdlib>

#include "desktop/LoginItem.h"
#include "desktop/toolkit/QuitAction.h"
#include "desktop/toolkit/X11.h"
#include "foundation/Clock.h"
#include "foundation/Log.h"
#include "foundation/MainQueue.h"
#include "foundation/Task.h"

namespace {

const QString interface = "org.freedesktop.Application";
const QString startupIdKey = "desktop-startup-id", atLoginKey = "at-login", quitAction = "quit";
constexpr int answerTime = 5000;  // Milliseconds.

QString objectPath(const std::string& identifier) {
  return "/" + QString::fromStdString(identifier).replace('.', '/').replace('-', '_');
}

QDBusMessage callOf(const std::string& identifier, const QString& method) {
  return QDBusMessage::createMethodCall(QString::fromStdString(identifier), objectPath(identifier), interface,
                                        method);
}

/// Answers the calls by which desktops, too, reach a running program.
class Doorbell final : public QDBusVirtualObject {
 public:
  explicit Doorbell(ProgramRequests requests) : requests_(std::move(requests)) {}

  QString introspect(const QString&) const override {
    return "<interface name='org.freedesktop.Application'>"
           "<method name='Activate'><arg type='a{sv}' name='platform_data' direction='in'/></method>"
           "<method name='ActivateAction'><arg type='s' name='action_name' direction='in'/>"
           "<arg type='av' name='parameter' direction='in'/>"
           "<arg type='a{sv}' name='platform_data' direction='in'/></method>"
           "</interface>";
  }

  bool handleMessage(const QDBusMessage& call, const QDBusConnection& connection) override {
    if (call.interface() != interface) return false;
    const QVariantList values = call.arguments();
    if (call.member() == "ActivateAction" && values.value(0) == quitAction) {
      requests_.quit();
      return connection.send(call.createReply());
    }
    if (call.member() != "Activate") return false;
    // In a turn of its own: the program may not have finished launching.
    MainQueue::post([this, call, connection] { answerStart(call, connection); });
    return true;
  }

 private:
  void answerStart(const QDBusMessage& call, const QDBusConnection& connection) const {
    const auto about = qdbus_cast<QVariantMap>(call.arguments().value(0));
    if (!requests_.startAgain(about.value(atLoginKey).toBool())) {
      connection.send(call.createErrorReply(QDBusError::Failed, "about to end"));
      return;
    }
    x11::endStart(about.value(startupIdKey).toString().toStdString());
    connection.send(call.createReply());
  }

  ProgramRequests requests_;
};

}  // namespace

void becomeTheOnlyOne(const std::string& identifier, const std::string& startupId, ProgramRequests requests) {
  QDBusConnection session = QDBusConnection::sessionBus();
  if (!session.isConnected()) return;
  // Before the name is ours, so that whoever sees the name finds the object.
  session.registerVirtualObject(objectPath(identifier), new Doorbell(requests));

  constexpr std::uint64_t patience = 40'000'000'000;  // Nanoseconds: longer than a program may take to end.
  const std::uint64_t start = Clock::uptime();
  while (!session.registerService(QString::fromStdString(identifier))) {
    QDBusMessage activate = callOf(identifier, "Activate");
    activate << QVariantMap{{startupIdKey, QString::fromStdString(startupId)},
                            {atLoginKey, LoginItem::hasStartedThisProgram()}};
    const QDBusMessage answer = session.call(activate, QDBus::Block, answerTime);
    if (answer.type() == QDBusMessage::ReplyMessage) Task::endProgram(EXIT_SUCCESS);
    if (Clock::uptime() - start > patience) {
      Log("Application").error("the program runs already, but it doesn't answer");
      Task::endProgram(EXIT_FAILURE);
    }
    QThread::msleep(200);
  }
  offerQuit(objectPath(identifier).toStdString(), std::move(requests.quit));
}

void quitTheOnlyOne(const std::string& identifier) {
  QDBusMessage quit = callOf(identifier, "ActivateAction");
  quit << quitAction << QVariantList() << QVariantMap();
  quit.setAutoStartService(false);
  QDBusConnection::sessionBus().call(quit, QDBus::Block, answerTime);
}
