#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "views/Accessibility.h"
#include "views/Geometry.h"

class QWidget;

namespace views {

class Node;

enum class Role {
  text,
  button,
  menuButton,
  checkBox,
  radioButton,
  textField,
  stepper,
  image,
  group,
  list,
  listItem,
  scrollArea,
  dialog,
};

/// One element of the tree that screen readers, the keyboard and tests share.
struct Semantics {
  Node* node;
  Role role = Role::text;
  std::string label = {};
  std::string value = {};
  std::string hint = {};
  bool isSelected = false;
  bool isHeader = false;
  std::optional<bool> isOn = {};
  bool isMixed = false;
  std::optional<bool> isExpanded = {};
  bool isEnabled = true;
  bool isFocused = false;
  bool takesFocus = false;
  Rect bounds = {};
  /// What a press does, if anything.
  std::function<void()> press = {};
  std::function<void(const std::string&)> type = {};
  std::function<void(int steps)> step = {};
  /// The numbers that can be stepped through, for a stepper.
  struct Range {
    int value = 0;
    int least = 0;
    int most = 0;
    int step = 1;
    bool operator==(const Range&) const = default;
  };
  std::optional<Range> range = {};
  std::vector<Accessibility::Action> actions = {};
  std::vector<Semantics> children = {};
  /// A widget of the toolkit that speaks for itself.
  QWidget* widget = nullptr;
};

/// What the view and those in it say, as far as they are on the screen.
std::vector<Semantics> semanticsOf(Node& node);

/// Has `whole` tell what the marks among its parts show: whether it's on, open or selected.
void takeStates(Semantics& whole, const std::vector<Semantics>& parts);

/// The labels of the elements and of those in them, in reading order.
std::string joinedLabels(const std::vector<Semantics>& elements);

}  // namespace views
