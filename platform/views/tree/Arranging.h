#pragma once

#include <vector>

#include "views/Stacks.h"
#include "views/tree/Node.h"

namespace views {

/// Views in a row or column. `options.behindEach` isn't looked at.
Arrangement arrangeStack(Axis axis, const StackOptions& options, const std::vector<Node*>& boxes,
                         const ProposedSize& proposal);

/// What is in a modifier, as if it were one view. Several stand below each other.
Arrangement arrangeAsOne(const std::vector<Node*>& boxes, const ProposedSize& proposal);

/// `inner` somewhere else in a view of another size.
Arrangement moved(Arrangement inner, Point offset, Size size);

}  // namespace views
