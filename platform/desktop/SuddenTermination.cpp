/*
 * Makes a shutdown wait as long as somebody needs it to, by holding a descriptor from the login
 * service. `setAllowed` only counts and posts `follow`, which compares the count at that later
 * moment with what is held, and asks for the descriptor or drops it.
 */
#include "desktop/SuddenTermination.h"

#include <QCoreApplication>
#include <QDBusUnixFileDescriptor>
#include <atomic>

#include "desktop/toolkit/Bus.h"
#include "foundation/Log.h"
#include "foundation/MainQueue.h"

namespace {

std::atomic<int> disabledCount = 0;

/// Held by the login service on our behalf: the shutdown waits until it's closed.
QDBusUnixFileDescriptor delay;
bool isAsking = false;

Task holdUpShutdown() {
  isAsking = true;
  const QString name = "org.freedesktop.login1";
  auto call = QDBusMessage::createMethodCall(name, "/org/freedesktop/login1", name + ".Manager", "Inhibit");
  call << "shutdown" << QCoreApplication::applicationName() << "Files are being moved"
       << "delay";
  const bus::Reply reply = co_await bus::ask(QDBusConnection::systemBus(), call);
  isAsking = false;
  if (!reply) {
    Log("SuddenTermination").info("a shutdown won't wait: " + reply.error().message);
  } else if (disabledCount > 0) {
    delay = reply->value(0).value<QDBusUnixFileDescriptor>();
  }
}

void follow() {
  if (!qApp) return;
  if (disabledCount == 0) {
    delay = {};
  } else if (!delay.isValid() && !isAsking) {
    holdUpShutdown();
  }
}

}  // namespace

void SuddenTermination::setAllowed(bool isAllowed) {
  const int before = isAllowed ? disabledCount-- : disabledCount++;
  // Only the steps from 0 to 1 and from 1 to 0 change anything for the shutdown.
  if (before == (isAllowed ? 1 : 0)) MainQueue::post(follow);
}
