#include "TidewellUI/Page/MacCleanSpeechBubble.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

/// As wide as its words, and never wider than is good to read.
View readable(View bubble, const ViewContext& context) {
  const double widest = scaledFontSize(346, context);
  return offering(
      [widest](const ProposedSize& proposal, const LayoutChild&) {
        return ProposedSize{std::min(proposal.width.value_or(widest), widest), proposal.height};
      },
      std::move(bubble));
}

}  // namespace

View MacCleanSpeechBubble::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  // A square on its corner, of which only one corner sticks out.
  const View tail = rectangle().filled(palette.groupedBackground) | frame({.width = 14, .height = 14})
                    | rotated(45) | offset(-5, -10);
  return readable(::text(text) | tidewellFont({16, Weight::semibold}) | foreground(palette.ink)
                      | idealHeight() | padding({.horizontal = 16, .vertical = 11})
                      | background(roundedRectangle(18).filled(palette.groupedBackground))
                      | background(tail, Alignment::bottomLeading),
                  context);
}
