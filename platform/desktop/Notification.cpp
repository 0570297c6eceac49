/*
 * Sends notifications over the session bus and brings clicks on them back to the program. `send`
 * asks what the desktop can do, passes the number of the notification to be replaced, and keeps
 * the number from the reply in `shownNotifications`. `answerClick` finds the clicked one by that
 * number, and `withdrawAll` closes what the map still holds.
 */
#include "desktop/Notification.h"

#include <QGuiApplication>
#include <map>

#include "desktop/Application.h"
#include "desktop/toolkit/Bus.h"
#include "foundation/MainQueue.h"

namespace {

const QString service = "org.freedesktop.Notifications";
const QString path = "/org/freedesktop/Notifications";

QDBusMessage callOf(const QString& method) {
  return QDBusMessage::createMethodCall(service, path, service, method);
}

constexpr const char* buttonKey = "button";

struct Shown {
  // Stays 0 until the desktop has answered; in a call, 0 means that nothing is replaced.
  unsigned number = 0;  ///< By which the desktop knows it.
  std::optional<Notification::Button> button = {};
};

/// The latest of each identifier.
std::map<std::string, Shown>& shownNotifications() {
  static std::map<std::string, Shown> all;
  return all;
}

void answerClick(unsigned number, const QString& key) {
  for (const auto& [identifier, shown] : shownNotifications()) {
    // A number that isn't in the map, such as one already replaced under its identifier, does
    // nothing.
    if (shown.number != number) continue;
    if (key != buttonKey) return Application::reopen();
    if (shown.button) return MainQueue::post(shown.button->action);
  }
}

void followClicks() {
  // Being static, it subscribes once, however many notifications are sent.
  static const Observation clicks = bus::observe(
      QDBusConnection::sessionBus(), {service, path, service, "ActionInvoked"},
      [](const QVariantList& values) { answerClick(values.value(0).toUInt(), values.value(1).toString()); });
}

// Takes the notification by value, since the caller's may be gone while this waits for the bus.
TaskOf<std::expected<void, std::string>> send(Notification notification) {
  const bus::Reply abilities = co_await bus::ask(QDBusConnection::sessionBus(), callOf("GetCapabilities"));
  if (!abilities) co_return std::unexpected(abilities.error().message);
  QString body = QString::fromStdString(notification.body);
  // There, "<" would begin a tag.
  if (abilities->value(0).toStringList().contains("body-markup")) body = body.toHtmlEscaped();

  const QVariantMap hints = {{"desktop-entry", QGuiApplication::desktopFileName()},
                             {"sound-name", "message-new-instant"}};
  // Keys and titles take turns: "default", its title, then perhaps "button" and its title.
  QStringList choices = {"default", QString::fromStdString(notification.clickTitle)};
  if (notification.button) choices << buttonKey << QString::fromStdString(notification.button->title);
  constexpr int usualTime = -1;
  QDBusMessage call = callOf("Notify");
  // For a new identifier, the lookup itself adds an entry with the number 0.
  call << QCoreApplication::applicationName() << shownNotifications()[notification.identifier].number
       << QGuiApplication::desktopFileName() << QString::fromStdString(notification.title) << body << choices
       << hints << usualTime;
  // Comes before the sending, so that even a quick click finds a listener.
  followClicks();
  const bus::Reply reply = co_await bus::ask(QDBusConnection::sessionBus(), call);
  if (!reply) co_return std::unexpected(reply.error().message);
  shownNotifications()[notification.identifier] = {reply->value(0).toUInt(), notification.button};
  co_return {};
}

}  // namespace

TaskOf<std::expected<void, std::string>> Notification::show() const {
  return send(*this);
}

void Notification::withdrawAll() {
  constexpr int longestWait = 200;  // Milliseconds. Without waiting, the program could end before it's sent.
  // The map is emptied first, so later clicks find nothing; entries with 0 never got a number to
  // close.
  for (const auto& [identifier, shown] : std::exchange(shownNotifications(), {}))
    if (shown.number != 0)
      QDBusConnection::sessionBus().call(callOf("CloseNotification") << shown.number, QDBus::Block,
                                         longestWait);
}

TaskOf<bool> Notification::areShown() {
  const bus::Reply reply = co_await bus::ask(QDBusConnection::sessionBus(), callOf("GetCapabilities"));
  // Any answer will do, even an empty list: it shows that somebody provides the service.
  co_return reply.has_value();
}
