#include "TidewellUI/Records/MacRecordsView.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/ExpandableRow.h"
#include "TidewellUI/Page/GroupTitle.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/Membership.h"
#include "TidewellUI/Page/PageHead.h"
#include "TidewellUI/Page/PageScroll.h"
#include "TidewellUI/Page/RowText.h"
#include "TidewellUI/Page/SizeText.h"
#include "TidewellUI/Page/SkippedItems.h"
#include "TidewellUI/Records/MacRecordsAuditCard.h"
#include "TidewellUI/Records/MacRecordsEntryRow.h"
#include "TidewellUI/Records/MacRecordsMonthCard.h"
#include "TidewellUI/Session/SkippedItemSummary.h"
#include "views/Views.h"

namespace {

/// The title of a day, with a short summary beside or below it.
View dayHeading(const std::string& title, const std::optional<std::string>& summary, ViewContext& context) {
  const auto& palette = TidewellDesign::palette(context);
  const View words =
      group(text(title) | tidewellFont({16, Weight::bold}) | foreground(palette.ink) | idealHeight(),
            when(summary, [&](const std::string& line) {
              return text(line) | tidewellFont({14}) | foreground(palette.secondaryText) | idealHeight();
            }));
  return firstThatFits(Axis::horizontal,
                       hstack({.alignment = Alignment::firstTextBaseline, .spacing = 10}, words),
                       vstack({.alignment = Alignment::leading, .spacing = 2}, words))
         | accessibility({.children = Accessibility::Children::combined, .isHeader = true});
}

/// What the last scans left alone, unfolded when people want to know.
struct SkippedRow {
  MacRecordsScreenText::Skipped skipped;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const auto isOpen = context.state(false);
    return ExpandableRow{.label = RowText{skipped.rowTitle, {}, SizeText{skipped.count}},
                         .isExpanded = isOpen.binding(),
                         .content = when(*isOpen, [&] { return details(context); })}
           | rowCard();
  }

 private:
  View details(ViewContext& context) const {
    return vstack({.alignment = Alignment::leading, .spacing = 10},
                  text(skipped.summary) | tidewellFont({14})
                      | foreground(TidewellDesign::palette(context).secondaryText) | idealHeight(),
                  SkippedItemsSafetySummaryView{summarizeSkippedItems(*skipped.items), copy},
                  SkippedItemsDetailList{*skipped.items, copy});
  }
};

}  // namespace

View MacRecordsView::body(ViewContext& context) const {
  if (context[macCleanColumnPart] == MacCleanColumnPart::alwaysVisible)
    return compact(context) | tidewellSurface(TidewellSurfaceLevel::base);

  // The card stands elsewhere in a narrow window, and stays open there.
  const auto isAuditOpen = context.state(false);
  const View audit =
      when(text.audit, [&](const auto& its) { return MacRecordsAuditCard{its, isAuditOpen.binding()}; });
  const View pane = dayPane(context, text.dayPane.rows.size());
  const StackOptions column = {.alignment = Alignment::leading, .spacing = 14};
  const double cardWidth = scaledFontSize(302, context), paneWidth = scaledFontSize(300, context);
  const View page =
      vstack({.alignment = Alignment::leading, .spacing = 16}, header(),
             firstThatFits(Axis::horizontal,
                           hstack({.alignment = Alignment::top, .spacing = 18},
                                  vstack(column, monthCard(), audit) | frame({.width = cardWidth}),
                                  pane
                                      | frame({.minWidth = paneWidth,
                                               .idealWidth = paneWidth,
                                               .maxWidth = unlimited,
                                               .alignment = Alignment::leading})),
                           vstack(column, monthCard(), pane, audit)),
             skipped());
  return pageScrollToEdge(page | frame({.maxWidth = scaledFontSize(800, context)}) | fillWidth())
         | tidewellSurface(TidewellSurfaceLevel::base);
}

View MacRecordsView::header() const {
  return PageHead{.title = text.title,
                  .control = button(text.exportTitle, onExport)
                             | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet})
                             | disabled(!isExportEnabled) | alignedByWords()};
}

View MacRecordsView::monthCard() const {
  return MacRecordsMonthCard{text.month,
                             [selection = selection](const auto& chosen) { selection.set(chosen); }};
}

View MacRecordsView::dayPane(ViewContext& context, size_t limit) const {
  const auto& pane = text.dayPane;
  const auto& rows = pane.rows;
  const std::vector<MacRecordsScreenText::Row> shown(rows.begin(),
                                                     rows.begin() + std::min(limit, rows.size()));
  return vstack(
      {.alignment = Alignment::leading, .spacing = 10},
      when(pane.title,
           [&](const std::string& title) {
             return dayHeading(title, pane.summary, context) | padding({.leading = 6});
           }),
      when(pane.message,
           [&](const std::string& message) {
             return ::text(message) | tidewellFont({14})
                    | foreground(TidewellDesign::palette(context).secondaryText) | idealHeight() | rowCard();
           }),
      lazyVstack({}, forEachInView(shown, &MacRecordsScreenText::Row::id,
                                   [expanded = expandedEntryIDs](const MacRecordsScreenText::Row& row) {
                                     const auto isExpanded = membership(expanded, row.id);
                                     return MacRecordsEntryRow{row, isExpanded.get(),
                                                               [=](bool isOpen) { isExpanded.set(isOpen); }};
                                   })));
}

View MacRecordsView::skipped() const {
  return when(text.skipped, [&](const MacRecordsScreenText::Skipped& its) {
    return vstack({.alignment = Alignment::leading}, GroupTitle{its.title}, SkippedRow{its, copy})
           | padding({.top = 12});
  });
}

View MacRecordsView::compact(ViewContext& context) const {
  const double paneWidth = scaledFontSize(300, context);
  return vstack({.alignment = Alignment::leading, .spacing = 16}, header(),
                firstThatFits(Axis::horizontal,
                              hstack({.alignment = Alignment::top, .spacing = 18},
                                     monthCard() | frame({.width = scaledFontSize(302, context)}),
                                     dayPane(context, 1)
                                         | frame({.minWidth = paneWidth,
                                                  .idealWidth = paneWidth,
                                                  .maxWidth = unlimited,
                                                  .alignment = Alignment::leading})),
                              monthCard()))
         | frame({.maxWidth = scaledFontSize(800, context)});
}
