#pragma once

#include "views/View.h"

/// The arrow at the end of what can be opened. It points down while that is unfolded.
struct RowArrow {
  bool isUnfolded = false;

  View body(ViewContext& context) const;
};
