/*
 * Draws a rounded track and lays the filled part over it, with a layout of its own that sets the
 * length of the fill.
 */
#include "TidewellUI/Design/TidewellFlatBar.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellDesign.h"
#include "views/Layout.h"
#include "views/Shape.h"

namespace {

constexpr double height = 6;
// In points: 0.01 of a bar 200 wide would be 2, and is drawn as 3.
constexpr double shortestFill = 3;

/// Gives the content that part of the width, and enough to be seen.
View share(double fraction, const View& content) {
  return layout(
      [=](const ProposedSize& proposal, const std::vector<LayoutChild>& children) {
        // Takes the whole size on offer; a side without a proposal counts as 0.
        LayoutResult result = {{proposal.width.value_or(0), proposal.height.value_or(0)}};
        const double length = std::max(fraction * result.size.width, shortestFill);
        for (const LayoutChild& child : children) result.place(child, {}, {length, result.size.height});
        return result;
      },
      content);
}

}  // namespace

View TidewellFlatBar::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const Shape bar = roundedRectangle(height / 2);
  // Without the test for more than 0, an empty bar would still show the shortest fill.
  return bar.filled(palette.separator)
         | overlay(
             when(fraction > 0, [&] { return share(std::min(fraction, 1.0), bar.filled(palette.ink)); }))
         | frame({.height = height});
}
