#pragma once

#include <functional>
#include <string>

#include "views/Geometry.h"
#include "views/View.h"

// For the rare layouts in which one view depends on where another one ended up.

/// Tells the view's size when it is placed with a new one. What `action` changes is laid out again
/// before anything is painted.
Modifier onSize(std::function<void(Size)> action);

/// Gives the place of this view a name, for `overMark` further out.
Modifier mark(std::string name);

/// Lays `view` over the first place of that name in this view. Without one, it isn't shown.
Modifier overMark(std::string name, View view);
