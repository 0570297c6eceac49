#pragma once

#include "TidewellUI/Dashboard/MacDashboard.h"
#include "views/View.h"

/// The Clean section: before, during and after a check, and after a move.
struct CheckPage {
  MacDashboard* dashboard;

  View body(ViewContext& context) const;
};
