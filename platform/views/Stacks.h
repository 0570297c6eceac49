#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "views/Color.h"
#include "views/Geometry.h"
#include "views/View.h"

struct StackOptions {
  Alignment alignment = Alignment::center;
  double spacing = 8;
  /// Fills the room behind each view of the stack, which shows between the views as lines when
  /// they are a point apart.
  std::optional<Color> behindEach = {};
};

namespace views {
View stack(Axis axis, StackOptions options, std::vector<View> children);
View lazyStack(StackOptions options, std::vector<View> children);
View layers(Alignment alignment, std::vector<View> children);
}  // namespace views

/// Views beside each other. When room is short, those with a higher `layoutPriority` get theirs
/// first, then those that can give way least; spacers take what is left.
///
///     hstack({.spacing = 12}, icon, ::text(title), spacer(8), detail)
template <class... Children>
View hstack(StackOptions options, Children&&... children) {
  return views::stack(Axis::horizontal, options, {views::viewOf(std::forward<Children>(children))...});
}

/// Views below each other.
template <class... Children>
View vstack(StackOptions options, Children&&... children) {
  return views::stack(Axis::vertical, options, {views::viewOf(std::forward<Children>(children))...});
}

/// As `vstack`, for long lists in a scroll view: rows are built when they come into view, and
/// `forEachInView` makes even their descriptions only then.
template <class... Children>
View lazyVstack(StackOptions options, Children&&... children) {
  return views::lazyStack(options, {views::viewOf(std::forward<Children>(children))...});
}

/// Views on top of each other, the last one in front. As large as the largest.
template <class... Children>
View zstack(Alignment alignment, Children&&... children) {
  return views::layers(alignment, {views::viewOf(std::forward<Children>(children))...});
}

/// Room between the views of a stack, at least `minimumLength` along it.
View spacer(double minimumLength = 0);
