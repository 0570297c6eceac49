#include "CleanerCore/Model/CleanupOutcome.h"

#include <algorithm>

namespace {

struct Amount {
  std::int64_t count = 0, bytes = 0;
};

template <class Item>
Amount amountOf(const std::vector<Item>& items, auto bytesOf) {
  return {std::ssize(items), saturatingTotal(items, bytesOf)};
}

/// What became of `requested`, of which `gone` wasn't there any more. `describe` gives the name of what a
/// failure is about.
template <class Failure>
CleanupOutcome outcomeOf(const Amount& requested, const Amount& gone, const Amount& done, bool wasStopped,
                         const std::vector<Failure>& failures, auto nameOf) {
  CleanupOutcome outcome = {.requestedCount = requested.count - gone.count,
                            .doneCount = done.count,
                            .doneBytes = done.bytes,
                            .leftCount = requested.count - gone.count - done.count,
                            .leftBytes = std::max<std::int64_t>(requested.bytes - gone.bytes - done.bytes, 0),
                            .failedCount = std::ssize(failures)};
  for (const Failure& failure : failures) {
    if (std::ssize(outcome.firstLeft) < CleanupOutcome::mostNamed)
      outcome.firstLeft.push_back({nameOf(failure), {failure.cause, failure.reason}});
    if (!outcome.stoppedBy && stopsEverything(failure.cause)) outcome.stoppedBy = failure.cause;
  }
  const bool isWhole = outcome.leftCount == 0 && failures.empty();
  outcome.kind = isWhole          ? OutcomeKind::done
                 : wasStopped     ? OutcomeKind::cancelled
                 : done.count > 0 ? OutcomeKind::partial
                                  : OutcomeKind::nothing;
  return outcome;
}

}  // namespace

MoveOutcome MoveOutcome::of(const CleanResult& result, const std::vector<CleanupCandidate>& requested) {
  const auto hasUnreadContent = [](const CleanedItem& item) { return item.candidate.hasUnreadContent; };
  MoveOutcome outcome = {outcomeOf(amountOf(requested, &CleanupCandidate::sizeBytes),
                                   amountOf(result.goneItems, &CleanupCandidate::sizeBytes),
                                   amountOf(result.cleanedItems, &CleanedItem::sizeBytes),
                                   result.wasCancelled, result.failedItems,
                                   [](const FailedCleanItem& item) { return item.candidate.displayName; })};
  outcome.isDoneBytesLowerBound = std::ranges::any_of(result.cleanedItems, hasUnreadContent);
  return outcome;
}

RestoreOutcome RestoreOutcome::of(const RestoreResult& result, const std::vector<CleanedItem>& requested) {
  // What has left the Trash isn't there any more, and so nothing stays of it.
  std::vector<CleanedItem> gone;
  for (const FailedRestoreItem& item : result.failedItems)
    if (item.cause == ItemCause::missing) gone.push_back(item.cleanedItem);
  RestoreOutcome outcome = {
      outcomeOf(amountOf(requested, &CleanedItem::sizeBytes), amountOf(gone, &CleanedItem::sizeBytes),
                amountOf(result.restoredItems, &RestoredCleanedItem::sizeBytes), result.wasCancelled,
                result.failedItems,
                [](const FailedRestoreItem& item) { return item.cleanedItem.candidate.displayName; })};
  outcome.requestedCount = std::ssize(requested);
  return outcome;
}

RestoreOutcome RestoreOutcome::joined(const RestoreOutcome& other) const {
  RestoreOutcome sum = *this;
  sum.requestedCount += other.requestedCount;
  sum.doneCount += other.doneCount;
  sum.doneBytes = saturatingSum(doneBytes, other.doneBytes);
  sum.isDoneBytesLowerBound |= other.isDoneBytesLowerBound;
  sum.leftCount += other.leftCount;
  sum.leftBytes = saturatingSum(leftBytes, other.leftBytes);
  sum.failedCount += other.failedCount;
  for (const LeftItem& item : other.firstLeft)
    if (std::ssize(sum.firstLeft) < mostNamed) sum.firstLeft.push_back(item);
  if (!stoppedBy) sum.stoppedBy = other.stoppedBy;
  sum.auditWriteFailed |= other.auditWriteFailed;
  if (kind != other.kind) {
    const bool wasStopped = kind == OutcomeKind::cancelled || other.kind == OutcomeKind::cancelled;
    sum.kind = wasStopped ? OutcomeKind::cancelled : OutcomeKind::partial;
  }
  return sum;
}

PurgeOutcome PurgeOutcome::of(const TrashPurgeResult& result) {
  const auto nameOf = [](const TrashPurgeFailure& failure) {
    return Path(std::string(failure.item.url.name())).display();
  };
  PurgeOutcome outcome = {outcomeOf(
      amountOf(result.requested, &TrashItem::sizeBytes), amountOf(result.leftAlone, &TrashItem::sizeBytes),
      amountOf(result.purged, &TrashItem::sizeBytes), result.wasStopped, result.failed, nameOf)};
  outcome.isDoneBytesLowerBound = result.isPurgedBytesLowerBound();
  return outcome;
}
