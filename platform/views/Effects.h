#pragma once

#include "views/Geometry.h"
#include "views/View.h"

// How a view is painted. Its place, and where it can be pressed, stay as they are. All of them can
// be animated.

/// Of the view as a whole: what lies behind one another in it doesn't show through.
Modifier opacity(double opacity);
/// Painted that far away.
Modifier offset(double x, double y);
/// Clockwise about the centre, in degrees.
Modifier rotated(double degrees);
Modifier mirrored();
/// Takes its room, but is neither painted nor pressed nor read out.
Modifier invisible();
