#pragma once

#include "TidewellUI/Wording/MacSystemDataReducer.h"

/// How much of the measured data somebody can make smaller.
struct MacSystemDataReducerSlice {
  MacSystemDataReducer reducer = {};
  double fraction = 0;

  bool operator==(const MacSystemDataReducerSlice&) const = default;
};
