#pragma once

#include <functional>
#include <optional>
#include <string>

#include "TidewellUI/Wording/MacCheckBundleRow.h"
#include "views/View.h"

/// The head of a list of things that can be chosen: how many there are, and a button that chooses all of them
/// or, once they are, none. Control+A presses it.
struct SelectAllHead {
  std::string summary;
  MacCheckRowSelection selection = {};
  std::function<void()> onToggle;
  bool isEnabled = true;
  /// Instead of "Select All".
  std::optional<std::string> selectTitle = {};
  /// What is read out in place of the button's title, with the name of the list in it.
  std::optional<std::string> accessibilityLabel = {};
  /// What is read out in place of "All selected", where the button leaves some.
  std::optional<std::string> allSelectedText = {};

  View body(ViewContext& context) const;
};
