#pragma once

#include <functional>

#include "CleanerCore/Model/ScanLocation.h"
#include "CleanerCore/Model/ScanReport.h"
#include "CleanerCore/Model/StorageScanProgress.h"
#include "CleanerCore/Safety/CleanupScope.h"

/// Looks for what can be cleaned up: everything directly inside the given folders is either offered or
/// skipped with a reason.
///
///     const ScanReport report = StorageScanner().scan(StorageProfiles::defaultLocations(…), Date::now());
///
/// What is offered was looked through to the bottom and holds nothing protected and nothing too young.
/// Links are never followed, and what is mounted inside an item is no part of it. Nothing is changed.
class StorageScanner {
 public:
  struct Configuration {
    /// How many items are walked below one candidate at most, unless its location says otherwise.
    std::int64_t maximumInventoryItemsPerCandidate = CleanupScope::defaultItemLimit;
    /// During a walk, progress is told for the first item and for each that this number divides.
    std::int64_t inventoryProgressItemInterval = 128;
  };
  using ProgressHandler = std::function<void(const StorageScanProgress&)>;

  StorageScanner() : StorageScanner(Configuration()) {}
  /// Numbers below 1 count as 1.
  explicit StorageScanner(Configuration configuration);

  /// Ages are counted up to `now`. Progress is told on the calling thread and must be taken quickly. If the
  /// surrounding task is cancelled, the report holds what was found until then and says so.
  ScanReport scan(const std::vector<ScanLocation>& locations, Date now,
                  const ProgressHandler& onProgress = {}) const;

 private:
  Configuration configuration_;
};
