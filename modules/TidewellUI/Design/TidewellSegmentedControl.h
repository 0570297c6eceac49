#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "views/Binding.h"
#include "views/View.h"

/// A few values side by side, of which one is chosen:
///
///     TidewellSegmentedControl<TidewellTextScale>{scale, {{TidewellTextScale::standard, "Standard"}, …}}
template <std::equality_comparable Value>
struct TidewellSegmentedControl {
  Binding<Value> selection;
  /// In this order, each with the text that stands for it.
  std::vector<std::pair<Value, std::string>> options;

  View body(ViewContext& context) const;
};

/// One part of the control, without the type of its value.
struct TidewellSegment {
  std::string label;
  bool isSelected;
  std::function<void()> choose;
};
View tidewellSegments(const std::vector<TidewellSegment>& segments, const ViewContext& context);

template <std::equality_comparable Value>
View TidewellSegmentedControl<Value>::body(ViewContext& context) const {
  const Value current = selection.get();
  std::vector<TidewellSegment> segments;
  for (const auto& [value, label] : options)
    segments.push_back(
        {label, value == current, [selection = selection, chosen = value] { selection.set(chosen); }});
  return tidewellSegments(segments, context);
}
