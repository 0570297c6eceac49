#pragma once

#include <vector>

#include "TidewellUI/Wording/MacCheckBundleRow.h"
#include "TidewellUI/Wording/MacInsightFileSection.h"

struct MacStorageInsightReport;

/// One list of files that a check found, as a whole.
struct MacCheckRow {
  MacInsightFileSection id = {};
  std::optional<std::int64_t> bytes = {};  ///< Nothing while nobody has looked for them.
  MacCheckBound bound = {};

  /// In the order in which people see them. Of a scan that came to its end, those that have files.
  static std::vector<MacCheckRow> insightRows(const MacStorageInsightReport* report);

  bool operator==(const MacCheckRow&) const = default;
};
