#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "views/Binding.h"
#include "views/View.h"

struct MenuItem {
  std::string title;
  std::function<void()> action;
  bool isEnabled = true;
  bool isChecked = false;

  /// A line between two groups of items.
  static MenuItem divider() { return {}; }
  bool isDivider() const { return title.empty(); }
};

/// A button that opens a menu below it. The button style draws it.
View menu(View label, std::vector<MenuItem> items);
View menu(std::string title, std::vector<MenuItem> items);

/// The same menu on a right click anywhere in the view, its empty parts included.
Modifier contextMenu(std::vector<MenuItem> items);

namespace views {
View pickerOf(const std::string& label, const std::string& shown, std::vector<MenuItem> items);
}

/// Shows the chosen one of several values and lets another be picked from a menu. `label` is spoken,
/// not shown.
template <std::equality_comparable Value>
View picker(const std::string& label, Binding<Value> selection,
            std::vector<std::pair<Value, std::string>> options) {
  std::string shown;
  std::vector<MenuItem> items;
  const Value current = selection.get();
  for (const auto& [value, title] : options) {
    if (value == current) shown = title;
    items.push_back({title, [selection, chosen = value] { selection.set(chosen); }, true, value == current});
  }
  return views::pickerOf(label, shown, std::move(items));
}
