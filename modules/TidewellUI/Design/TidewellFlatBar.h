#pragma once

#include "views/View.h"

/// A thin bar, filled from its start to `fraction`. A change shows at once unless the caller animates it.
struct TidewellFlatBar {
  /// What is no part between 0 and 1 counts as the nearest that is.
  double fraction = 0;

  View body(ViewContext& context) const;
};
