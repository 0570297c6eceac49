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
  };

  /// Takes the place of the commands before: call it again when the language changes.
  static void show(const std::vector<Command>& commands);
};
