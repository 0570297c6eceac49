#pragma once

#include <vector>

#include "TidewellUI/Design/TidewellTheme.h"
#include "views/Geometry.h"
#include "views/View.h"

/// Seven small stars over the room it is given, in the night sky only.
struct MacNightSkyStarsView {
  TidewellTheme theme;

  View body(ViewContext& context) const;

  /// The squares to fill, on a grid of two points and wholly inside; none where there is no room.
  static std::vector<Rect> starRects(Size size);
};
