#pragma once

#include <functional>

#include "TidewellUI/SystemData/MacSystemDataRow.h"
#include "views/View.h"

/// What unfolds below a row: what the piece is, its largest folders, how to reduce them, and what to mind.
struct MacSystemDataRowDetail {
  MacSystemDataRow row;
  TidewellCopy copy;
  std::function<void()> onCheck;
  std::optional<std::string> checkObstacle = {};  ///< Goes on, and no check can begin meanwhile.

  View body(ViewContext& context) const;

 private:
  View folders(ViewContext& context) const;
  View waysToReduce(ViewContext& context) const;
};
