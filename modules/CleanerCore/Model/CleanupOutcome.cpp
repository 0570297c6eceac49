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

LeftItem leftItem(const FailedCleanItem& failure) {
  return {failure.candidate.displayName, {failure.cause, failure.reason}, failure.candidate.url};
}
LeftItem leftItem(const FailedRestoreItem& failure) {
  const CleanupCandidate& candidate = failure.cleanedItem.candidate;
  return {candidate.displayName, {failure.cause, failure.reason}, candidate.url};
}

/// What became of `requested`, of which `gone` wasn't there any more.
template <class Failure>
CleanupOutcome outcomeOf(const Amount& requested, const Amount& gone, const Amount& done, bool wasStopped,
                         const std::vector<Failure>& failures) {
  CleanupOutcome outcome = {.requestedCount = requested.count - gone.count,
                            .doneCount = done.count,
                            .doneBytes = done.bytes,
                            .leftCount = requested.count - gone.count - done.count,
                            .leftBytes = std::max<std::int64_t>(requested.bytes - gone.bytes - done.bytes, 0),
                            .failedCount = std::ssize(failures)};
  for (const Failure& failure : failures) {
    if (std::ssize(outcome.firstLeft) < CleanupOutcome::mostNamed)
      outcome.firstLeft.push_back(leftItem(failure));
    if (!outcome.stoppedBy && stopsEverything(failure.cause)) outcome.stoppedBy = failure.cause;
  }
  const bool isWhole = outcome.leftCount == 0 && failures.empty();
  outcome.kind = isWhole && done.count > 0 ? OutcomeKind::done
                 : wasStopped              ? OutcomeKind::cancelled
                 : done.count > 0          ? OutcomeKind::partial
                                           : OutcomeKind::nothing;
  return outcome;
}

}  // namespace

MoveOutcome MoveOutcome::of(const CleanResult& result, const std::vector<CleanupCandidate>& requested) {
  const auto hasUnreadContent = [](const CleanedItem& item) { return item.candidate.hasUnreadContent; };
  MoveOutcome outcome = {outcomeOf(amountOf(requested, &CleanupCandidate::sizeBytes),
                                   amountOf(result.goneItems, &CleanupCandidate::sizeBytes),
                                   amountOf(result.cleanedItems, &CleanedItem::sizeBytes),
                                   result.wasCancelled, result.failedItems)};
  outcome.isDoneBytesLowerBound = std::ranges::any_of(result.cleanedItems, hasUnreadContent);
  return outcome;
}

RestoreOutcome RestoreOutcome::of(const RestoreResult& result, const std::vector<CleanedItem>& requested) {
  // What has left the Trash isn't there any more, and so nothing stays of it.
  std::vector<CleanedItem> notLeft;
  std::vector<FailedRestoreItem> failed;
  std::int64_t remadeCount = 0;
  for (const FailedRestoreItem& item : result.failedItems) {
    remadeCount += item.isRemade();
    if (item.isRemade() || item.cause == ItemCause::missing) notLeft.push_back(item.cleanedItem);
    if (!item.isRemade()) failed.push_back(item);
  }
  RestoreOutcome outcome = {
      outcomeOf(amountOf(requested, &CleanedItem::sizeBytes), amountOf(notLeft, &CleanedItem::sizeBytes),
                amountOf(result.restoredItems, &RestoredCleanedItem::sizeBytes), result.wasCancelled, failed),
      remadeCount};
  outcome.requestedCount = std::ssize(requested) - remadeCount;
  if (std::ranges::any_of(requested, &CleanedItem::isPartlyDeleted)) outcome.leftBytes = std::nullopt;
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
