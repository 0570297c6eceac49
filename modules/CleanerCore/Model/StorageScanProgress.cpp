/*
 * Forces progress values into their ranges, so that a display can rely on them.
 */
#include "CleanerCore/Model/StorageScanProgress.h"

#include <algorithm>

StorageScanProgress StorageScanProgress::make(StorageScanProgress fields) {
  if (fields.currentURL) fields.currentURL = fields.currentURL->standardized();
  for (std::int64_t* count :
       {&fields.completedLocations, &fields.totalLocations, &fields.completedItems,
        &fields.completedItemsInCurrentLocation, &fields.foundCandidates, &fields.skippedItems})
    *count = std::max<std::int64_t>(*count, 0);
  // An unknown total stays absent rather than becoming 0.
  if (fields.totalItemsInCurrentLocation)
    fields.totalItemsInCurrentLocation = std::max<std::int64_t>(*fields.totalItemsInCurrentLocation, 0);
  // `std::min` alone would let NaN through. So 1.7 becomes 1, while -0.2 and NaN become 0.
  const bool isPositive = fields.fractionCompleted > 0;  // No number at all isn't.
  fields.fractionCompleted = isPositive ? std::min(fields.fractionCompleted, 1.0) : 0;
  return fields;
}
