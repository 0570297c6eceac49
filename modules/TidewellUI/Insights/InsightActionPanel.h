#pragma once

#include "TidewellUI/Insights/InsightReview.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Below the files of an insight page: how to go through them, and what the scan held back or couldn't read.
struct InsightActionPanel {
  MacInsightFileSection section;
  std::shared_ptr<const InsightReview> review;
  std::int64_t selectedCount = 0;
  std::int64_t selectedBytes = 0;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
