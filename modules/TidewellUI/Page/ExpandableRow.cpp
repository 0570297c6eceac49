/*
 * Shows a row that opens and closes the content below it. The state belongs to the caller's
 * `isExpanded`: a click writes there, and `body` draws arrow, spoken state and content from one
 * reading of it.
 */
#include "TidewellUI/Page/ExpandableRow.h"

#include "TidewellUI/Design/MacCheckBundlePressableStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Page/RowArrow.h"
#include "views/Views.h"

View ExpandableRow::body(ViewContext& context) const {
  const bool isOpen = isExpanded.get();
  const View head = hstack({.spacing = 12}, label | fillWidth(Alignment::leading), RowArrow{isOpen})
                    | frame({.minHeight = 36});
  // The handler reads the state anew at the click rather than use `isOpen`, which may have changed
  // since this was drawn.
  const View row = button(head, [isExpanded = isExpanded] { isExpanded.set(!isExpanded.get()); })
                   | buttonStyle(MacCheckBundlePressableStyle()) | withoutFocusRing()
                   | accessibility({.label = accessibilityLabel,
                                    .value = tidewellCopy(context).expansionStateText(isOpen),
                                    .hint = help,
                                    .isExpanded = isOpen})
                   | tooltip(help.value_or(""));
  const View line = TidewellDesign::palette(context).separator | frame({.height = 1})
                    | padding({.vertical = lineGap}) | accessibilityHidden();
  // The note stands outside the button and the condition: it shows in both states, and a click on
  // it doesn't toggle the row.
  return vstack({.alignment = Alignment::leading, .spacing = 0}, row, note, when(isOpen, [&] {
                  return group(line, content | fillWidth(Alignment::leading) | padding({.bottom = 8}));
                }));
}
