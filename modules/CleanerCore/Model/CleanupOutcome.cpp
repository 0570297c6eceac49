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

/// Whether things of this kind come back by themselves.
bool isMadeByPrograms(CleanupCategory category) {
  return category != CleanupCategory::customFolder && !isDeviceFileCategory(category);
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
  std::vector<CleanedItem> notLeft;
  std::vector<FailedRestoreItem> failed;
  std::int64_t remadeCount = 0;
  for (const FailedRestoreItem& item : result.failedItems) {
    const bool isRemade =
        item.cause == ItemCause::nameTaken && isMadeByPrograms(item.cleanedItem.candidate.category);
    remadeCount += isRemade;
    if (isRemade || item.cause == ItemCause::missing) notLeft.push_back(item.cleanedItem);
    if (!isRemade) failed.push_back(item);
  }
  RestoreOutcome outcome = {
      outcomeOf(amountOf(requested, &CleanedItem::sizeBytes), amountOf(notLeft, &CleanedItem::sizeBytes),
                amountOf(result.restoredItems, &RestoredCleanedItem::sizeBytes), result.wasCancelled, failed,
                [](const FailedRestoreItem& item) { return item.cleanedItem.candidate.displayName; }),
      remadeCount};
  outcome.requestedCount = std::ssize(requested) - remadeCount;
  if (std::ranges::any_of(requested, &CleanedItem::isPartlyDeleted)) outcome.leftBytes = std::nullopt;
  if (remadeCount > 0 && outcome.requestedCount == 0) outcome.kind = OutcomeKind::nothing;
  return outcome;
}

RestoreOutcome RestoreOutcome::joined(const RestoreOutcome& other) const {
  RestoreOutcome sum = *this;
  sum.requestedCount += other.requestedCount;
  sum.doneCount += other.doneCount;
  sum.doneBytes = saturatingSum(doneBytes, other.doneBytes);
  sum.isDoneBytesLowerBound |= other.isDoneBytesLowerBound;
  sum.leftCount += other.leftCount;
  sum.leftBytes = leftBytes && other.leftBytes ? std::optional(saturatingSum(*leftBytes, *other.leftBytes))
                                               : std::nullopt;
  sum.failedCount += other.failedCount;
  sum.remadeCount += other.remadeCount;
  for (const LeftItem& item : other.firstLeft)
    if (std::ssize(sum.firstLeft) < mostNamed) sum.firstLeft.push_back(item);
  if (!stoppedBy) sum.stoppedBy = other.stoppedBy;
  sum.auditWriteFailed |= other.auditWriteFailed;
  if (kind != other.kind) {
    const bool wasStopped = kind == OutcomeKind::cancelled || other.kind == OutcomeKind::cancelled;
    const bool isWhole = sum.leftCount == 0 && sum.failedCount == 0;
    sum.kind = wasStopped ? OutcomeKind::cancelled : isWhole ? OutcomeKind::done : OutcomeKind::partial;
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
