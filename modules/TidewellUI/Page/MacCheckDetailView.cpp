/*
 * Stacks a back button, a head, a scrolling middle and a foot, each put into the page column by
 * itself. Only the summary and the content lie within `pageScroll`, so the others keep their place
 * while these move.
 */
#include "TidewellUI/Page/MacCheckDetailView.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCheckBackButton.h"
#include "TidewellUI/Page/PageColumn.h"
#include "TidewellUI/Page/PageHead.h"
#include "TidewellUI/Page/PageScroll.h"
#include "views/Views.h"

View MacCheckDetailView::body(ViewContext& context) const {
  const View explanation = when(summary, [&](const std::string& words) {
    return text(words) | tidewellFont({12}) | foreground(TidewellDesign::palette(context).secondaryText)
           | idealHeight();
  });
  // It scrolls away: at the largest text size it would leave the content no room.
  const View scrolled = vstack({.alignment = Alignment::leading, .spacing = 14}, explanation,
                               content | fillWidth(Alignment::leading));
  // With a summary, the head leaves 4 points below itself instead of 14, so that the explanation
  // stays close to the title.
  return vstack({.spacing = 0}, inPageColumn(MacCheckBackButton{copy, onBack}),
                inPageColumn(PageHead{.title = title, .control = control}
                             | padding({.top = 6, .bottom = summary ? 4.0 : 14.0})),
                pageScroll(inPageColumn(scrolled)), inPageColumn(footer))
         | fill(Alignment::topLeading) | tidewellSurface(TidewellSurfaceLevel::base);
}
