#pragma once

#include <QDBusConnection>
#include <QDBusMessage>
#include <expected>
#include <functional>
#include <string>

#include "foundation/Observable.h"
#include "foundation/Task.h"

/// D-Bus as tasks and observers know it. There need not be a bus, nor anyone who answers.
namespace bus {

/// The values of a reply, or what went wrong in the words of whoever said it.
using Reply = std::expected<QVariantList, std::string>;

/// Sends a call and waits for its answer, for a few seconds at most.
TaskOf<Reply> ask(QDBusConnection connection, QDBusMessage call);

struct Signal {
  QString service;
  QString path;
  QString interface;
  QString name;
};
/// Calls `handler` with the values of each signal of this kind.
Observation observe(QDBusConnection connection, const Signal& signal,
                    std::function<void(const QVariantList& values)> handler);

}  // namespace bus
