#pragma once

#include <vector>

#include "views/Menu.h"
#include "views/tree/ViewTree.h"

namespace views {

/// Opens the toolkit's own menu at a point of the window. Returns at once; the chosen action runs
/// later. Without items, nothing opens.
void openMenu(const std::vector<MenuItem>& items, const ViewTree& tree, Point position);

}  // namespace views
