#include "TidewellUI/Records/MacRecordsEntryRow.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/ExpandableRow.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/SizeText.h"
#include "views/Views.h"

namespace {

using Text = MacRecordsScreenText;

struct Head {
  Text::Row row;

  View body(ViewContext& context) const {
    const View time = text(row.time) | tidewellFont({14, Weight::medium}) | equalWidthDigits()
                      | foreground(TidewellDesign::palette(context).secondaryText) | idealSize();
    const double enough = scaledFontSize(120, context);
    const Modifier wide = frame(
        {.minWidth = enough, .idealWidth = enough, .maxWidth = unlimited, .alignment = Alignment::leading});
    const Modifier inColumn =
        frame({.minWidth = scaledFontSize(84, context), .alignment = Alignment::leading});
    const View size = sizes(context, Alignment::trailing) | idealSize();
    return firstThatFits(
        Axis::horizontal, hstack({.spacing = 12}, time | inColumn, action(context) | wide, size),
        hstack({.spacing = 12},
               vstack({.alignment = Alignment::leading, .spacing = 4}, time, action(context)) | wide, size),
        vstack({.alignment = Alignment::leading, .spacing = 4}, time, action(context),
               sizes(context, Alignment::leading)));
  }

 private:
  View action(ViewContext& context) const {
    return vstack({.alignment = Alignment::leading, .spacing = 4},
                  text(row.action) | tidewellFont({16, Weight::semibold})
                      | foreground(TidewellDesign::palette(context).ink) | idealHeight(),
                  forEach(row.statuses, [&](const Text::Status& status) { return line(status, context); }),
                  when(row.sizeLimit, [](const std::string& words) {
                    return MacCleanCardNote{words} | padding({.top = 2});
                  }));
  }

  static View line(const Text::Status& status, ViewContext& context) {
    const auto& palette = TidewellDesign::palette(context);
    const Weight weight = status.isFailure ? Weight::semibold : Weight::regular;
    return hstack({.alignment = Alignment::firstTextBaseline, .spacing = 4},
                  when(status.isFailure,
                       [] {
                         return symbol(TidewellSymbol::exclamationmarkTriangle)
                                | tidewellFont({12, Weight::semibold});
                       }),
                  text(status.text) | tidewellFont({14, weight}) | idealHeight())
           | foreground(status.isFailure ? palette.ink : palette.secondaryText);
  }

  View sizes(ViewContext& context, Alignment alignment) const {
    if (!row.isSizeShown) return {};
    return vstack({.alignment = alignment, .spacing = 4},
                  when(!row.size.empty(), [&] { return SizeText{row.size}; }),
                  text(row.count) | tidewellFont({14}) | equalWidthDigits()
                      | foreground(TidewellDesign::palette(context).secondaryText))
           | textAlignment(alignment);
  }
};

struct Detail {
  Text::Row row;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const auto item = [&](const Text::Item& one) {
      return hstack({.alignment = Alignment::firstTextBaseline},
                    text(one.path) | foreground(one.size ? palette.ink : palette.secondaryText)
                        | lineLimit(1, Truncation::middle) | tooltip(one.path),
                    when(one.size,
                         [](const std::string& size) {
                           return group(spacer(8), text(size) | equalWidthDigits() | idealSize());
                         }))
             | accessibility({.children = Accessibility::Children::combined});
    };
    return vstack({.alignment = Alignment::leading},
                  text(row.heading) | tidewellFont({14}) | foreground(palette.ink) | idealHeight(),
                  text(row.summary) | tidewellFont({14}) | idealHeight(),
                  forEach(row.reasons,
                          [](const std::string& reason) {
                            return text(reason) | tidewellFont({14}) | selectable() | idealHeight();
                          }),
                  when(!row.items.empty(),
                       [&] {
                         return vstack({.alignment = Alignment::leading, .spacing = 6},
                                       forEach(row.items, item))
                                | tidewellFont({12}) | padding({.top = 4});
                       }))
           | foreground(palette.secondaryText);
  }
};

}  // namespace

View MacRecordsEntryRow::body(ViewContext&) const {
  return ExpandableRow{.label = Head{row},
                       .isExpanded = {[isOpen = isExpanded] { return isOpen; }, onExpand},
                       .content = Detail{row},
                       .accessibilityLabel = row.accessibilityLabel,
                       .lineGap = 12}
         | rowCard({.verticalInset = 12});
}
