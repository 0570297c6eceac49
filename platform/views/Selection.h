#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "views/Binding.h"
#include "views/View.h"

namespace views {
View selectionList(std::vector<View> rows, std::optional<size_t> selected,
                   std::function<void(size_t)> choose);
}

/// Rows of which one is selected, by a click or, while the list has the keyboard focus, by the
/// arrow keys. The rows show themselves whether they are; a click on the selected one, or Return,
/// sets the selection again.
template <std::equality_comparable Value>
View selectionList(const std::vector<Value>& values, Binding<Value> selection,
                   const std::function<View(const Value& value, bool isSelected)>& row) {
  const Value current = selection.get();
  std::vector<View> rows;
  for (const Value& value : values) rows.push_back(row(value, value == current));
  const auto selected = std::ranges::find(values, current);
  return views::selectionList(
      std::move(rows),
      selected == values.end() ? std::nullopt : std::optional(static_cast<size_t>(selected - values.begin())),
      [selection, values](size_t index) { selection.set(values[index]); });
}
