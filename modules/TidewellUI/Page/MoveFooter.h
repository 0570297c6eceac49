#pragma once

#include <functional>
#include <optional>
#include <string>

#include "views/View.h"

/// The foot of a page of things that can be moved to the Trash: what is chosen, and the button that asks
/// whether to move it. Delete presses it as well.
struct MoveFooter {
  std::optional<std::string> summary = {};
  std::string moveTitle;
  std::function<void()> onMove;
  bool isEnabled = true;

  View body(ViewContext& context) const;
};
