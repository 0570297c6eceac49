#pragma once

#include "TidewellUI/Dashboard/MacDashboard.h"
#include "views/View.h"

struct SettingsPage {
  MacDashboard* dashboard;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
