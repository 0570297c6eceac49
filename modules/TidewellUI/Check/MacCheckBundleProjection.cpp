/*
 * Finds the row of a group in a projection, or nothing if it has none.
 */
#include "TidewellUI/Check/MacCheckBundleProjection.h"

#include <algorithm>

std::optional<MacCheckBundleRow> MacCheckBundleProjection::row(MacCheckBundle bundle) const {
  const auto found = std::ranges::find(bundleRows, bundle, &MacCheckBundleRow::id);
  return found == bundleRows.end() ? std::nullopt : std::optional(*found);
}
