#pragma once

#include <functional>
#include <optional>
#include <string>

#include "views/View.h"

/// The foot of a page of things that can be moved to the Trash: what is chosen, and the button that asks
/// whether to move it. Delete presses it as well.
struct MoveFooter {
  /// What came of the last move.
  View status = {};
  std::optional<std::string> summary = {};
  std::string moveTitle;
  std::function<void()> onMove;
  bool isEnabled = true;
  /// Goes on, and nothing can be moved meanwhile.
  std::optional<std::string> obstacle = {};

  View body(ViewContext& context) const;
};
