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

struct Failure {
  std::string message;     ///< In the words of whoever said it.
  bool isSilence = false;  ///< There was no answer yet. The call may still be carried out.
};
/// The values of a reply, or what went wrong.
using Reply = std::expected<QVariantList, Failure>;

/// Whoever is called may have to be started first.
constexpr int longestWait = 10'000;  // Milliseconds.

/// Sends a call and waits for its answer.
TaskOf<Reply> ask(QDBusConnection connection, QDBusMessage call, int milliseconds = longestWait);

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
