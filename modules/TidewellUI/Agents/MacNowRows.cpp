#include "TidewellUI/Agents/MacNowRows.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/OpenableRow.h"
#include "TidewellUI/Page/SizeText.h"
#include "views/Views.h"

View MacNowNoticeRows::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const auto row = [&](const MacNowScreenText::NoticeRow& notice) {
    const View time = text(notice.time) | foreground(palette.secondaryText) | idealSize();
    const View detail =
        when(notice.detail, [](const std::string& words) { return text(words) | idealHeight(); });
    return firstThatFits(Axis::horizontal,
                         hstack({.alignment = Alignment::firstTextBaseline, .spacing = 0}, time, spacer(48),
                                detail | textAlignment(Alignment::trailing)),
                         vstack({.alignment = Alignment::leading, .spacing = 2}, time, detail))
           | accessibility({.children = Accessibility::Children::ignored,
                            .label = notice.time + (notice.detail ? ", " + *notice.detail : "")});
  };
  return vstack({.alignment = Alignment::leading, .spacing = 6},
                forEach(rows, &MacNowScreenText::NoticeRow::id, row))
         | tidewellFont({14}) | equalWidthDigits() | foreground(palette.ink);
}

View MacNowPileRow::body(ViewContext&) const {
  return OpenableRow{.text = {pile.name, pile.detail, SizeText{pile.size, pile.isSizeMeasured}},
                     .action = action,
                     .card = {.ground = TidewellSurfaceLevel::base},
                     .accessibilityLabel = pile.accessibilityLabel,
                     .accessibilityValue = pile.accessibilityValue,
                     .help = pile.exactTime};
}
