#include "desktop/toolkit/PortalPanel.h"

#include <QApplication>
#include <QDBusArgument>
#include <QDBusPendingCallWatcher>
#include <QDBusServiceWatcher>
#include <QEventLoop>
#include <QTimerEvent>
#include <QWidget>

#include "desktop/toolkit/Bus.h"
#include "desktop/toolkit/KWin.h"
#include "desktop/toolkit/Session.h"
#include "desktop/toolkit/Standstill.h"

namespace {

const QString service = "org.freedesktop.portal.Desktop";
const QString path = "/org/freedesktop/portal/desktop";

/// For the panel to come up over it.
QString nameOf(const QWidget* window) {
  if (!window || QGuiApplication::platformName() != "xcb") return {};
  return "x11:" + QString::number(window->winId(), 16);
}

/// Sees to it that people get to the panel, where the desktop doesn't.
class PanelInFront final : public QObject {
 public:
  explicit PanelInFront(QWidget* window) : window_(window) {
    constexpr int pause = 200;  // Milliseconds.
    if (window && QGuiApplication::platformName() == "xcb") startTimer(pause);
  }

 private:
  void timerEvent(QTimerEvent* event) override {
    const bool isActive = window_->isActiveWindow();
    if (isGnome() && isActive) {
      // GNOME leaves the focus with the window below. Asked to the front again, that hands it on.
      window_->activateWindow();
    } else if (isKdeOnWayland()) {
      // KDE doesn't know there that the two belong together: a click on the window would hide the panel.
      if (isActive && wasLeft_)
        bringForwardOnKde("window.resourceClass == 'org.freedesktop.impl.portal.desktop.kde'");
      wasLeft_ = !isActive;
    } else {
      killTimer(event->timerId());
    }
  }

  QWidget* const window_;
  bool wasLeft_ = false;
};

std::vector<Path> chosenIn(const QVariantList& response) {
  constexpr unsigned chosen = 0;  // Other numbers tell how the panel was left.
  std::vector<Path> paths;
  if (response.size() != 2 || response[0].toUInt() != chosen) return paths;
  for (const QString& url : qdbus_cast<QVariantMap>(response[1]).value("uris").toStringList()) {
    if (const auto file = Path::fromFileUrl(url.toStdString())) paths.push_back(file->standardized());
  }
  return paths;
}

}  // namespace

std::optional<std::vector<Path>> PortalPanel::choose() const {
  const QDBusConnection session = QDBusConnection::sessionBus();
  if (!session.isConnected()) return std::nullopt;
  static int count = 0;
  const QString token = "pebblo" + QString::number(++count);
  const QString sender = session.baseService().mid(1).replace('.', '_');

  QWidget* window = QApplication::activeWindow();
  QEventLoop waiting;
  std::optional<std::vector<Path>> answer;
  const Observation response = bus::observe(
      session,
      {service, path + "/request/" + sender + "/" + token, "org.freedesktop.portal.Request", "Response"},
      [&](const QVariantList& values) {
        answer = chosenIn(values);
        waiting.quit();
      });
  const QDBusServiceWatcher end(service, session, QDBusServiceWatcher::WatchForUnregistration);
  QObject::connect(&end, &QDBusServiceWatcher::serviceUnregistered, &waiting, &QEventLoop::quit);

  QVariantMap all = options;
  all["handle_token"] = token;
  auto question = QDBusMessage::createMethodCall(service, path, "org.freedesktop.portal.FileChooser", method);
  question << nameOf(window) << title << all;
  const QDBusPendingCallWatcher start(session.asyncCall(question));
  QObject::connect(&start, &QDBusPendingCallWatcher::finished, &waiting, [&] {
    if (start.isError()) waiting.quit();
  });

  const PanelInFront panelInFront(window);
  const Standstill standstill;
  waiting.exec();
  dropSecondPress();
  return answer;
}

QByteArray PortalPanel::optionFor(const Path& place) {
  return QByteArray::fromStdString(place.bytes() + '\0');
}
