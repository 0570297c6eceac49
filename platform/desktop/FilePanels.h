#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/Path.h"

/// Asks for folders that are there:
///
///     const auto folders = FolderPanel{.message = message, .prompt = "Add Folder", .start = home}.choose();
struct FolderPanel {
  std::string message;
  /// What the button says that takes the choice.
  std::string prompt;
  Path start;
  bool allowsSeveral = false;

  /// Blocks until the user has chosen, while the rest of the program goes on. Empty when the user has
  /// cancelled.
  std::vector<Path> choose() const;
};

/// Asks where to put a new file.
struct SavePanel {
  std::string message;
  std::string suggestedName;
  /// "csv": added to the name when the user leaves it out.
  std::string extension;

  /// Blocks as above. When something has that name already, the user has agreed to replace it.
  std::optional<Path> choose() const;
};
