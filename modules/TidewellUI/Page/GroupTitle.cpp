/*
 * Draws a small, muted heading that wraps, is read out as a header and stands in by 18 points at
 * both sides.
 */
#include "TidewellUI/Page/GroupTitle.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

View GroupTitle::body(ViewContext& context) const {
  return text(title) | tidewellFont({12, Weight::medium})
         | foreground(TidewellDesign::palette(context).secondaryText) | idealHeight()
         | accessibility({.isHeader = true}) | padding({.horizontal = 18});
}
