#pragma once

#include "CleanerCore/Model/CleanupOutcome.h"
#include "CleanerCore/Trash/ManualTrashWorkRecorder.h"
#include "TidewellUI/Session/CustomScanFolder.h"
#include "TidewellUI/Session/HomeAccessBookmark.h"
#include "TidewellUI/Session/MacTrashBatch.h"
#include "TidewellUI/Session/TidewellRuntimeDependencies.h"

/// What a model hands to the thread on which things are moved to the Trash or put back.
///
/// Each run is in the history when its function returns, whoever waits for the result: call them within the
/// model's run guard.
struct GuardedCleanup {
  TidewellRuntimeDependencies runtime;
  ManualTrashWorkRecorder recorder;
  std::vector<ResolvedCustomScanFolder> customFolders = {};
  std::optional<ResolvedHomeAccessBookmark> homeAccess = {};

  struct Cleaned {
    CleanResult result;
    ManualTrashAuditWrite record;
    MoveOutcome outcome;
    std::shared_ptr<const MacTrashBatch> batch;  ///< What of it lies in the Trash.
  };
  Cleaned clean(const std::vector<CleanupCandidate>& candidates, const CleanupScope& scope,
                CleaningMode mode) const;

  struct Restored {
    RestoreResult result;
    ManualTrashAuditWrite record;
    RestoreOutcome outcome;
  };
  Restored restore(const std::vector<CleanedItem>& items, const CleanupScope& scope) const;
};
