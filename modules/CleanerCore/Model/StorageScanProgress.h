#pragma once

#include <cstdint>

#include "foundation/Record.h"

/// How far a running scan is.
struct StorageScanProgress {
  std::optional<Path> currentURL = {};  ///< Absent at the very start and at the end.
  std::int64_t completedLocations = 0;
  std::int64_t totalLocations = 0;
  std::int64_t completedItems = 0;
  std::int64_t completedItemsInCurrentLocation = 0;
  std::optional<std::int64_t> totalItemsInCurrentLocation = {};  ///< Known once the location has ended.
  std::int64_t foundCandidates = 0;
  std::int64_t skippedItems = 0;
  double fractionCompleted = 0;

  /// With a standardized path, counts of 0 or more and a fraction from 0 to 1.
  static StorageScanProgress make(StorageScanProgress fields);
  /// What shows when no scan runs.
  static StorageScanProgress idle() { return {}; }

  static constexpr auto fields() {
    using Progress = StorageScanProgress;
    return recordFields(field("currentURL", &Progress::currentURL),
                        field("completedLocations", &Progress::completedLocations),
                        field("totalLocations", &Progress::totalLocations),
                        field("completedItems", &Progress::completedItems),
                        field("completedItemsInCurrentLocation", &Progress::completedItemsInCurrentLocation),
                        field("totalItemsInCurrentLocation", &Progress::totalItemsInCurrentLocation),
                        field("foundCandidates", &Progress::foundCandidates),
                        field("skippedItems", &Progress::skippedItems),
                        field("fractionCompleted", &Progress::fractionCompleted));
  }
  bool operator==(const StorageScanProgress&) const = default;
};
