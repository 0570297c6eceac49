#pragma once

#include "CleanerCore/Trash/ManualTrashWorkRecorder.h"
#include "TidewellUI/Session/CustomScanFolder.h"
#include "TidewellUI/Session/HomeAccessBookmark.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/RestorableMoves.h"
#include "TidewellUI/Session/TidewellRuntimeDependencies.h"

/// What a model hands to the thread on which things are moved to the Trash or put back.
///
/// Each run is in the history when its function returns, whoever waits for the result: call them within the
/// model's run guard.
struct GuardedCleanup {
  TidewellRuntimeDependencies runtime;
  ManualTrashWorkRecorder recorder;
  std::shared_ptr<const RestorableMoves> moves;  ///< From earlier runs.
  std::vector<ResolvedCustomScanFolder> customFolders = {};
  std::optional<ResolvedHomeAccessBookmark> homeAccess = {};

  /// What the model needs to know after a run.
  struct Done {
    std::optional<ManualTrashAuditWrite> record;
    LatestOutcome::Outcome outcome;
    bool wasCancelled = false;
    std::shared_ptr<const RestorableMoves> moves;
  };
  struct Cleaned : Done {
    CleanResult result;
  };
  Cleaned clean(const std::vector<CleanupCandidate>& candidates, const CleanupScope& scope, CleaningMode mode,
                const CleaningService::ReasonToStay& reasonToStay = {}) const;

  struct Restored : Done {
    RestoreResult result;
  };
  /// Puts back things that earlier runs moved.
  Restored restore(const MacTrashBatch::Items& chosen) const;
};
