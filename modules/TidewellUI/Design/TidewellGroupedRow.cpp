/*
 * Lays out one row: title and detail at the start, then a spacer that pushes the trailing view and
 * the accessory to the end. It paints no ground and takes no presses itself; the accessory only
 * shows what a press would do.
 */
#include "TidewellUI/Design/TidewellGroupedRow.h"

#include "TidewellUI/Design/TidewellCheckboxMark.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGlyph.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Accessibility.h"
#include "views/Layout.h"
#include "views/Stacks.h"
#include "views/Text.h"

View TidewellGroupedRow::body(ViewContext& context) const {
  using Kind = TidewellRowAccessory::Kind;
  const auto& palette = TidewellDesign::palette(context);
  // An accessory of kind `none` meets neither condition below, so the row then ends with
  // `trailing`.
  const View row =
      hstack({.spacing = 12},
             vstack({.alignment = Alignment::leading, .spacing = 2},
                    text(title) | tidewellFont({14, Weight::medium}) | foreground(palette.ink),
                    when(detail,
                         [&](const std::string& line) {
                           return text(line) | tidewellFont({12}) | foreground(palette.secondaryText);
                         })),
             spacer(8), trailing,
             when(accessory.kind() == Kind::chevron,
                  [&] {
                    return TidewellGlyphView{TidewellGlyph::chevronRight, 14}
                           | foreground(palette.secondaryText);
                  }),
             when(accessory.kind() == Kind::checkbox, [&] { return TidewellCheckboxMark{accessory.isOn()}; }))
      | padding({.horizontal = 14, .vertical = 10}) | fillWidth(Alignment::leading);
  // Only a row with a check box is joined into one element, so that title, detail and state are
  // read together. Other rows keep their parts separate.
  if (accessory.kind() != Kind::checkbox) return row;
  return row | accessibility({.children = Accessibility::Children::combined});
}
