#pragma once

#include "TidewellUI/Dashboard/MacDashboard.h"
#include "views/View.h"

/// The Agents section. There is one only while its models are there.
struct AgentsPage {
  MacDashboard* dashboard;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
