#pragma once

#include "views/View.h"

/// The grounds that screens stand on: the window's own, and that of groups on it.
enum class TidewellSurfaceLevel { base, grouped };

/// Fills the ground behind the view.
Modifier tidewellSurface(TidewellSurfaceLevel level);
/// The same with rounded corners, for cards and boxes.
Modifier tidewellSurface(TidewellSurfaceLevel level, double cornerRadius);
