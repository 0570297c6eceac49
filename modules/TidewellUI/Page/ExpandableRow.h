#pragma once

#include <optional>
#include <string>

#include "views/Binding.h"
#include "views/View.h"

/// A row that unfolds more below itself when it's pressed. It has no ground of its own:
///
///     ExpandableRow{.label = RowText{"Caches", {}, SizeText{"2 GB"}}, .isExpanded = …, .content = …}
///         | rowCard()
struct ExpandableRow {
  /// What can be pressed, but for the arrow.
  View label;
  Binding<bool> isExpanded;
  View content;
  /// Stands below the label whether the row is unfolded or not.
  View note = {};
  /// What is read out in place of the label.
  std::optional<std::string> accessibilityLabel = {};
  /// What the row is about, for those who rest on it.
  std::optional<std::string> help = {};
  /// Above and below the line that parts the label from the content.
  double lineGap = 8;

  View body(ViewContext& context) const;
};
