#include "TidewellUI/Page/MoveFooter.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/OffBecause.h"
#include "views/Views.h"

View MoveFooter::body(ViewContext& context) const {
  const View label = hstack({.spacing = 6}, TidewellGlyphView{TidewellGlyph::trash, 14}, text(moveTitle));
  const View choice =
      besideOrBelow({.textWidth = scaledFontSize(180, context)},
                    when(summary, [](const std::string& words) { return text(words) | idealHeight(); })
                        | tidewellFont({12}) | foreground(TidewellDesign::palette(context).secondaryText),
                    button(label, onMove) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary})
                        | shortcut(Shortcut::commandDelete()) | disabled(!isEnabled) | offBecause(obstacle));
  return vstack({.alignment = Alignment::leading, .spacing = 12}, status, choice | fillWidth())
         | padding({.top = 12});
}
