#pragma once

#include <memory>
#include <set>

#include "CleanerCore/Model/CleanupOutcome.h"
#include "CleanerCore/Model/TrashPurgeResult.h"
#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "foundation/Uuid.h"

/// Why nothing was deleted from the Trash.
enum class MacTrashPurgeRefusal { otherWorkBusy, alreadyPurging, nothingToDelete };
constexpr auto enumNames(MacTrashPurgeRefusal) {
  return caseNames("otherWorkBusy", "alreadyPurging", "nothingToDelete");
}

/// The disks besides that of the home that get room when these are deleted. Touches none of them.
std::set<std::string> otherDisksOf(const std::vector<TrashItem>& items);

/// How deleting from the Trash ended. It stays until people begin something else, and can be about many
/// thousands of things: so it names only what wasn't deleted.
struct MacTrashPurgeOutcome {
  Uuid requestID = {};
  TrashPurgeScope scope = {};
  std::int64_t requestedCount = 0;
  std::int64_t deletedCount = 0;
  std::int64_t deletedBytes = 0;
  bool isDeletedBytesLowerBound = false;
  std::int64_t leftAloneCount = 0;  ///< Gone already, or no longer what was asked for.
  bool wasStopped = false;
  /// Never null. Pages draw it often.
  std::shared_ptr<const std::vector<TrashPurgeFailure>> failed =
      std::make_shared<const std::vector<TrashPurgeFailure>>();
  std::vector<LeftItem> firstFailed = {};  ///< Of those that nobody interrupted.
  /// On the disk with the home folder, the one of which all pages speak. Nothing where all was deleted on
  /// others.
  std::optional<std::int64_t> freeBytesBefore = {};
  DiskCapacitySnapshot diskAfter = {};    ///< The same disk.
  std::set<std::string> otherDisks = {};  ///< Those that got room besides.
  bool auditWriteFailed = false;          ///< Something was done, and the history has no record of it.

  /// Without what is known only around the deletion. Belongs off the main thread.
  static MacTrashPurgeOutcome of(TrashPurgeResult result);

  /// How many things still lay in the Trash after it.
  std::int64_t leftCount() const { return requestedCount - deletedCount - leftAloneCount; }

  /// By how much the free space grew, if it did while something was deleted.
  std::optional<std::int64_t> freedBytes() const {
    const bool hasGrown = freeBytesBefore && *freeBytesBefore < diskAfter.freeBytes;
    if (!hasGrown || deletedCount == 0) return std::nullopt;
    return diskAfter.freeBytes - *freeBytesBefore;
  }

  bool operator==(const MacTrashPurgeOutcome&) const = default;
};
