#pragma once

#include <string>

/// What the user copies and pastes between programs.
class Pasteboard {
 public:
  /// Puts plain text in the place of what was there. An empty text leaves that as it is.
  static void setText(const std::string& text);
};
