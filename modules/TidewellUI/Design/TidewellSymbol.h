#pragma once

#include "foundation/Enumeration.h"
#include "views/Symbol.h"

/// The pictures that stand among texts, under the names that screens know them by.
enum class TidewellSymbol {
  arrowClockwise,
  arrowDownCircle,
  bell,
  checkmark,
  chevronLeft,
  chevronRight,
  clock,
  clockArrowCirclepath,
  crossFill,
  doc,
  docOnDoc,
  exclamationmarkTriangle,
  exclamationmarkTriangleFill,
  folder,
  gearshape,
  infoCircle,
  infoCircleFill,
  iphone,
  link,
  lockOpen,
  pawprint,
  questionmarkCircle,
  shippingbox,
  sparkles,
  squareAndArrowDown,
  terminal,
  textformatSize,
  trash
};
constexpr auto enumNames(TidewellSymbol) {
  return caseNames("arrow.clockwise", "arrow.down.circle", "bell", "checkmark", "chevron.left",
                   "chevron.right", "clock", "clock.arrow.circlepath", "cross.fill", "doc", "doc.on.doc",
                   "exclamationmark.triangle", "exclamationmark.triangle.fill", "folder", "gearshape",
                   "info.circle", "info.circle.fill", "iphone", "link", "lock.open", "pawprint",
                   "questionmark.circle", "shippingbox", "sparkles", "square.and.arrow.down", "terminal",
                   "textformat.size", "trash");
}

/// The drawing, for places where there are no views, such as the panel of the desktop.
Symbol drawingOf(TidewellSymbol symbol);

/// Shows a symbol like a letter of the text around it:
///
///     symbol(TidewellSymbol::chevronRight) | tidewellFont({12}) | foreground(palette.secondaryText)
inline View symbol(TidewellSymbol symbol) {
  return ::symbol(drawingOf(symbol));
}
