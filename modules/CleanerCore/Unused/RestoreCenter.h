#pragma once

#include "CleanerCore/Unused/CleanupRestoreCenterSnapshot.h"

/// What the last cleanup of this run moved; without one, what the history knows of the latest that wasn't put
/// back since. `entries` are the newest first.
CleanupRestoreCenterSnapshot restoreCenterSnapshot(const std::optional<CleanResult>& lastCleanResult,
                                                   const std::vector<CleanupAuditEntry>& entries);
