/*
 * Draws the clean card: a large value with words above and below it, the buttons, the bar and the
 * notes. `body` sets the headline above the rest, and drops the rest when the environment's
 * `macCleanColumnPart` isn't `whole`. The headline tries its layouts from the widest to the
 * narrowest, so the width that each part claims decides which one is taken. `ring` feeds the bar
 * and also tells whether a scan is running, which changes both the value and the buttons.
 */
#include "TidewellUI/Page/MacCleanCard.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellHeroButtonStyle.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCleanBar.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/OffBecause.h"
#include "views/Views.h"

namespace {

// Shared by the bar and the counting number, so that both move alike.
const Animation change = Animation::spring(0.35, 1);

/// Claims only part of its content's ideal width, so that a value that can shrink isn't sent to a line of its
/// own too early.
View shrinkableIdealWidth(double minimumScale, View content) {
  return layout(
      [=](const ProposedSize& proposal, const std::vector<LayoutChild>& children) {
        // `front()` needs a child. Only the first one is measured and placed.
        if (children.empty()) return LayoutResult{};
        const LayoutChild& child = children.front();
        ProposedSize offer = proposal;
        // Steps in only when no width is proposed, that is, when the ideal size is asked for: with
        // a scale of 0.6, a child of 300 points claims 180. A proposed width is passed on
        // unchanged.
        if (!offer.width) offer.width = minimumScale * child.size({}).width;
        LayoutResult result = {child.size(offer)};
        if (!proposal.width) result.size.width = *offer.width;
        result.place(child, {}, offer);
        return result;
      },
      std::move(content));
}

/// As many beside each other as there is room for, the others below.
View inLines(Size gap, View views) {
  // With 200 points, a gap of 20 by 12 and three children of 90 by 30, the second starts at 110
  // and just fits. The third would end at 310, so it goes to the left edge at a height of 42, and
  // the whole becomes 200 by 72.
  return layout(
      [=](const ProposedSize& proposal, const std::vector<LayoutChild>& children) {
        const double width = proposal.width.value_or(unlimited);
        LayoutResult result;
        Point next;
        double bottom = 0;
        for (const LayoutChild& child : children) {
          Size size = child.size({});
          // The first child of a line never moves on, or one that is wider than the room would
          // leave an empty line above itself. It's offered the full width instead.
          if (next.x > 0 && next.x + size.width > width) next = {0, bottom + gap.height};
          const ProposedSize offer = {std::min(size.width, width), {}};
          size = child.size(offer);
          result.place(child, next, offer);
          next.x += size.width + gap.width;
          // `bottom` is the lowest edge so far, so the next line clears the tallest child.
          // `next.x` already includes the gap for a following child, which is taken off the width
          // again.
          bottom = std::max(bottom, next.y + size.height);
          result.size = {std::max(result.size.width, next.x - gap.width), bottom};
        }
        return result;
      },
      std::move(views));
}

/// A text of the card that wraps.
View line(const std::string& words, TidewellFontSpec font, Color color) {
  return text(words) | tidewellFont(font) | foreground(color) | idealHeight();
}

}  // namespace

View MacCleanCard::body(ViewContext& context) const {
  const bool isDark = context[Environment::colorScheme] == ColorScheme::dark;
  // Any other part of the column gets the headline alone, and no padding below it.
  const bool isWhole = context[macCleanColumnPart] == MacCleanColumnPart::whole;
  const Shadow shadow = {Color::black().withOpacity(isDark ? 0.25 : 0.08), 22, {0, 10}};
  // Only the bar: where a whole page takes the place of another, texts on their way would cross each other.
  const View bar = MacCleanBarView{ring, 18} | animation(change, ring);
  return vstack({.alignment = Alignment::leading, .spacing = 16}, headline(context),
                when(isWhole, [&] { return group(bar, statusAndNotes(context)); }))
         | padding({.horizontal = 28, .top = 28, .bottom = isWhole ? 28.0 : 0.0})
         | fillWidth(Alignment::leading)
         | background(
             roundedRectangle(30).filled(TidewellDesign::palette(context).groupedBackground, shadow));
}

View MacCleanCard::headline(ViewContext& context) const {
  // The group leaves the arrangement to the stack around it, so the same buttons serve every
  // layout below.
  const View buttons = group(primaryButton(), actions);
  const auto besideButtons = [&](const View& centre) {
    return hstack({.spacing = 0}, centre, spacer(16),
                  vstack({.alignment = Alignment::trailing, .spacing = 12}, buttons) | idealWidth());
  };
  // "At least" goes above the number before the button goes below it.
  const View inOneLine = centreStack(context, Axis::horizontal);
  const View stacked = centreStack(context, Axis::vertical);
  // First come the buttons beside the value on one line, then beside the value in a column, and
  // last below it. In that last layout, the value and the buttons each choose their own form for
  // the width.
  return firstThatFits(
      Axis::horizontal, besideButtons(inOneLine), besideButtons(stacked),
      vstack({.alignment = Alignment::leading, .spacing = 12},
             firstThatFits(Axis::horizontal, inOneLine, stacked),
             firstThatFits(Axis::horizontal, hstack({.spacing = 12}, buttons), narrowButtons(context))));
}

