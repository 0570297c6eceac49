#include "desktop/Notification.h"

#include <QGuiApplication>
#include <map>

#include "desktop/Application.h"
#include "desktop/toolkit/Bus.h"

namespace {

const QString service = "org.freedesktop.Notifications";
const QString path = "/org/freedesktop/Notifications";

QDBusMessage callOf(const QString& method) {
  return QDBusMessage::createMethodCall(service, path, service, method);
}

/// The numbers by which the desktop knows what we have shown.
std::map<std::string, unsigned>& shownNumbers() {
  static std::map<std::string, unsigned> numbers;
  return numbers;
}

void followClicks() {
  static const Observation clicks = bus::observe(
      QDBusConnection::sessionBus(), {service, path, service, "ActionInvoked"},
      [](const QVariantList& values) {
        const auto isOurs = [&](const auto& shown) { return shown.second == values.value(0).toUInt(); };
        if (std::ranges::any_of(shownNumbers(), isOurs)) Application::reopen();
      });
}

TaskOf<std::expected<void, std::string>> send(Notification notification) {
  const bus::Reply abilities = co_await bus::ask(QDBusConnection::sessionBus(), callOf("GetCapabilities"));
  if (!abilities) co_return std::unexpected(abilities.error());
  QString body = QString::fromStdString(notification.body);
  // There, "<" would begin a tag.
  if (abilities->value(0).toStringList().contains("body-markup")) body = body.toHtmlEscaped();

  const QVariantMap hints = {{"desktop-entry", QGuiApplication::desktopFileName()},
                             {"sound-name", "message-new-instant"}};
  constexpr int usualTime = -1;
  QDBusMessage call = callOf("Notify");
  call << QCoreApplication::applicationName() << shownNumbers()[notification.identifier]
       << QGuiApplication::desktopFileName() << QString::fromStdString(notification.title) << body
       << QStringList{"default", QString::fromStdString(notification.clickTitle)} << hints << usualTime;
  followClicks();
  const bus::Reply reply = co_await bus::ask(QDBusConnection::sessionBus(), call);
  if (!reply) co_return std::unexpected(reply.error());
  shownNumbers()[notification.identifier] = reply->value(0).toUInt();
  co_return {};
}

}  // namespace

TaskOf<std::expected<void, std::string>> Notification::show() const {
  return send(*this);
}

TaskOf<bool> Notification::areShown() {
  const bus::Reply reply = co_await bus::ask(QDBusConnection::sessionBus(), callOf("GetCapabilities"));
  co_return reply.has_value();
}
