/*
 * Turns the raw result of a deletion into what pages show: counts, sums, a short list of named
 * failures and the other disks that got room. The full list of failures is moved into shared
 * memory, so copying the outcome stays cheap.
 */
#include "TidewellUI/Session/MacTrashPurgeOutcome.h"

#include "foundation/HostFolders.h"
#include "foundation/SharedLarge.h"
#include "foundation/Volume.h"

namespace {

std::vector<LeftItem> firstFailedOf(const std::vector<TrashPurgeFailure>& failures) {
  std::vector<LeftItem> first;
  for (const TrashPurgeFailure& failure : failures) {
    // Skipped before the limit is checked, so interrupted items take no place among those named.
    if (failure.interruption) continue;
    if (std::ssize(first) == CleanupOutcome::mostNamed) break;
    const Path& place = failure.item.url;
    first.push_back({Path(std::string(place.name())).display(), {failure.cause, failure.reason}, place});
  }
  return first;
}

}  // namespace

std::set<std::string> otherDisksOf(const std::vector<TrashItem>& items) {
  std::set<Path> trashes;
  // Thousands of items in one Trash folder leave a single entry to look up.
  for (const TrashItem& item : items) trashes.insert(item.url.parent());
  return otherDisksHolding(trashes, HostFolders().home());
}

MacTrashPurgeOutcome MacTrashPurgeOutcome::of(TrashPurgeResult result) {
  // Has to come before `result.failed` is moved from below.
  std::vector<LeftItem> firstFailed = firstFailedOf(result.failed);
  std::set<std::string> otherDisks = otherDisksOf(result.purged);
  return {.requestedCount = std::ssize(result.requested),
          .deletedCount = std::ssize(result.purged),
          .deletedBytes = result.purgedBytes(),
          .isDeletedBytesLowerBound = result.isPurgedBytesLowerBound(),
          .leftAloneCount = std::ssize(result.leftAlone),
          .wasStopped = result.wasStopped,
          .failed = makeSharedLarge<std::vector<TrashPurgeFailure>>(std::move(result.failed)),
          .firstFailed = std::move(firstFailed),
          .otherDisks = std::move(otherDisks)};
}
