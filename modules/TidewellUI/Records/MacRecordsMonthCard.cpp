#include "TidewellUI/Records/MacRecordsMonthCard.h"

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/SizeText.h"
#include "views/Views.h"

namespace {

using Text = MacRecordsScreenText;

struct Day {
  Text::DayCell cell;
  std::function<void(Text::CalendarSelection)> onSelect;

  View body(ViewContext& context) const {
    const Color chosen = TidewellDesign::subtleFill(context[Environment::colorScheme]);
    const View label = vstack({.spacing = 3}, number(context), mark(context))
                       | frame({.maxWidth = unlimited, .minHeight = scaledFontSize(36, context)})
                       | background(roundedRectangle(10).filled(cell.isSelected ? chosen : Color::clear()));
    return button(label, [select = onSelect, to = cell.selection] { select(to); })
           | buttonStyle(MacCheckBundlePressableStyle{.ringRadius = 14}) | withoutFocusRing()
           | disabled(!cell.isEnabled)
           | accessibility(
               {.label = cell.accessibilityLabel, .isOn = cell.isSelected, .isOneOfSeveral = true});
  }

 private:
  View number(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const double side = scaledFontSize(21, context);
    const View ring = circle().border(palette.controlBorder, 1.2);
    return text(cell.number) | tidewellFont({14, cell.isToday ? Weight::bold : Weight::regular})
           | equalWidthDigits() | foreground(cell.isEnabled ? palette.ink : palette.secondaryText)
           | opacity(cell.isEnabled ? 1 : 0.5) | frame({.width = side, .height = side})
           | overlay(when(cell.isToday, [&] { return ring; }));
  }

  /// As high without a mark, so that the numbers of a week stand in one line.
  View mark(ViewContext& context) const {
    const Color ink = TidewellDesign::palette(context).ink;
    const double size = scaledFontSize(5, context);
    View picture = Color::clear() | frame({.width = 1});
    if (cell.mark == Text::DayMark::record)
      picture = circle().filled(ink) | frame({.width = size, .height = size});
    if (cell.mark == Text::DayMark::failure)
      picture = symbol(TidewellSymbol::exclamationmarkTriangleFill) | tidewellFont({11, Weight::semibold})
                | foreground(ink);
    return picture | frame({.height = scaledFontSize(7, context)}) | accessibilityHidden();
  }
};

/// `show` of the month, in the room that the largest of its year takes.
View inRoomOfYear(const Text::Month& month, const std::function<View(const Text::MonthHead&)>& show) {
  return zstack(Alignment::topLeading,
                zstack(Alignment::topLeading, forEach(month.headsOfYear, show)) | invisible(),
                show(month.head));
}

}  // namespace

View MacRecordsMonthCard::body(ViewContext& context) const {
  const auto summary = [&](const Text::MonthHead& head) {
    return vstack({.alignment = Alignment::leading, .spacing = 4},
                  text(head.heading) | tidewellFont({14, Weight::semibold})
                      | foreground(TidewellDesign::palette(context).secondaryText) | idealHeight(),
                  TotalText{head.total, head.isTotalNumber},
                  when(!head.note.empty(), [&] { return MacCleanCardNote{head.note}; }))
           | accessibility({.children = Accessibility::Children::combined});
  };
  return vstack({.alignment = Alignment::leading, .spacing = 12}, inRoomOfYear(month, summary),
                navigation(context), days(context))
         | largeCard();
}

View MacRecordsMonthCard::navigation(ViewContext& context) const {
  const auto title = [&](const Text::MonthHead& head) {
    return text(head.title) | tidewellFont({16, Weight::bold}) | equalWidthDigits()
           | foreground(TidewellDesign::palette(context).ink) | idealSize()
           | accessibility({.isHeader = true});
  };
  return hstack({.spacing = 2}, arrow(TidewellSymbol::chevronLeft, month.previousTitle, month.previous),
                inRoomOfYear(month, title), arrow(TidewellSymbol::chevronRight, month.nextTitle, month.next))
         | alignedByWords();
}

View MacRecordsMonthCard::arrow(TidewellSymbol picture, const std::string& title,
                                const std::optional<Text::CalendarSelection>& target) const {
  return button(symbol(picture) | tidewellFont({12, Weight::semibold}),
                [select = onSelect, target] {
                  if (target) select(*target);
                })
         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet}) | disabled(!target)
         | accessibility({.label = title});
}

View MacRecordsMonthCard::days(ViewContext& context) const {
  const View names = forEach(month.weekdays, [&](const std::string& name) {
    return text(name) | tidewellFont({12, Weight::medium})
           | foreground(TidewellDesign::palette(context).secondaryText) | lineLimit(1) | shrinkingTo(0.6)
           | frame({.maxWidth = unlimited, .minHeight = scaledFontSize(20, context)}) | accessibilityHidden();
  });
  const std::vector<View> blanks(month.leadingBlankCount, Color::clear() | frame({.height = 1}));
  const View cells = forEach(month.days, [&](const Text::DayCell& cell) { return Day{cell, onSelect}; });
  return grid(ColumnGrid{.columns = 7, .columnSpacing = 2, .rowSpacing = 2},
              group(names, View(blanks), cells))
         | oneTabStop();
}
