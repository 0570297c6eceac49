#pragma once

#include <vector>

#include "views/Menu.h"
#include "views/tree/ViewTree.h"

class QMenu;

namespace views {

/// Appends the items to a menu of the toolkit.
void addItems(QMenu& menu, const std::vector<MenuItem>& items);

/// Opens the toolkit's own menu at a point of the window. Returns at once; the chosen action runs
/// later. Without items, nothing opens.
void openMenu(const std::vector<MenuItem>& items, const ViewTree& tree, Point position);

}  // namespace views
