#pragma once

#include "TidewellUI/Dashboard/MacDashboard.h"
#include "views/View.h"

/// The pages on which the finds of a check are chosen one by one: those of a group, device files, and what
/// lies in the user's own folders. While a scan goes on, or when it has found nothing, they say so.
struct CandidatePage {
  MacDashboard* dashboard;
  MacCheckDetailRoute route;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
