#pragma once

#include <memory>

#include "CleanerCore/Model/TrashPurgeResult.h"
#include "foundation/Uuid.h"

/// Why nothing was deleted from the Trash.
enum class MacTrashPurgeRefusal { otherWorkBusy, alreadyPurging, nothingToDelete };
constexpr auto enumNames(MacTrashPurgeRefusal) {
  return caseNames("otherWorkBusy", "alreadyPurging", "nothingToDelete");
}

/// How deleting from the Trash ended.
struct MacTrashPurgeOutcome {
  Uuid requestID = {};
  TrashPurgeScope scope = {};
  /// Never null. Pages draw it often, and it may be about many thousands of things.
  std::shared_ptr<const TrashPurgeResult> result = std::make_shared<const TrashPurgeResult>();
  /// What was free around it. Either both are known or neither.
  std::optional<std::int64_t> freeBytesBefore = {}, freeBytesAfter = {};
  bool auditWriteFailed = false;  ///< The history has no record of it, though it should.

  /// By how much the free space grew, if it did while something was deleted.
  std::optional<std::int64_t> freedBytes() const {
    const bool hasGrown = freeBytesBefore && freeBytesAfter && *freeBytesBefore < *freeBytesAfter;
    if (!hasGrown || result->purged.empty()) return std::nullopt;
    return *freeBytesAfter - *freeBytesBefore;
  }

  bool operator==(const MacTrashPurgeOutcome&) const = default;
};
