/*
 * Draws the quiet button that leads back, and sets it above a page on request.
 */
#include "TidewellUI/Page/MacCheckBackButton.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Page/PageColumn.h"
#include "views/Views.h"

View MacCheckBackButton::body(ViewContext&) const {
  const View label = hstack({.spacing = 2}, TidewellGlyphView{TidewellGlyph::chevronLeft, 12},
                            text(copy.text("비우기", "Clean")));
  // The visible text only names the page, so the label that is read out says that the button leads
  // back to it.
  return button(label, action) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet})
         | shortcut(Shortcut::back())
         | accessibility({.label = copy.text("비우기로 돌아가기", "Back to Clean")}) | alignedByWords();
}

// Only the button is put into the page column. `page` goes in as it is and sees to its own width.
View belowBackButton(const TidewellCopy& copy, std::function<void()> onBack, View page) {
  return vstack({.spacing = 6}, inPageColumn(MacCheckBackButton{copy, std::move(onBack)}), std::move(page));
}
