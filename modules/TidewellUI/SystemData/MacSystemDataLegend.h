#pragma once

#include "TidewellUI/SystemData/MacSystemDataSummary.h"
#include "views/View.h"

/// Whose the colours of the bar are.
struct MacSystemDataLegend {
  std::vector<MacSystemDataSummary::LegendItem> items;

  View body(ViewContext& context) const;
};
