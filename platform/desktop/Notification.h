#pragma once

#include <expected>
#include <functional>
#include <optional>
#include <string>

#include "foundation/Task.h"

/// A short message that the desktop shows, whatever the user is doing. A click on it brings the program
/// forward.
struct Notification {
  /// A later one with the same identifier takes its place.
  std::string identifier;
  std::string title;
  std::string body;
  /// What a click does, such as "Open Pebblo". Some desktops show a button with it, and know no other click.
  std::string clickTitle;

  struct Button {
    std::string title;
    std::function<void()> action;
  };
  /// Something else that people can do from there, as long as the program runs.
  std::optional<Button> button = {};

  /// Shows it at once, with the usual sound. Fails with a text of whoever refused it.
  TaskOf<std::expected<void, std::string>> show() const;

  /// For the program's end: after it, no click would reach anybody, and what they say may not be so any more.
  static void withdrawAll();

  /// Whether this desktop shows notifications at all. Soon after the login it may not be ready for them yet,
  /// so a no counts only when the user has just asked for them. Nobody needs a permission here.
  static TaskOf<bool> areShown();
};
