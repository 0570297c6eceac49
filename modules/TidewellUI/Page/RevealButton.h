#pragma once

#include <functional>
#include <string>

#include "views/View.h"

/// Shows an item in the file manager.
struct RevealButton {
  /// What the button does, and to what.
  std::string title;
  std::string item;
  std::function<void()> action;
  double glyphSize = 16;

  View body(ViewContext& context) const;
};
