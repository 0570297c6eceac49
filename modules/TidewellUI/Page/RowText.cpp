#include "TidewellUI/Page/RowText.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "views/Views.h"

View RowText::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const View words =
      vstack({.alignment = Alignment::leading, .spacing = 2},
             text(title) | tidewellFont({16, Weight::semibold}) | foreground(palette.ink) | idealHeight(),
             when(detail, [&](const std::string& line) {
               return text(line) | tidewellFont({14}) | foreground(palette.secondaryText) | idealHeight();
             }));
  return besideOrBelow({.below = 6, .textWidth = scaledFontSize(240, context)}, words, value);
}
