#pragma once

#include "TidewellUI/Dashboard/MacDashboard.h"
#include "views/View.h"

struct SystemDataPage {
  MacDashboard* dashboard;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
