#include "TidewellUI/Page/MacCheckDetailView.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCheckBackButton.h"
#include "views/Views.h"

View MacCheckDetailView::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const View head =
      vstack({.alignment = Alignment::leading, .spacing = 4},
             text(title) | tidewellFont({20, Weight::bold}) | foreground(palette.ink) | idealHeight()
                 | accessibility({.isHeader = true}),
             when(summary, [&](const std::string& words) {
               return text(words) | tidewellFont({12}) | foreground(palette.secondaryText) | idealHeight();
             }));
  return vstack({.alignment = Alignment::leading, .spacing = 0}, MacCheckBackButton{copy, onBack},
                head | padding({.top = 6, .bottom = 14}), scroll(content | fillWidth(Alignment::leading)),
                footer)
         | fill(Alignment::topLeading) | tidewellSurface(TidewellSurfaceLevel::base);
}
