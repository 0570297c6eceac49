#pragma once

#include "CleanerCore/Model/TrashPurgeResult.h"
#include "foundation/Uuid.h"

/// How far a deletion from the Trash is.
struct MacTrashPurgeProgress {
  Uuid requestID = {};
  TrashPurgeScope scope = {};
  std::int64_t done = 0;
  std::int64_t total = 0;
  std::int64_t fileCount = 0;  ///< In folders, and gone: one of them can take minutes.

  bool operator==(const MacTrashPurgeProgress&) const = default;
};
