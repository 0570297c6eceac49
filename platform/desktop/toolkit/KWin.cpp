#include "desktop/toolkit/KWin.h"

#include <QTemporaryFile>

#include "desktop/toolkit/Bus.h"

namespace {

TaskOf<bus::Reply> ask(QString path, QString interface, QString method, QVariantList values = {}) {
  auto call = QDBusMessage::createMethodCall("org.kde.KWin", path, "org.kde.kwin." + interface, method);
  call.setArguments(values);
  return bus::ask(QDBusConnection::sessionBus(), call);
}

/// Plasma 5 has other names for the same.
const QString script = R"(
const isPlasma5 = !workspace.windowList;
for (const window of isPlasma5 ? workspace.clientList() : workspace.windowList())
  if (%1) workspace[isPlasma5 ? "activeClient" : "activeWindow"] = window;
)";

}  // namespace

Task bringForwardOnKde(QString condition) {
  QTemporaryFile file;
  if (!file.open() || file.write(script.arg(condition).toUtf8()) < 0 || !file.flush()) co_return;
  const QString name = file.fileName();
  const bus::Reply number = co_await ask("/Scripting", "Scripting", "loadScript", {name, name});
  if (!number || number->isEmpty()) co_return;
  for (const QString place : {"/Scripting/Script", "/"})  // The second is Plasma 5's.
    if (co_await ask(place + number->first().toString(), "Script", "run")) break;
  co_await ask("/Scripting", "Scripting", "unloadScript", {name});
}
