#pragma once

#include "views/View.h"

/// Keeps a part of a page in its middle and no wider than the eye can follow, as from a name to its size.
View inPageColumn(View content);
