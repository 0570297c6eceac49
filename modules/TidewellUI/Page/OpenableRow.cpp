#include "TidewellUI/Page/OpenableRow.h"

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/RowArrow.h"
#include "views/Views.h"

View OpenableRow::body(ViewContext& context) const {
  const View picture = when(symbol, [&](TidewellSymbol its) {
    return ::symbol(its) | tidewellFont({16}) | foreground(TidewellDesign::palette(context).secondaryText)
           | frame({.width = scaledFontSize(24, context) + 8});
  });
  const View arrow = action ? View(RowArrow()) : RowArrow() | invisible();
  const View content =
      hstack({.spacing = 12}, picture, text, arrow) | frame({.minHeight = 36}) | rowCard(card);
  const View row = !action
                       ? content
                       : button(content, action) | buttonStyle(MacCheckBundlePressableStyle{.ringRadius = 22})
                             | withoutFocusRing();
  return row | tooltip(help.value_or(""))
         | accessibility({.children = Accessibility::Children::combined,
                          .label = accessibilityLabel,
                          .value = accessibilityValue});
}
