#pragma once

#include <string>

#include "views/View.h"

/// A number of a scan that goes on.
struct ScanRunnerStat {
  std::string label;
  std::string value;

  View body(ViewContext& context) const;
};
