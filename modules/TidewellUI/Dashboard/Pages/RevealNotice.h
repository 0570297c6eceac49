#pragma once

#include "TidewellUI/Dashboard/MacDashboardState.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Says that the file manager shows the folder of something that has gone, until the user dismisses it.
struct RevealNotice {
  std::shared_ptr<MacDashboardState> state;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
