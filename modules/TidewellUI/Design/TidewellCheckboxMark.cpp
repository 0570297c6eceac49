/*
 * Draws the box as layers: an ink ground if something is chosen, the border, then a dash or a tick
 * in the background colour, which looks cut out of the ink.
 */
#include "TidewellUI/Design/TidewellCheckboxMark.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Accessibility.h"
#include "views/Effects.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Stacks.h"
#include "views/Text.h"

View TidewellCheckboxMark::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const double side = scaledFontSize(20, context);
  const bool isFilled = isOn || isMixed;
  const Shape box = roundedRectangle(5);
  View mark;
  // Mixed goes before on: with both set, the dash is drawn and not the tick.
  if (isMixed) {
    // A side of 20 gives a dash of 10 by 1.6; below a side of 17.5 the height stays at 1.4.
    mark = roundedRectangle(1).filled(palette.background)
           | frame({.width = side * 0.5, .height = std::max(side * 0.08, 1.4)});
  } else if (isOn) {
    // The 12 is left unscaled here because the glyph view applies the text size itself.
    mark = TidewellGlyphView{TidewellGlyph::checkmark, 12} | foreground(palette.background);
  }
  return zstack(Alignment::center, when(isFilled, [&] { return box.filled(palette.ink); }),
                box.border(isFilled ? palette.ink : palette.secondaryText, 1.4), mark)
         | frame({.width = side, .height = side}) | opacity(isEnabled ? 1 : 0.4)
         | accessibility({.isOn = isOn, .isMixed = isMixed});
}
