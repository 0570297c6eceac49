#include "desktop/FileManager.h"

#include <algorithm>

#include "desktop/TestDesktop.h"
#include "desktop/toolkit/Bus.h"
#include "desktop/toolkit/Session.h"
#include "foundation/Log.h"
#include "foundation/Trash.h"

namespace {

/// "/a%20b" for "/a b".
std::string encoded(const Path& path) {
  return path.fileUrl().substr(std::string_view("file://").size());
}

/// Where the desktop shows what lies in a Trash, with the place it came from and a way back there.
std::optional<std::string> trashAddress(const Path& path) {
  const Path home = Trash::ofHome().folder();
  if (path == home) return "trash:///";
  // KDE puts a number for the Trash before the name. Only that of the home is the same everywhere.
  if (const auto name = home.relativeName(path))
    return "trash://" + encoded(Path((isKde() ? "/0-" : "/") + std::string(*name)));
  if (isKde() || !Trash::containing(path)) return std::nullopt;
  // What lies in the Trash of another disk is called by its whole path there, as one name.
  std::string name = encoded(path);
  std::ranges::replace(name, '/', '\\');
  return "trash://" + encoded(Path("/" + name));
}

TaskOf<bool> show(QString method, QStringList addresses) {
  const QString name = "org.freedesktop.FileManager1";
  auto call = QDBusMessage::createMethodCall(name, "/org/freedesktop/FileManager1", name, method);
  call << addresses << qEnvironmentVariable("DESKTOP_STARTUP_ID");
  const bus::Reply reply = co_await bus::ask(QDBusConnection::sessionBus(), call);
  if (!reply) Log("FileManager").error(reply.error().message);
  // One that is busy or has to be started shows it later.
  co_return reply || reply.error().isSilence;
}

TaskOf<bool> show(QString method, std::vector<Path> paths) {
  QStringList addresses, plainAddresses;
  for (const Path& path : paths) {
    plainAddresses << QString::fromStdString(path.fileUrl());
    addresses << QString::fromStdString(trashAddress(path).value_or(path.fileUrl()));
  }
  const bool isShown = co_await show(method, addresses);
  if (isShown || addresses == plainAddresses) co_return isShown;
  co_return co_await show(method, plainAddresses);
}

}  // namespace

TaskOf<bool> FileManager::select(std::vector<Path> items) {
  if (TestDesktop* test = TestDesktop::current()) return test->select(std::move(items));
  // All but KDE's open a window for each of them.
  if (items.size() > 1 && !isKde()) {
    const Path& first = items.front();
    return open(Trash::containing(first) ? Trash::ofHome().folder() : first.parent());
  }
  return show("ShowItems", std::move(items));
}

TaskOf<bool> FileManager::open(Path folder) {
  if (TestDesktop* test = TestDesktop::current()) return test->open(std::move(folder));
  return show("ShowFolders", {std::move(folder)});
}
