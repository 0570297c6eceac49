#include "TidewellUI/Records/MacRecordsAuditCard.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/FoldButton.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "views/Views.h"

namespace {

TidewellSymbol symbolOf(CleanupAuditChainStatus status) {
  switch (status) {
    case CleanupAuditChainStatus::intact:
      return TidewellSymbol::checkmark;
    case CleanupAuditChainStatus::unverifiable:
      return TidewellSymbol::questionmarkCircle;
    case CleanupAuditChainStatus::broken:
      return TidewellSymbol::exclamationmarkTriangle;
  }
  return {};
}

}  // namespace

View MacRecordsAuditCard::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const View result = hstack({.alignment = Alignment::firstTextBaseline, .spacing = 10},
                             symbol(symbolOf(audit.status)) | tidewellFont({20, Weight::semibold}),
                             text(audit.result) | tidewellFont({20, Weight::bold}) | idealHeight())
                      | foreground(palette.ink)
                      | accessibility({.children = Accessibility::Children::combined});
  const auto note = [](const std::string& words) { return MacCleanCardNote{words}; };
  return vstack({.alignment = Alignment::leading, .spacing = 16},
                vstack({.alignment = Alignment::leading, .spacing = 6},
                       text(audit.title) | tidewellFont({14, Weight::semibold})
                           | foreground(palette.secondaryText) | accessibility({.isHeader = true}),
                       result),
                vstack({.alignment = Alignment::leading}, when(audit.unverifiableLimit, note),
                       note(audit.visibleLimit), FoldButton{audit.foldTitle, isExpanded},
                       when(isExpanded.get(),
                            [&] {
                              return group(MacRecordsLimitTable{audit.foldRows},
                                           note(audit.foldNote) | padding({.top = 4}));
                            })))
         | largeCard() | accessibility({.label = audit.title});
}

View MacRecordsLimitTable::body(ViewContext& context) const {
  using Row = MacRecordsScreenText::LimitRow;
  const auto& palette = TidewellDesign::palette(context);
  const auto name = [&](const Row& row) {
    return text(row.name) | tidewellFont({14, Weight::semibold}) | foreground(palette.secondaryText);
  };
  const auto detail = [&](const Row& row) {
    return text(row.detail) | tidewellFont({14}) | foreground(palette.ink) | idealHeight();
  };
  // Every name stands on all the others, so that the second column begins behind the widest.
  const View widest = zstack(Alignment::leading, forEach(rows, name)) | idealSize() | invisible();
  const double nameWidth = scaledFontSize(88, context), detailWidth = scaledFontSize(260, context);
  const auto beside = [&](const Row& row) {
    return hstack({.alignment = Alignment::firstTextBaseline, .spacing = 12},
                  zstack(Alignment::topLeading, widest, name(row) | idealSize())
                      | frame({.minWidth = nameWidth, .alignment = Alignment::leading}),
                  detail(row)
                      | frame({.minWidth = detailWidth,
                               .idealWidth = detailWidth,
                               .maxWidth = unlimited,
                               .alignment = Alignment::leading}))
           | accessibility({.children = Accessibility::Children::combined});
  };
  const auto below = [&](const Row& row) {
    return vstack({.alignment = Alignment::leading, .spacing = 2}, name(row), detail(row))
           | fillWidth(Alignment::leading) | accessibility({.children = Accessibility::Children::combined});
  };
  const StackOptions lines = {.alignment = Alignment::leading, .spacing = 10};
  return firstThatFits(Axis::horizontal, vstack(lines, forEach(rows, beside)),
                       vstack(lines, forEach(rows, below)));
}
