#include "TidewellUI/Page/RevealButton.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "views/Views.h"

View RevealButton::body(ViewContext& context) const {
  const View picture = TidewellGlyphView{TidewellGlyph::folder, glyphSize}
                       | foreground(TidewellDesign::palette(context).secondaryText)
                       | frame({.minWidth = 28, .minHeight = 28});
  return button(picture, action) | buttonStyle(PlainButtonStyle())
         | accessibility({.label = title + ", " + item}) | tooltip(title);
}
