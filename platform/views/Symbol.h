#pragma once

#include "views/Outline.h"
#include "views/View.h"

/// A drawing that stands among texts like a letter: in the size, weight and colour that they have, and
/// on their baseline. Decoration: it isn't read out, so a control without a text needs a label.
///
/// It is drawn in a box 24 high, as high as a line of text, and `width` wide.
struct Symbol {
  /// Drawn with round ends and corners, as thick as the font's weight says.
  Outline lines = {};
  /// Filled; a part inside another one is a hole.
  Outline filled = {};
  double width = 24;
};
View symbol(Symbol symbol);
