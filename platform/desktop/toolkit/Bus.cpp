/*
 * Turns calls and signals of the bus into replies to wait for and observations to hold. `ask`
 * passes the one answer from a watcher through a stream to the waiting task; `observe` puts a
 * `Receiver` between the bus and the handler, for as long as the observation lasts.
 */
#include "desktop/toolkit/Bus.h"

#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

#include "foundation/Stream.h"

namespace bus {

namespace {

Failure failureOf(const QDBusMessage& answer) {
  const QDBusError error(answer);
  // The bus itself says the same when the one who was called has gone.
  return {error.message().toStdString(), error.type() == QDBusError::NoReply && answer.service().isEmpty()};
}

/// Signals reach only what the toolkit's own compiler has seen.
class Receiver final : public QObject {
  Q_OBJECT

 public:
  explicit Receiver(std::function<void(const QVariantList&)> handler) : handler_(std::move(handler)) {}

 public slots:
  void receive(const QDBusMessage& signal) { handler_(signal.arguments()); }

 private:
  std::function<void(const QVariantList&)> handler_;
};

}  // namespace

TaskOf<Reply> ask(QDBusConnection connection, QDBusMessage call, int milliseconds) {
  const auto replies = Stream<Reply>::ofNewest();
  auto* watcher = new QDBusPendingCallWatcher(connection.asyncCall(call, milliseconds));
  // The handler holds the stream itself, since the answer may come when the task no longer waits.
  QObject::connect(watcher, &QDBusPendingCallWatcher::finished, [replies](QDBusPendingCallWatcher* done) {
    const QDBusMessage message = QDBusPendingReply<>(*done).reply();
    if (message.type() == QDBusMessage::ReplyMessage) {
      replies.send(message.arguments());
    } else {
      replies.send(std::unexpected(failureOf(message)));
    }
    // Not deleted at once, because the watcher is still sending the signal that led here.
    done->deleteLater();
  });
  std::optional<Reply> reply = co_await replies.next();
  if (!reply) co_return std::unexpected(Failure{"cancelled"});
  co_return *std::move(reply);
}

Observation observe(QDBusConnection connection, const Signal& signal,
                    std::function<void(const QVariantList&)> handler) {
  auto* receiver = new Receiver(std::move(handler));
  // The slot is found by its text, so a renamed `receive` has to be changed here too; the compiler
  // won't notice.
  connection.connect(signal.service, signal.path, signal.interface, signal.name, receiver,
                     SLOT(receive(QDBusMessage)));
  // Deleting the receiver also ends its connection to the bus.
  return Observation([receiver] { delete receiver; });
}

}  // namespace bus

#include "Bus.moc"
