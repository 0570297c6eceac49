#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "views/View.h"

/// What assistive technologies are told about a view. Whatever is left out stays as the view's
/// content says it. Tests find views by the same words.
struct Accessibility {
  enum class Children {
    /// Each stays an element of its own. With a label, the view is a group around them.
    separate,
    /// One element that says what all of them say. It can be pressed if there is one control among them;
    /// several become its actions.
    combined,
    /// The same, but it says only what is written here.
    ignored,
  };
  struct Action {
    std::string name;
    std::function<void()> run;
  };

  Children children = Children::separate;
  std::optional<std::string> label = {};
  std::optional<std::string> value = {};
  std::optional<std::string> hint = {};
  bool isSelected = false;
  bool isHeader = false;
  /// Makes the element a check box that is on or off.
  std::optional<bool> isOn = {};
  /// Only some of what the check box stands for is on.
  bool isMixed = false;
  /// Makes it a radio button instead: of several, only one can be on.
  bool isOneOfSeveral = false;
  /// For what unfolds more: whether it's open. Readers say that themselves, and leave `value` out.
  std::optional<bool> isExpanded = {};
  /// More that can be done with the element, by name.
  std::vector<Action> actions = {};
};
Modifier accessibility(Accessibility accessibility);

/// For decoration: neither the view nor what is in it is read out.
Modifier accessibilityHidden();

/// Moves the reader's attention to the view each time `isWanted` becomes true.
Modifier accessibilityFocus(bool isWanted);

/// Has the text spoken in the window in front, whatever is in focus.
void announce(const std::string& text);
