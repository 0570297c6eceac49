#include "TidewellUI/Agents/MacNowStatusPill.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

TidewellSymbol symbolFor(MacNowScreenText::StatusPill::Kind kind) {
  using enum MacNowScreenText::StatusPill::Kind;
  switch (kind) {
    case connected:
      return TidewellSymbol::link;
    case waiting:
      return TidewellSymbol::clock;
    case needsAttention:
      break;
  }
  return TidewellSymbol::exclamationmarkTriangle;
}

}  // namespace

View MacNowStatusPill::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  return hstack({.alignment = Alignment::firstTextBaseline, .spacing = 4}, symbol(symbolFor(pill.kind)),
                text(pill.text) | idealHeight())
         | tidewellFont({12, Weight::semibold}) | foreground(palette.ink)
         | padding({.horizontal = 8, .vertical = 3})
         | overlay(roundedRectangle(6).border(palette.controlBorder, 1));
}
