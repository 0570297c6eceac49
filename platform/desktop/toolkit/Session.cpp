#include "desktop/toolkit/Session.h"

#include <QDBusObjectPath>
#include <QSocketNotifier>
#include <cerrno>
#include <csignal>
#include <sys/eventfd.h>
#include <unistd.h>

#include "desktop/toolkit/Bus.h"

namespace {

int signalCounter = -1;

void countSignal(int) {
  const int error = errno;
  const std::uint64_t one = 1;
  [[maybe_unused]] const auto written = write(signalCounter, &one, sizeof one);
  errno = error;
}

void followSignals(std::function<void()> end) {
  signalCounter = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
  auto* notifier = new QSocketNotifier(signalCounter, QSocketNotifier::Read);
  QObject::connect(notifier, &QSocketNotifier::activated, [end] {
    std::uint64_t count = 0;
    if (read(signalCounter, &count, sizeof count) > 0) end();
  });
  struct sigaction action = {};
  action.sa_handler = countSignal;
  action.sa_flags = SA_RESTART;
  for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
    struct sigaction before = {};
    sigaction(signal, nullptr, &before);
    // Whoever started us in the background, or with "nohup", wants it to stay ignored.
    if (before.sa_handler != SIG_IGN) sigaction(signal, &action, nullptr);
  }
}

const QString sessionManager = "org.gnome.SessionManager";

void followClient(const QString& client, const std::function<void()>& end) {
  const QString interface = sessionManager + ".ClientPrivate";
  const auto agree = [=](const QVariantList&) {
    auto answer = QDBusMessage::createMethodCall(sessionManager, client, interface, "EndSessionResponse");
    answer << true << QString();
    QDBusConnection::sessionBus().send(answer);
  };
  const auto finish = [end](const QVariantList&) { end(); };
  const QDBusConnection session = QDBusConnection::sessionBus();
  static const Observation forGood[] = {
      bus::observe(session, {sessionManager, client, interface, "QueryEndSession"}, agree),
      // The end of this process is the answer to these.
      bus::observe(session, {sessionManager, client, interface, "EndSession"}, finish),
      bus::observe(session, {sessionManager, client, interface, "Stop"}, finish)};
}

/// Those of GNOME, Cinnamon and MATE. Others speak through the toolkit, or send a signal.
Task followSessionManager(std::string identifier, std::function<void()> end) {
  auto registration = QDBusMessage::createMethodCall(sessionManager, "/org/gnome/SessionManager",
                                                     sessionManager, "RegisterClient");
  registration << QString::fromStdString(identifier) << qEnvironmentVariable("DESKTOP_AUTOSTART_ID");
  registration.setAutoStartService(false);
  const bus::Reply reply = co_await bus::ask(QDBusConnection::sessionBus(), registration);
  if (reply && !reply->isEmpty()) followClient(reply->first().value<QDBusObjectPath>().path(), end);
}

void followComputer(const SessionHandlers& handlers) {
  const QString service = "org.freedesktop.login1";
  const QString path = "/org/freedesktop/login1";
  const QString interface = "org.freedesktop.login1.Manager";
  const auto isStarting = [](const QVariantList& values) { return !values.isEmpty() && values[0].toBool(); };
  const QDBusConnection system = QDBusConnection::systemBus();
  static const Observation forGood[] = {
      bus::observe(system, {service, path, interface, "PrepareForSleep"},
                   [=](const QVariantList& values) {
                     if (!isStarting(values)) handlers.wake();
                   }),
      bus::observe(system, {service, path, interface, "PrepareForShutdown"}, [=](const QVariantList& values) {
        if (isStarting(values)) handlers.end();
      })};
}

}  // namespace

void followSession(const std::string& identifier, SessionHandlers handlers) {
  followSignals(handlers.end);
  followSessionManager(identifier, handlers.end);
  followComputer(handlers);
}

bool isGnome() {
  return qgetenv("XDG_CURRENT_DESKTOP").contains("GNOME");
}
bool isKde() {
  return qgetenv("XDG_CURRENT_DESKTOP").contains("KDE");
}
bool isKdeOnWayland() {
  return isKde() && qEnvironmentVariableIsSet("WAYLAND_DISPLAY");
}
