#include "TidewellUI/Page/MacCleanRingContent.h"

#include <algorithm>

namespace {

/// The first row of each group, in the order of the groups; without those that have no size.
std::vector<MacCheckBundleRow> measuredRows(const std::vector<MacCheckBundleRow>& rows) {
  std::vector<MacCheckBundleRow> measured;
  for (const MacCheckBundle bundle : allCases<MacCheckBundle>()) {
    const auto row = std::ranges::find(rows, bundle, &MacCheckBundleRow::id);
    if (row != rows.end() && row->bytes.value_or(0) > 0) measured.push_back(*row);
  }
  return measured;
}

}  // namespace

std::vector<MacCleanRingSlice> MacCleanRingSlice::slices(const std::vector<MacCheckBundleRow>& rows) {
  const std::vector<MacCheckBundleRow> measured = measuredRows(rows);
  double total = 0;
  for (const MacCheckBundleRow& row : measured) total += static_cast<double>(*row.bytes);

  std::vector<MacCleanRingSlice> slices;
  double start = 0;
  for (const MacCheckBundleRow& row : measured) {
    const auto size = static_cast<double>(*row.bytes);
    const auto checked = static_cast<double>(std::clamp<std::int64_t>(row.checkedBytes, 0, *row.bytes));
    slices.push_back({row.id, start / total, (start + size) / total, (start + checked) / total});
    start += size;
  }
  return slices;
}
