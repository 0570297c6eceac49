#pragma once

#include "CleanerCore/Clean/CleaningService.h"
#include "CleanerCore/Clean/TrashRestoreService.h"
#include "CleanerCore/Scan/StorageScanner.h"

/// What the models of the screens do to the disk, as functions that a test can replace.
///
/// They block and may run side by side, so they belong off the main thread. Whoever cancels the task in which
/// one runs stops it between two items. None fails as a whole: what went wrong stands in its result.
struct TidewellRuntimeDependencies {
  std::function<ScanReport(const std::vector<ScanLocation>&, const StorageScanner::ProgressHandler&)> scan;
  std::function<CleanResult(const std::vector<CleanupCandidate>&, const CleanupScope&, CleaningMode,
                            const CleaningService::ReasonToStay&)>
      cleanup;
  std::function<RestoreResult(const std::vector<CleanedItem>&, const CleanupScope&)> restore;
  std::function<std::vector<AppCacheRunningApplicationIdentity>()> runningApplications;

  /// The real ones, each of them new for every call: they share nothing but the disk.
  static TidewellRuntimeDependencies live();
};
