#include "desktop/toolkit/OneAtATime.h"

#include <QDBusConnection>
#include <QDBusError>
#include <QDBusMessage>
#include <QDBusVirtualObject>
#include <QThread>
#include <cstdlib>

#include "desktop/LoginItem.h"
#include "foundation/Clock.h"
#include "foundation/Log.h"
#include "foundation/Task.h"

namespace {

const QString interface = "org.freedesktop.Application";

/// Answers the calls by which desktops, too, bring a running program forward.
class Doorbell final : public QDBusVirtualObject {
 public:
  explicit Doorbell(std::function<bool()> reopen) : reopen_(std::move(reopen)) {}

  QString introspect(const QString&) const override {
    return "<interface name='org.freedesktop.Application'>"
           "<method name='Activate'><arg type='a{sv}' name='platform_data' direction='in'/></method>"
           "</interface>";
  }

  bool handleMessage(const QDBusMessage& call, const QDBusConnection& connection) override {
    if (call.interface() != interface || call.member() != "Activate") return false;
    const bool staysOpen = reopen_();
    return connection.send(staysOpen ? call.createReply()
                                     : call.createErrorReply(QDBusError::Failed, "about to end"));
  }

 private:
  std::function<bool()> reopen_;
};

}  // namespace

void becomeTheOnlyOne(const std::string& identifier, std::function<bool()> reopen) {
  QDBusConnection session = QDBusConnection::sessionBus();
  if (!session.isConnected()) return;
  const QString name = QString::fromStdString(identifier);
  const QString path = "/" + QString(name).replace('.', '/').replace('-', '_');
  // Before the name is ours, so that whoever sees the name finds the object.
  session.registerVirtualObject(path, new Doorbell(std::move(reopen)));

  constexpr std::uint64_t patience = 40'000'000'000;  // Nanoseconds: longer than a program may take to end.
  constexpr int answerTime = 5000;                    // Milliseconds.
  const std::uint64_t start = Clock::uptime();
  while (!session.registerService(name)) {
    if (LoginItem::hasStartedThisProgram()) Task::endProgram(EXIT_SUCCESS);
    QDBusMessage activate = QDBusMessage::createMethodCall(name, path, interface, "Activate");
    activate << QVariantMap();
    const QDBusMessage answer = session.call(activate, QDBus::Block, answerTime);
    if (answer.type() == QDBusMessage::ReplyMessage) Task::endProgram(EXIT_SUCCESS);
    if (Clock::uptime() - start > patience) {
      Log("Application").error("the program runs already, but it doesn't answer");
      Task::endProgram(EXIT_FAILURE);
    }
    QThread::msleep(200);
  }
}
