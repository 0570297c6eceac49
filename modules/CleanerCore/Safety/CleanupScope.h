#pragma once

#include "CleanerCore/Safety/CleanupEligibilityPolicy.h"

/// Where a scan looks, and what of it may be cleaned up and put back later:
///
///     const CleanupScope scope(StorageProfiles::defaultLocations(…));
///     const ScanReport report = StorageScanner().scan(scope.locations(), Date::now());
///     const CleanResult result = CleaningService().clean(chosen, scope, CleaningMode::moveToTrash);
///     TrashRestoreService::restore(result.cleanedItems, scope);
///
/// It remembers the very folders that were there when it was made, so make it with the scan, not later.
class CleanupScope {
 public:
  /// How many things are looked through in one item at most, unless its location says otherwise.
  static constexpr std::int64_t defaultItemLimit = 100'000;

  /// Holds nothing.
  CleanupScope() : CleanupScope(std::vector<ScanLocation>()) {}
  explicit CleanupScope(std::vector<ScanLocation> locations)
      : locations_(std::move(locations)), policy_(locations_, defaultItemLimit) {}

  const std::vector<ScanLocation>& locations() const { return locations_; }
  const CleanupEligibilityPolicy& policy() const { return policy_; }

  /// This scope together with that of a later cleanup, for putting back what either of them moved. Looks at
  /// no folder anew.
  CleanupScope widened(const CleanupScope& later) const;

 private:
  std::vector<ScanLocation> locations_;
  CleanupEligibilityPolicy policy_;
};
