#pragma once

#include "TidewellUI/Design/TidewellSurface.h"
#include "views/Layout.h"

// The grounds that the things of a page stand on. All but `largeCard` are as wide as the page.

struct RowCard {
  static constexpr double cornerRadius = 18;

  double verticalInset = 7;
  /// Where the row lies on another card, it takes the window's own ground.
  TidewellSurfaceLevel ground = TidewellSurfaceLevel::grouped;
  /// Between the ground and the row.
  View backdrop = {};
};
/// For a single row.
Modifier rowCard(RowCard card = {});

/// For a part of a page with a heading of its own.
Modifier largeCard(double inset = 20);

/// For an explanation or message among other things.
Modifier noteBox(Padding inset);
