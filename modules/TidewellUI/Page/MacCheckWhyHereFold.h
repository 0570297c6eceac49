#pragma once

#include <string>

#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/View.h"

/// An explanation that unfolds below its title, closed at first.
struct MacCheckWhyHereFold {
  std::string title;
  View content;
  TidewellFontSpec font = {12};
  /// Between the title and the content.
  double gap = 6;

  View body(ViewContext& context) const;
};
