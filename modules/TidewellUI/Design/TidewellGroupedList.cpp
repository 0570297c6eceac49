/*
 * Stacks the rows on a ground in the separator colour and rounds the corners of the whole, below
 * the title if there is one.
 */
#include "TidewellUI/Design/TidewellGroupedList.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Accessibility.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Stacks.h"
#include "views/Text.h"

View TidewellGroupedList::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  // The lines are gaps: each row covers the separator ground with its own colour, and the 1 point
  // between rows lets it show. Without the spacing there would be no lines.
  const StackOptions options = {.spacing = 1, .behindEach = palette.groupedBackground};
  return vstack({.alignment = Alignment::leading},
                when(title,
                     [&](const std::string& words) {
                       return text(words) | tidewellFont({12, Weight::medium})
                              | foreground(palette.secondaryText) | accessibility({.isHeader = true});
                     }),
                (isLazy ? lazyVstack(options, rows) : vstack(options, rows)) | background(palette.separator)
                    | clipped(roundedRectangle(10)));
}
