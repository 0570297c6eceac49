#include "TidewellUI/Page/RowText.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "views/Views.h"

namespace {

/// Asks for no more width than this, so that a long line wraps before it sends the value below.
View claiming(double width, View content) {
  return layout(
      [=](const ProposedSize& proposal, const std::vector<LayoutChild>& children) {
        if (children.empty()) return LayoutResult{};
        const LayoutChild& child = children.front();
        ProposedSize offer = proposal;
        if (!offer.width) offer.width = std::min(width, child.size({}).width);
        LayoutResult result = {child.size(offer)};
        result.place(child, {}, offer);
        return result;
      },
      std::move(content));
}

}  // namespace

View RowText::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const View words =
      vstack({.alignment = Alignment::leading, .spacing = 2},
             text(title) | tidewellFont({16, Weight::semibold}) | foreground(palette.ink) | idealHeight(),
             when(detail, [&](const std::string& line) {
               return text(line) | tidewellFont({14}) | foreground(palette.secondaryText) | idealHeight();
             }));
  return besideOrBelow({.below = 6}, claiming(scaledFontSize(300, context), words), value);
}
