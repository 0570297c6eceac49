#pragma once

#include <functional>
#include <string>
#include <vector>

/// The program's own commands, such as "Settings…" and "Quit". The status item has them in its menu, F10
/// opens them in every window, and their keys work wherever the user is in the program.
class ApplicationMenu {
 public:
  struct Command {
    std::string title;
    std::function<void()> action;
    /// Runs the command together with Control; 0 for none.
    char key = 0;
    /// In the status item's menu alone, for what windows needn't offer, such as opening them. It should come
    /// first: on some desktops a click on the status item shows only that menu.
    bool isForStatusItem = false;
  };

  /// Takes the place of the commands before: call it again when the language changes.
  static void show(const std::vector<Command>& commands);
};
