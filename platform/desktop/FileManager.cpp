#include "desktop/FileManager.h"

#include "desktop/TestDesktop.h"
#include "desktop/toolkit/Bus.h"
#include "foundation/Log.h"

namespace {

TaskOf<bool> show(QString method, std::vector<Path> paths) {
  QStringList addresses;
  for (const Path& path : paths) addresses << QString::fromStdString(path.fileUrl());
  const QString name = "org.freedesktop.FileManager1";
  auto call = QDBusMessage::createMethodCall(name, "/org/freedesktop/FileManager1", name, method);
  call << addresses << qEnvironmentVariable("DESKTOP_STARTUP_ID");
  const bus::Reply reply = co_await bus::ask(QDBusConnection::sessionBus(), call);
  if (!reply) Log("FileManager").error(reply.error());
  co_return reply.has_value();
}

}  // namespace

TaskOf<bool> FileManager::select(std::vector<Path> items) {
  if (TestDesktop* test = TestDesktop::current()) return test->select(std::move(items));
  return show("ShowItems", std::move(items));
}

TaskOf<bool> FileManager::open(Path folder) {
  if (TestDesktop* test = TestDesktop::current()) return test->open(std::move(folder));
  return show("ShowFolders", {std::move(folder)});
}
