#pragma once

#include "CleanerCore/Safety/CleanupScope.h"
#include "CleanerCore/Safety/SafePathPolicy.h"

/// Whether files from the lists of an insight scan may be cleaned up. To be made with the scope of
/// `MacStorageInsightScanner::cleanupScanLocations`.
class MacStorageInsightCleanupAllowance {
 public:
  explicit MacStorageInsightCleanupAllowance(CleanupScope scope)
      : scope_(std::move(scope)), pathPolicy_(scope_.locations()) {}

  bool allows(const Path& url) const;

 private:
  CleanupScope scope_;
  SafePathPolicy pathPolicy_;
};
