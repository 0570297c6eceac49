/*
 * Turns a button's label into one of three looks. The body settles the strength and the hover
 * veil, `dressed` adds font, colour, margins and ground for the kind, and the body then recolours
 * grey words and fades the whole.
 */
#include "TidewellUI/Design/TidewellButtonStyle.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Effects.h"
#include "views/Layout.h"
#include "views/Shape.h"
#include "views/Text.h"

namespace {

// Shared by the quiet look and `alignedByWords`, which takes the same amount off again; with two
// different values the words would no longer line up.
constexpr double quietMargin = 8;
const Shape slab = roundedRectangle(TidewellButtonStyle::cornerRadius);

/// `veil` lies below the words, which stay as clear as they are.
View dressed(const View& label, TidewellButtonKind kind, const View& veil,
             const TidewellDesign::Palette& palette) {
  const auto padded = [&](const View& words, double margin) {
    return words | padding({.horizontal = margin, .vertical = 6}) | frame({.minHeight = 36})
           | background(veil);
  };
  switch (kind) {
    case TidewellButtonKind::primary:
      // Each further background goes below the last, so the slab must follow the veil that
      // `padded` adds, or it would hide it.
      return padded(label | tidewellFont({14, Weight::semibold}) | foreground(palette.primaryButtonText), 16)
             | background(slab.filled(palette.primaryButton));
    case TidewellButtonKind::bordered:
      return padded(label | tidewellFont({14, Weight::medium}) | foreground(palette.ink), 16)
             | overlay(slab.border(palette.controlBorder, 1));
    case TidewellButtonKind::quiet:
      return padded(label | tidewellFont({12}) | foreground(palette.secondaryText), quietMargin);
  }
  return label;
}

}  // namespace

View TidewellButtonStyle::body(ViewContext& context, const ButtonLook& look) const {
  // Being disabled is asked first, so such a button stays at 0.4 even if `isPressed` is set.
  const double strength = !context[Environment::isEnabled] ? 0.4 : look.isPressed ? 0.7 : 1;
  // White texts need a darker ground, not a lighter one.
  const ColorScheme scheme =
      kind == TidewellButtonKind::primary ? ColorScheme::light : context[Environment::colorScheme];
  const View veil = when(look.isHovered, [&] { return slab.filled(TidewellDesign::subtleFill(scheme)); });
  return dressed(look.label, kind, veil, TidewellDesign::palette(context))
         | tidewellInkOnVeil(look.isHovered, context) | opacity(strength);
}

Modifier alignedByWords() {
  return padding({.horizontal = -quietMargin});
}
