#pragma once

#include <vector>

#include "TidewellUI/Wording/MacCheckBundleRow.h"
#include "TidewellUI/Wording/MacInsightFileSection.h"

struct MacStorageInsightReport;

/// One list of files that a check found, as a whole.
struct MacCheckRow {
  MacInsightFileSection id = {};
  std::int64_t bytes = 0;
  MacCheckBound bound = {};

  /// In the order in which people see them. None unless the scan came to its end.
  static std::vector<MacCheckRow> insightRows(const MacStorageInsightReport* report);

  bool operator==(const MacCheckRow&) const = default;
};
