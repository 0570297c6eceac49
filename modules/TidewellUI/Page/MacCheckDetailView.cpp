#include "TidewellUI/Page/MacCheckDetailView.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCheckBackButton.h"
#include "TidewellUI/Page/PageHead.h"
#include "TidewellUI/Page/PageScroll.h"
#include "views/Views.h"

View MacCheckDetailView::body(ViewContext& context) const {
  const View explanation = when(summary, [&](const std::string& words) {
    return text(words) | tidewellFont({12}) | foreground(TidewellDesign::palette(context).secondaryText)
           | idealHeight();
  });
  const View head = vstack({.alignment = Alignment::leading, .spacing = 4},
                           PageHead{.title = title, .control = control}, explanation);
  return vstack({.alignment = Alignment::leading, .spacing = 0}, MacCheckBackButton{copy, onBack},
                head | padding({.top = 6, .bottom = 14}), pageScroll(content | fillWidth(Alignment::leading)),
                footer)
         | fill(Alignment::topLeading) | tidewellSurface(TidewellSurfaceLevel::base);
}
