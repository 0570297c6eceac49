/*
 * Draws a title and an arrow as one quiet button that flips the bound flag, while the owner acts
 * on the flag.
 */
#include "TidewellUI/Page/FoldButton.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Page/RowArrow.h"
#include "views/Views.h"

View FoldButton::body(ViewContext& context) const {
  const bool isOpen = isExpanded.get();
  const View label =
      hstack({.alignment = Alignment::firstTextBaseline, .spacing = 6},
             text(title) | tidewellFont({14, Weight::medium}) | idealHeight(), RowArrow{isOpen});
  // Reads the flag anew at each press, since `isOpen` only tells how it stood when the body was
  // built.
  return button(label, [isExpanded = isExpanded] { isExpanded.set(!isExpanded.get()); })
         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet})
         | accessibility({.value = tidewellCopy(context).expansionStateText(isOpen), .isExpanded = isOpen})
         | alignedByWords();
}
