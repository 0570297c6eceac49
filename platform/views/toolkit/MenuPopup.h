#pragma once

#include <vector>

#include "views/Menu.h"
#include "views/tree/ViewTree.h"

class QMenu;

namespace views {

/// Appends the items to a menu of the toolkit.
void addItems(QMenu& menu, const std::vector<MenuItem>& items);

/// Opens the toolkit's own menu below a place in the window, or above it where there is no room, in the
/// colours and the language around `node`. Returns at once; the chosen action runs later. Without items,
/// nothing opens.
void openMenu(const std::vector<MenuItem>& items, const Node& node, const Rect& place);

}  // namespace views
