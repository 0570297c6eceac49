#include "CleanerCore/Clean/TrashRestoreService.h"

#include <future>
#include <map>

#include "CleanerCore/Safety/SafePathPolicy.h"
#include "foundation/Parallel.h"
#include "foundation/Task.h"
#include "foundation/Trash.h"

namespace {

std::unexpected<CleaningError> refusal(CleaningError::Kind kind, const Path& path) {
  return std::unexpected(CleaningError{kind, path});
}

/// Takes hold of the trashed item if it's still the one that was moved there.
std::expected<HeldItem, CleaningError> findTrashed(const CleanedItem& item, const Path& trashed) {
  auto found = HeldItem::at(trashed);
  if (!found) return std::unexpected(CleaningError::ofStep(found.error()));
  if (!item.restoreSourceIdentity) return refusal(CleaningError::missingRestoreSourceIdentity, trashed);
  const auto identity = FileResourceIdentity::ofDescriptor(found->descriptor().get());
  if (!identity) return refusal(CleaningError::unreadableAttributes, trashed);
  if (identity != item.restoreSourceIdentity) return refusal(CleaningError::restoreSourceChanged, trashed);
  return *std::move(found);
}

/// The Trash folders from which things are put back, each looked up once. Nobody can put a link in their
/// place meanwhile: on the way to a held item there is none.
class KnownTrashes {
 public:
  const std::optional<Trash>& containing(const Path& trashed) {
    const auto [known, isNew] = byFolder_.try_emplace(trashed.parent());
    if (isNew) known->second = Trash::containing(trashed);
    return known->second;
  }

 private:
  std::map<Path, std::optional<Trash>> byFolder_;
};

/// Removes the notes of what has left the Trash while others are still on their way, and has done so when it
/// goes. Some disks make every removal wait, so that this can take longer than all the rest.
class NoteRemoval {
 public:
  ~NoteRemoval() {
    removeAdded();
    removing_.wait();
  }
  void add(const Path& trashed) {
    added_.push_back(trashed);
    if (added_.size() == 256) removeAdded();
  }

 private:
  void removeAdded() {
    if (removing_.valid()) removing_.wait();
    removing_ = std::async([items = std::exchange(added_, {})] {
      inParallel(items.size(), [&](size_t index) { Trash(items[index].parent()).forget(items[index]); });
    });
  }

  std::vector<Path> added_;
  std::future<void> removing_;
};

std::expected<void, ItemReason> restoreItem(const CleanedItem& item, KnownTrashes& trashes,
                                            NoteRemoval& notes, const SafePathPolicy& safePaths,
                                            const CleanupEligibilityPolicy& eligibilityPolicy) {
  const Path original = item.candidate.url.standardized();
  const auto refused = [](CleaningError::Kind kind, const Path& path) {
    return std::unexpected(CleaningError{kind, path}.reason());
  };
  if (!item.destinationURL) return refused(CleaningError::restoreDestinationMissing, original);
  if (!eligibilityPolicy.allowsRestore(original)) return refused(CleaningError::pathNotAllowed, original);
  const auto place = safePaths.validateRestoreDestination(original);
  if (!place) {
    ItemReason reason = place.error().reason();
    if (!folderExists(original.parent())) reason.cause = ItemCause::folderMissing;
    return std::unexpected(std::move(reason));
  }

  const Path trashed = item.destinationURL->standardized();
  const auto status = FileStatus::of(trashed);
  if (!status) return refused(CleaningError::restoreDestinationMissing, trashed);
  if (status->isLink()) return refused(CleaningError::symbolicLink, trashed);
  const auto& trash = trashes.containing(trashed);
  if (!trash) return refused(CleaningError::pathNotAllowed, trashed);
  const auto found = findTrashed(item, trashed);
  if (!found) return std::unexpected(found.error().reason());

  if (place->status()) return refused(CleaningError::restoreDestinationExists, original);
  const auto moved = trash->moveOut(*found, *place);
  if (moved) {
    notes.add(trashed);
    return {};
  }
  if (moved.error().code == EEXIST) return refused(CleaningError::restoreDestinationExists, original);
  if (moved.error().code == ESTALE) return refused(CleaningError::restoreSourceChanged, trashed);
  return std::unexpected(ItemReason::of(moved.error()));
}

}  // namespace

RestoreResult TrashRestoreService::restore(const std::vector<CleanedItem>& items, const CleanupScope& scope) {
  const SafePathPolicy safePaths(scope.locations());
  KnownTrashes trashes;
  NoteRemoval notes;
  RestoreResult result;
  result.restoredItems.reserve(items.size());
  for (const CleanedItem& item : items) {
    if (Task::isCancelled()) break;
    if (auto restored = restoreItem(item, trashes, notes, safePaths, scope.policy())) {
      result.restoredItems.push_back({item, item.candidate.url});
    } else {
      result.failedItems.push_back({item, std::move(restored.error().text), restored.error().cause});
    }
  }
  result.wasCancelled = Task::isCancelled();
  return result;
}
