#pragma once

#include <optional>

#include "views/Geometry.h"
#include "views/View.h"

struct BesideOrBelow {
  /// What stays free between the two at the least, beside and below each other.
  double beside = 32;
  double below = 8;
  Alignment alignment = Alignment::center;
  /// As much is enough for the text: a longer one wraps rather than send the control below.
  std::optional<double> textWidth = {};
};

/// A text with a control at the end of its line, or below it where there is no room:
///
///     besideOrBelow({.below = 12}, text(consent), button("Measure", measure))
View besideOrBelow(BesideOrBelow gaps, View text, View control);
