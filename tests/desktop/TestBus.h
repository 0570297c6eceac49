#pragma once

#include <QDBusConnection>
#include <QDBusVirtualObject>
#include <functional>
#include <map>
#include <string>

/// A bus of the test program's own, as its session's and as the system's one. Nothing that tests do
/// reaches the desktop of whoever runs them.
class TestBus {
 public:
  /// Starts it at the first call, for the rest of the program, and the toolkit with it.
  static void start();

  /// Lets the bus run `command` when somebody asks for a service that isn't there.
  static void offer(const std::string& service, const std::string& command);

  /// Serves the bus, the toolkit and the main queue until `done` says yes. False when `seconds` went by
  /// first.
  static bool runUntil(const std::function<bool()>& done, double seconds = 10);
};

/// A program of the desktop, played by the test: it keeps what it's asked and answers as it's told.
class FakeService : public QDBusVirtualObject {
 public:
  FakeService(const QString& name, const QString& path);
  ~FakeService() override;

  /// By the name of the method. Others are refused.
  std::map<std::string, QVariantList> answers;
  bool isBusy = false;  ///< And answers nobody.
  std::vector<std::pair<std::string, QVariantList>> calls;

  void send(const QString& path, const QString& interface, const QString& signal, const QVariantList& values);

  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage& call, const QDBusConnection& connection) override;

 private:
  QString name_;
  QDBusConnection connection_;
  QString path_;
};
