#pragma once

#include <optional>
#include <string>

#include "foundation/Enumeration.h"
#include "views/Outline.h"
#include "views/View.h"

/// The small hand-drawn pictures beside texts.
enum class TidewellGlyph {
  check,
  trash,
  settings,
  chevronRight,
  chevronLeft,
  folder,
  file,
  duplicate,
  download,
  installer,
  magnifier,
  undo,
  warning,
  close,
  checkmark
};
constexpr auto enumNames(TidewellGlyph) {
  return caseNames("check", "trash", "settings", "chevronRight", "chevronLeft", "folder", "file", "duplicate",
                   "download", "installer", "magnifier", "undo", "warning", "close", "checkmark");
}

/// The lines of a glyph in a box of 24 by 24.
Outline outlineOf(TidewellGlyph glyph);

/// Draws a glyph in the foreground colour, in a square that grows with the texts around it.
struct TidewellGlyphView {
  TidewellGlyph glyph;
  /// Before the text size is applied.
  double size;
  /// Without one, the glyph is decoration and isn't read out.
  std::optional<std::string> accessibilityLabel = {};

  View body(ViewContext& context) const;
};
