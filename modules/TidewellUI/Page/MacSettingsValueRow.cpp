#include "TidewellUI/Page/MacSettingsValueRow.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

View MacSettingsValueRow::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const View name = text(title) | tidewellFont({14}) | foreground(palette.ink) | idealHeight();
  const View line = when(detail, [&](const std::string& words) {
    return text(words) | tidewellFont({14}) | foreground(palette.secondaryText) | idealHeight();
  });
  const View shown =
      text(value) | tidewellFont({14, Weight::medium}) | equalWidthDigits() | foreground(palette.ink);
  const StackOptions column = {.alignment = Alignment::leading, .spacing = 2};

  const View top = firstThatFits(Axis::horizontal,
                                 hstack({.alignment = Alignment::firstTextBaseline, .spacing = 16},
                                        name
                                            | frame({.minWidth = scaledFontSize(160, context),
                                                     .maxWidth = unlimited,
                                                     .alignment = Alignment::leading}),
                                        shown | textAlignment(Alignment::trailing) | idealSize()),
                                 vstack(column, name, shown | idealHeight()));
  return vstack(column, top, line) | fillWidth(Alignment::leading)
         | accessibility({.children = Accessibility::Children::ignored,
                          .label = title,
                          .value = detail ? value + ", " + *detail : value});
}
