#include "desktop/toolkit/OneAtATime.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVirtualObject>
#include <QThread>

namespace {

const QString interface = "org.freedesktop.Application";

/// Answers the calls by which desktops, too, bring a running program forward.
class Doorbell final : public QDBusVirtualObject {
 public:
  explicit Doorbell(std::function<void()> reopen) : reopen_(std::move(reopen)) {}

  QString introspect(const QString&) const override {
    return "<interface name='org.freedesktop.Application'>"
           "<method name='Activate'><arg type='a{sv}' name='platform_data' direction='in'/></method>"
           "</interface>";
  }

  bool handleMessage(const QDBusMessage& call, const QDBusConnection& connection) override {
    if (call.interface() != interface || call.member() != "Activate") return false;
    reopen_();
    return connection.send(call.createReply());
  }

 private:
  std::function<void()> reopen_;
};

}  // namespace

bool becomeTheOnlyOne(const std::string& identifier, std::function<void()> reopen) {
  QDBusConnection session = QDBusConnection::sessionBus();
  if (!session.isConnected()) return true;
  const QString name = QString::fromStdString(identifier);
  const QString path = "/" + QString(name).replace('.', '/').replace('-', '_');
  // Before the name is ours, so that whoever sees the name finds the object.
  session.registerVirtualObject(path, new Doorbell(std::move(reopen)));

  // Longer than a program may take to end.
  constexpr int attempts = 200;
  constexpr unsigned long pause = 200;  // Milliseconds.
  for (int attempt = 0; attempt < attempts; ++attempt) {
    if (session.registerService(name)) return true;
    QDBusMessage activate = QDBusMessage::createMethodCall(name, path, interface, "Activate");
    activate << QVariantMap();
    if (session.call(activate).type() == QDBusMessage::ReplyMessage) return false;
    QThread::msleep(pause);
  }
  return false;
}
