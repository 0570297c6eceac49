#pragma once

#include "TidewellUI/Dashboard/MacDashboard.h"
#include "views/View.h"

/// The page of large files, downloads, duplicates or installers.
struct InsightPage {
  MacDashboard* dashboard;
  MacInsightFileSection section;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
