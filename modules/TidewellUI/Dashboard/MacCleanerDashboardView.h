#pragma once

#include "TidewellUI/Dashboard/MacDashboard.h"
#include "views/View.h"

/// All that the dashboard's window shows: the sections, the page of the one that is open, and the questions
/// that come up over them.
struct MacCleanerDashboardView {
  MacDashboard* dashboard;  ///< Outlives the window.

  View body(ViewContext& context) const;
};
