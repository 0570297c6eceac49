/*
 * Builds two ways to say that there is nothing to list: a centred card with glyph, words and
 * actions for a whole page, and a short note at the leading edge for the place of a list's rows.
 */
#include "TidewellUI/Page/EmptyStateCard.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/PageScroll.h"
#include "views/Views.h"

View EmptyStateCard::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  // The message's greatest width grows with the text size, so larger letters don't leave just a
  // few words on each line.
  const View words = vstack({.spacing = 6},
                            text(title) | tidewellFont({20, Weight::bold}) | foreground(palette.ink)
                                | accessibility({.isHeader = true}),
                            text(message) | tidewellFont({14}) | foreground(palette.secondaryText)
                                | frame({.maxWidth = scaledFontSize(460, context)}))
                     | textAlignment(Alignment::center);
  // The actions are given twice, as a row and as a column, and the column is taken where the row
  // is too wide. A warning's glyph has the stronger ink of the title.
  return centredOrScrolled(
             vstack({.spacing = 14},
                    TidewellGlyphView{glyph, 28}
                        | foreground(glyph == TidewellGlyph::warning ? palette.ink : palette.secondaryText),
                    words,
                    firstThatFits(Axis::horizontal, hstack({.spacing = 10}, actions),
                                  vstack({.spacing = 10}, actions))
                        | padding({.top = 4}))
             | padding(32))
         | tidewellSurface(TidewellSurfaceLevel::base);
}

// Has no ground or inset of its own, so these come from what surrounds it. Without a message the
// title stands alone.
View EmptyListNote::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  return vstack({.alignment = Alignment::leading, .spacing = 4},
                text(title) | tidewellFont({14, Weight::medium}) | foreground(palette.ink),
                when(message, [&](const std::string& words) {
                  return text(words) | tidewellFont({12}) | foreground(palette.secondaryText);
                }));
}
