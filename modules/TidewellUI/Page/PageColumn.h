#pragma once

#include "views/View.h"

/// No wider than the eye can follow, as from a name to its size.
inline constexpr double pageColumnWidth = 700;

/// Keeps a part of a page in a column in its middle.
View inPageColumn(View content);
