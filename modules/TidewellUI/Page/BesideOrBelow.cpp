/*
 * Builds the line and the column from the same two views and lets `firstThatFits` take the column
 * when the line is too wide.
 */
#include "TidewellUI/Page/BesideOrBelow.h"

#include <algorithm>

#include "views/Views.h"

namespace {

/// Asks for no more width than this.
View claiming(double width, View content) {
  return offering(
      [=](ProposedSize offer, const LayoutChild& child) {
        // Only an open width is filled in. With a limit of 300, a text that would like 500 asks
        // for 300, and one that would like 200 asks for 200.
        if (!offer.width) offer.width = std::min(width, child.size({}).width);
        return offer;
      },
      std::move(content));
}

}  // namespace

View besideOrBelow(BesideOrBelow gaps, View text, View control) {
  if (control.isNothing()) return text | fillWidth(Alignment::leading);
  const View beside =
      gaps.textWidth ? group(claiming(*gaps.textWidth, text), spacer(gaps.beside), control | idealWidth())
                     : group(text, spacer(gaps.beside), control);
  return firstThatFits(Axis::horizontal, hstack({.alignment = gaps.alignment, .spacing = 0}, beside),
                       vstack({.alignment = Alignment::leading, .spacing = gaps.below}, text, control)
                           | fillWidth(Alignment::leading));
}
