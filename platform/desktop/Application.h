#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Observable.h"

class Image;

/// What the desktop asks of the program. Every call comes in a turn of the main queue.
class ApplicationDelegate {
 public:
  virtual ~ApplicationDelegate() = default;

  /// Comes once, as soon as windows can be shown.
  virtual void applicationDidFinishLaunching() = 0;

  /// The program was started once more while it runs. A yes ends it, and the new process takes its place.
  virtual bool applicationShouldGiveWay() { return false; }
  /// After a no to that, or when the user has clicked one of the program's notifications.
  virtual void applicationShouldHandleReopen() {}

  enum class TerminateReply { now, later };
  /// The program has to end: the user wants it, or the session or the computer is coming to its end.
  /// After `later` it goes on until `Application::replyToShouldTerminate`. Asked again when something
  /// else calls for the end meanwhile.
  virtual TerminateReply applicationShouldTerminate() { return TerminateReply::now; }
};

/// The running program as the desktop knows it.
///
///     class Program : public ApplicationDelegate {
///       void applicationDidFinishLaunching() override {
///         window_.emplace(Window::Options{.title = "Pebblo", .size = {1240, 820}}, Dashboard{});
///         window_->reveal();
///       }
///       std::optional<Window> window_;
///     };
///     int main() { Application::run({.name = "Pebblo", .identifier = "com.veltmark.Tidewell"}, program); }
class Application {
 public:
  struct Identity {
    std::string name;
    /// As in the name of its desktop file. There is one program with this name at a time: a second
    /// start reaches the first, and one of them ends. Without an identifier, each start is a program of its
    /// own.
    std::string identifier = {};
  };

  /// Serves the desktop and the main queue until the program ends, by way of `delegate`.
  ///
  /// A signal to end (SIGTERM, SIGINT, SIGHUP) and the end of the session ask the delegate, too.
  [[noreturn]] static void run(const Identity& identity, ApplicationDelegate& delegate);
  /// A start with this argument only asks the program that runs to quit, as the user would.
  static constexpr std::string_view quitMark = "--quit";

  /// Those that people have written behind the program's name: not what session managers and login items add,
  /// nor the files that were dropped on its icon.
  static std::vector<std::string> options();

  /// Does what a second start does.
  static void reopen();
  /// Asks the delegate whether the program may end, in a later turn.
  static void terminate();
  /// The answer that follows a `later`: true ends the program, false lets it go on.
  static void replyToShouldTerminate(bool shouldTerminate);

  /// The user has come back to the program from another one. Going from one of its own windows to the
  /// next doesn't count. For tests, `becameActive().changed()` makes it happen.
  static const Observable& becameActive();
  /// The computer has woken from sleep.
  static const Observable& computerWoke();

  /// What stands for the program and its windows in docks and lists; without an image, the icon that
  /// the desktop has for its identifier.
  static void setIcon(const std::optional<Image>& icon);

  /// The language of what the toolkit itself says, in file panels and text fields: "ko", "zh-Hant".
  static void setLanguage(const std::string& tag);
};
