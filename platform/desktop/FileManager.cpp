#include "desktop/FileManager.h"

#include <algorithm>

#include "desktop/TestDesktop.h"
#include "desktop/toolkit/Bus.h"
#include "desktop/toolkit/KWin.h"
#include "desktop/toolkit/Session.h"
#include "foundation/Log.h"
#include "foundation/SilentFolders.h"
#include "foundation/Trash.h"

namespace {

/// "/a%20b" for "/a b". The same characters are plain as in KDE's own addresses: Dolphin compares the texts
/// to find a file in a folder that it shows already.
std::string encoded(const Path& path) {
  return QByteArray::fromStdString(path.bytes()).toPercentEncoding("/!$&'()*+,:;=@[]").toStdString();
}

/// Where the desktop shows what lies in a Trash, with the place it came from and a way back there.
std::optional<std::string> trashAddress(const Path& path) {
  const Path home = Trash::ofHome().folder();
  // KDE's file manager learns of changes only for an address as KDE's programs write it. They put a number
  // for the Trash before the name; only that of the home is the same everywhere.
  if (path == home) return isKde() ? "trash:/" : "trash:///";
  if (const auto name = home.relativeName(path))
    return (isKde() ? "trash:" : "trash://") + encoded(Path((isKde() ? "/0-" : "/") + std::string(*name)));
  if (isKde() || !Trash::containing(path)) return std::nullopt;
  // What lies in the Trash of another disk is called by its whole path there, as one name.
  std::string name = path.fileUrl().substr(std::string_view("file://").size());
  std::ranges::replace(name, '/', '\\');
  return "trash://" + encoded(Path("/" + name));
}

/// Dolphin leaves behind our window what it shows already. It asks for attention instead, but only once it
/// has got round to it: after its answer, and later the more files it lists.
Task bringDolphinForward() {
  for (double pause = 0.05; pause < 1; pause *= 2) {
    co_await Task::sleep(pause);
    co_await bringForwardOnKde("window.demandsAttention && window.resourceClass == 'org.kde.dolphin'");
  }
}

TaskOf<bool> show(QString method, QStringList addresses) {
  const QString name = "org.freedesktop.FileManager1";
  auto call = QDBusMessage::createMethodCall(name, "/org/freedesktop/FileManager1", name, method);
  call << addresses << qEnvironmentVariable("DESKTOP_STARTUP_ID");
  const bus::Reply reply = co_await bus::ask(QDBusConnection::sessionBus(), call);
  if (!reply) Log("FileManager").error(reply.error().message);
  if (reply && isKdeOnWayland()) bringDolphinForward();
  // One that is busy or has to be started shows it later.
  co_return reply || reply.error().isSilence;
}

struct Addresses {
  QStringList known;  ///< As the desktop calls what lies in a Trash.
  QStringList plain;
};

/// Nothing for a disk that doesn't answer: the file manager would hang with it.
std::optional<Addresses> addressesOf(const std::vector<Path>& paths) {
  if (!doesAnswer(paths.front())) return std::nullopt;
  Addresses addresses;
  for (const Path& path : paths) {
    const std::string plain = "file://" + encoded(path);
    addresses.plain << QString::fromStdString(plain);
    addresses.known << QString::fromStdString(trashAddress(path).value_or(plain));
  }
  return addresses;
}

TaskOf<bool> show(QString method, std::vector<Path> paths) {
  const auto addresses = co_await Task::detached(TaskPriority::userInitiated,
                                                 [paths = std::move(paths)] { return addressesOf(paths); });
  if (!addresses) co_return false;
  const bool isShown = co_await show(method, addresses->known);
  if (isShown || addresses->known == addresses->plain) co_return isShown;
  co_return co_await show(method, addresses->plain);
}

/// Shows what lies around `item`, be it in a folder or in a Trash.
TaskOf<bool> showAround(Path item) {
  Path folder = co_await Task::detached(TaskPriority::userInitiated, [item = std::move(item)] {
    return Trash::containing(item) ? Trash::ofHome().folder() : item.parent();
  });
  co_return co_await show("ShowFolders", {std::move(folder)});
}

}  // namespace

TaskOf<bool> FileManager::select(std::vector<Path> items) {
  if (TestDesktop* test = TestDesktop::current()) return test->select(std::move(items));
  // All but KDE's open a window for each of them.
  if (items.size() > 1 && !isKde()) return showAround(std::move(items.front()));
  return show("ShowItems", std::move(items));
}

void FileManager::noteTrashChange() {
  if (TestDesktop* test = TestDesktop::current()) {
    ++test->notedTrashChanges;
    return;
  }
  // Also after a deletion: for "FilesRemoved" Dolphin takes the whole Trash for gone.
  auto signal = QDBusMessage::createSignal("/", "org.kde.KDirNotify", "FilesAdded");
  QDBusConnection::sessionBus().send(signal << QString("trash:/"));
}

TaskOf<bool> FileManager::open(Path folder) {
  if (TestDesktop* test = TestDesktop::current()) return test->open(std::move(folder));
  return show("ShowFolders", {std::move(folder)});
}
