#include "CleanerCore/Model/CleanupOutcome.h"

#include <algorithm>

namespace {

OutcomeKind kindOf(const CleanupOutcome& outcome, bool wasStopped) {
  if (wasStopped && outcome.doneCount < outcome.requestedCount) return OutcomeKind::cancelled;
  if (outcome.leftCount == 0) return OutcomeKind::done;
  return outcome.doneCount > 0 ? OutcomeKind::partial : OutcomeKind::nothing;
}

/// What `failures` tell. `describe` gives the name and the size of what one is about.
template <class Failure>
CleanupOutcome withFailures(CleanupOutcome outcome, const std::vector<Failure>& failures, auto describe) {
  outcome.leftCount = std::ssize(failures);
  for (const Failure& failure : failures) {
    const auto [name, bytes] = describe(failure);
    outcome.leftBytes = saturatingSum(outcome.leftBytes, bytes);
    if (std::ssize(outcome.firstLeft) < CleanupOutcome::mostNamed)
      outcome.firstLeft.push_back({std::string(name), {failure.cause, failure.reason}});
    if (!outcome.stoppedBy && stopsEverything(failure.cause)) outcome.stoppedBy = failure.cause;
  }
  return outcome;
}

std::pair<std::string_view, std::int64_t> describe(const CleanupCandidate& candidate) {
  return {candidate.displayName, candidate.sizeBytes};
}

}  // namespace

MoveOutcome MoveOutcome::of(const CleanResult& result, std::int64_t requestedCount) {
  const auto hasUnreadContent = [](const CleanedItem& item) { return item.candidate.hasUnreadContent; };
  MoveOutcome outcome = {
      withFailures({.requestedCount = requestedCount - std::ssize(result.goneItems),
                    .doneCount = std::ssize(result.cleanedItems),
                    .doneBytes = result.cleanedBytes(),
                    .isDoneBytesLowerBound = std::ranges::any_of(result.cleanedItems, hasUnreadContent)},
                   result.failedItems, [](const FailedCleanItem& item) { return describe(item.candidate); })};
  outcome.kind = kindOf(outcome, result.wasCancelled);
  return outcome;
}

RestoreOutcome RestoreOutcome::of(const RestoreResult& result, std::int64_t requestedCount) {
  RestoreOutcome outcome = {withFailures({.requestedCount = requestedCount,
                                          .doneCount = std::ssize(result.restoredItems),
                                          .doneBytes = result.restoredBytes()},
                                         result.failedItems, [](const FailedRestoreItem& item) {
                                           return describe(item.cleanedItem.candidate);
                                         })};
  outcome.kind = kindOf(outcome, result.wasCancelled);
  return outcome;
}

PurgeOutcome PurgeOutcome::of(const TrashPurgeResult& result) {
  PurgeOutcome outcome = {withFailures(
      {.requestedCount = std::ssize(result.requested) - std::ssize(result.leftAlone),
       .doneCount = std::ssize(result.purged),
       .doneBytes = result.purgedBytes(),
       .isDoneBytesLowerBound = result.isPurgedBytesLowerBound()},
      result.failed, [](const TrashPurgeFailure& failure) {
        return std::pair(Path(std::string(failure.item.url.name())).display(), failure.item.sizeBytes);
      })};
  outcome.kind = kindOf(outcome, result.wasStopped);
  return outcome;
}
