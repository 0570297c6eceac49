#pragma once

#include <string>

#include "TidewellUI/Design/TidewellSurface.h"
#include "views/View.h"

/// A piece of a file to read and copy, which scrolls in a box of its own.
struct TextBox {
  std::string text;
  double cornerRadius = 10;
  TidewellSurfaceLevel ground = TidewellSurfaceLevel::grouped;

  View body(ViewContext& context) const;
};
