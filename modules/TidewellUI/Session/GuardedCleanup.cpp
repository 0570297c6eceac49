/*
 * Runs a cleanup or a restore from start to end and returns what the model needs to know
 * afterwards. Both methods take out items in refused folders, write a note, let the runtime do the
 * work, put the refused items back in as failures, record the result and settle the note. The
 * shared `moves` is never changed; a new object with the result goes back to the caller.
 */
#include "TidewellUI/Session/GuardedCleanup.h"

#include <algorithm>
#include <functional>

#include "TidewellUI/Session/ScopedFolderAccess.h"

namespace {

/// Takes those out of `items` that lie in a folder that may not be used, as failures.
template <class Failure, class Item, class PlaceOf>
std::vector<Failure> takeOutRefused(std::vector<Item>& items, const ScopedFolderAccess& access,
                                    PlaceOf placeOf) {
  const FolderRefusals refusals(access.refused());
  std::vector<Failure> failures;
  // The item is copied into its failure before `erase_if` drops it, so the caller can still report
  // it.
  std::erase_if(items, [&](const Item& item) {
    const ItemReason* reason = refusals.reason(placeOf(item));
    if (reason) failures.push_back({item, reason->text, reason->cause});
    return reason != nullptr;
  });
  return failures;
}

// Moves the earlier failures to the front, so refused items are listed ahead of those that failed
// during the run.
template <class Failure>
void putBefore(std::vector<Failure>& failures, std::vector<Failure> earlier) {
  failures.insert(failures.begin(), std::make_move_iterator(earlier.begin()),
                  std::make_move_iterator(earlier.end()));
}

}  // namespace

GuardedCleanup::Cleaned GuardedCleanup::clean(const std::vector<CleanupCandidate>& candidates,
                                              const CleanupScope& scope, CleaningMode mode,
                                              const CleaningService::ReasonToStay& reasonToStay) const {
  // Lives until the function returns, and so spans the runtime's work on the files.
  const ScopedFolderAccess access(customFolders, homeAccess);
  std::vector<CleanupCandidate> reachable = candidates;
  auto refused = takeOutRefused<FailedCleanItem>(
      reachable, access, [](const CleanupCandidate& candidate) { return candidate.url; });
  // On a full disk the last room for notes in the Trash goes to what frees most.
  if (recorder.spareRoom().isNeededFor(std::ssize(reachable)))
    std::ranges::stable_sort(reachable, std::greater(), &CleanupCandidate::sizeBytes);
  // Taken before anything moves and after the sorting, so that note and cleanup see the same items
  // in the same order. Other modes get no note.
  const auto note = mode == CleaningMode::moveToTrash ? recorder.note({.moving = reachable}) : std::nullopt;
  CleanResult result = runtime.cleanup(reachable, scope, mode, reasonToStay);
  // Must come before recording, or the refused items would be missing from the history and the
  // outcome.
  putBefore(result.failedItems, std::move(refused));
  // Also counts a cancellation that the runtime itself didn't report.
  result.wasCancelled |= Task::isCancelled();
  // Gets all the candidates, including the refused ones, not just `reachable`.
  auto record = recorder.recordClean(result, candidates, mode);
  recorder.settle(note, record);
  auto after = std::make_shared<const RestorableMoves>(moves->adding(result.cleanedItems, scope));
  auto outcome = MoveOutcome::of(result, candidates);
  // Reported only if something was done: a run that moved nothing has no lost entry to warn about.
  outcome.auditWriteFailed = outcome.doneCount > 0 && record && !record->persistedEntries;
  return {{std::move(record), outcome, outcome.kind == OutcomeKind::cancelled, std::move(after)},
          std::move(result)};
}

GuardedCleanup::Restored GuardedCleanup::restore(const MacTrashBatch::Items& chosen) const {
  const std::vector<CleanedItem> items = chosen.copied();
  const ScopedFolderAccess access(customFolders, homeAccess);
  std::vector<CleanedItem> reachable = items;
  auto refused = takeOutRefused<FailedRestoreItem>(
      reachable, access, [](const CleanedItem& item) { return item.candidate.url; });
  const auto note = recorder.note({.restoring = reachable});
  RestoreResult result = runtime.restore(reachable, moves->scope);
  // As in `clean`, the refused items have to be in the result before it is recorded.
  putBefore(result.failedItems, std::move(refused));
  auto record = recorder.recordRestore(result, items);
  recorder.settle(note, record);
  auto after = std::make_shared<const RestorableMoves>(moves->after(result).lookedAt({}));
  auto outcome = RestoreOutcome::of(result, items);
  outcome.auditWriteFailed = outcome.doneCount > 0 && record && !record->persistedEntries;
  return {{std::move(record), outcome, outcome.kind == OutcomeKind::cancelled, std::move(after)},
          std::move(result)};
}