// Comes into play only when the buttons don't fit in one row. In the part that is always visible,
// `actions` then give way to the primary button, unless a scan is running or there is no primary
// button to keep.
View MacCleanCard::narrowButtons(ViewContext& context) const {
  const bool isPrimaryEnough =
      context[macCleanColumnPart] == MacCleanColumnPart::alwaysVisible && primaryTitle && !isScanning(ring);
  if (isPrimaryEnough) return primaryButton();
  return vstack({.alignment = Alignment::leading, .spacing = 12}, primaryButton(),
                inLines({20, 12}, actions));
}

// Gives nothing without a title, so the layouts can include it without asking. A long title
// shrinks to three quarters at most and stays on one line.
View MacCleanCard::primaryButton() const {
  return when(primaryTitle, [&](const std::string& title) {
    return button(text(title) | tidewellFont({16, Weight::bold}) | lineLimit(1) | shrinkingTo(0.75),
                  onPrimary)
           | buttonStyle(TidewellHeroButtonStyle()) | shortcut(Shortcut::defaultAction())
           | disabled(!isPrimaryEnabled) | offBecause(primaryObstacle) | inheritsFocus(inheritsFocusAtPrimary)
           | id(primaryPurpose);
  });
}

// `value` only sets how the parts of the value itself are arranged; the other words stand above
// and below it either way. The children are ignored when read out, as the value may be split into
// several texts, and the label speaks for them all.
View MacCleanCard::centreStack(ViewContext& context, Axis value) const {
  const auto& palette = TidewellDesign::palette(context);
  return vstack({.alignment = Alignment::leading, .spacing = 2},
                when(centre.top,
                     [&](const std::string& words) {
                       return text(words) | tidewellFont({14, Weight::semibold})
                              | foreground(palette.secondaryText);
                     }),
                valueText(value) | foreground(palette.ink) | lineLimit(1) | shrinkingTo(0.6),
                when(centre.bottom,
                     [&](const std::string& words) {
                       return line(words, {14, Weight::medium}, palette.secondaryText);
                     }))
         | accessibility({.children = Accessibility::Children::ignored, .label = centre.accessibilityLabel});
}

View MacCleanCard::valueText(Axis axis) const {
  // During a scan the value is one smaller text that may take two lines. It isn't split or
  // counted, and the axis makes no difference.
  if (isScanning(ring)) return text(centre.value) | tidewellFont({40, Weight::bold}) | lineLimit(2);
  const std::string& large = centre.emphasis ? *centre.emphasis : centre.value;
  // The 0.6 matches the limit in `centreStack`: the number claims the width it has when it's
  // shrunk the furthest. Changing just one of them would make the headline choose its layout by a
  // width that the number can't take, or too early.
  const View number = shrinkableIdealWidth(0.6, countingText(large, change)
                                                    | tidewellFont({72, Weight::bold, FontDesign::rounded})
                                                    | equalWidthDigits());
  if (large == centre.value) return number;

  // Empty words give no view, so a value that begins or ends with its number gets nothing on that
  // side.
  const auto small = [](const std::string& words) {
    return when(!words.empty(), [&] {
      return text(words) | tidewellFont({20, Weight::bold, FontDesign::rounded}) | idealSize();
    });
  };
  // `emphasis` has to occur in `value`, and its first occurrence counts. "At least 2.4 GB" with
  // the emphasis "2.4" is split into "At least ", the large number and " GB".
  const size_t start = centre.value.find(large);
  const View parts =
      group(small(centre.value.substr(0, start)), number, small(centre.value.substr(start + large.size())));
  return axis == Axis::horizontal ? hstack({.alignment = Alignment::firstTextBaseline, .spacing = 0}, parts)
                                  : vstack({.alignment = Alignment::leading, .spacing = 0}, parts);
}

// With neither a status nor notes, it gives an empty view and not an empty column that fills the
// width.
View MacCleanCard::statusAndNotes(ViewContext& context) const {
  if (!statusLine && notes.isNothing()) return {};
  return vstack({.alignment = Alignment::leading, .spacing = 8},
                when(statusLine,
                     [&](const std::string& words) {
                       return line(words, {14, Weight::medium},
                                   TidewellDesign::palette(context).secondaryText);
                     }),
                notes)
         | fillWidth(Alignment::leading);
}

View MacCleanCardNote::body(ViewContext& context) const {
  return line(text, {14}, TidewellDesign::palette(context).secondaryText);
}

View MacCleanCardLinkedNote::body(ViewContext&) const {
  // `::text` is the function that makes a view, as `text` alone means this struct's own member
  // here. That member is also the button's hint, so the link can be understood when it's read out
  // by itself.
  const View label = hstack({.alignment = Alignment::firstTextBaseline, .spacing = 6},
                            ::text(linkTitle) | tidewellFont({14, Weight::medium}),
                            symbol(TidewellSymbol::chevronRight) | tidewellFont({14}));
  // The button is higher than its words. It lies over a copy of them, so that the lines keep their distance.
  const View link =
      label | padding({.horizontal = 8}) | invisible()
      | overlay(button(label, action) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet})
                | accessibility({.hint = text}) | idealSize())
      | idealSize();
  const View note = MacCleanCardNote{text};
  // Beside the note, the link shares its baseline. If the two don't fit in one row, it goes below
  // without any spacing.
  return firstThatFits(
      Axis::horizontal, hstack({.alignment = Alignment::firstTextBaseline, .spacing = 8}, note, link),
      vstack({.alignment = Alignment::leading, .spacing = 0}, note, link | alignedByWords()));
}
