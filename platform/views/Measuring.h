#pragma once

#include <string>

#include "views/View.h"

// For the rare layouts in which one view depends on where another one ended up.

/// Gives the place of this view a name, for `overMark` further out.
Modifier mark(std::string name);

/// Lays `view` over the first place of that name in this view. Without one, it isn't shown.
Modifier overMark(std::string name, View view);
