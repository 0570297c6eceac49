/*
 * Draws a notice as a column of its title, its message, which can be selected, and a quiet button.
 * The view keeps no state: the button just calls `onDismiss`, and it's up to the owner to take the
 * notice away.
 */
#include "TidewellUI/Page/FinderRevealNoticeView.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

View FinderRevealNoticeView::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  return vstack({.alignment = Alignment::leading, .spacing = 4},
                text(notice.title) | tidewellFont({14, Weight::semibold}) | foreground(palette.ink),
                text(notice.message) | tidewellFont({12}) | foreground(palette.secondaryText) | selectable(),
                button(copy.okTitle(), onDismiss)
                    | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet}) | alignedByWords());
}
