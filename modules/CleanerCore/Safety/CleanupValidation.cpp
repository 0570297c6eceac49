/*
 * Decides whether an item may be cleaned up, and finds the newest modification date in it.
 * latestChange tests the item itself and hands only folders on to latestChangeInFolder, which
 * walks down with one Level for each folder on the current way. The first problem ends the search
 * with a refusal. isLocked stands apart and judges a single folder.
 */
#include "CleanerCore/Safety/CleanupValidation.h"

#include <algorithm>
#include <vector>

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "foundation/FolderWalk.h"
#include "foundation/HeldItem.h"
#include "foundation/Packages.h"

namespace {

std::unexpected<CleaningError> refusal(CleaningError::Kind kind, const Path& path) {
  return std::unexpected(CleaningError{kind, path});
}

/// A folder on the way down, and what it means for the things in it.
struct Level {
  ProtectedUserDataTrail trail;
  bool doesContentCount;
};

std::expected<Date, CleaningError> latestChangeInFolder(const HeldItem& folder,
                                                        const ProtectedUserDataTrail& trailOfFolder,
                                                        Date latest, const CleanupValidationOptions& options,
                                                        const std::function<bool()>& isCancelled) {
  std::optional<Path> unreadable;
  const auto stop = [&](const FileError& error) {
    unreadable = error.path;
    return AfterError::stop;
  };
  auto walk = FolderWalk::of(folder, {.threads = FolderWalk::mostThreads, .onError = stop});
  if (!walk) return refusal(CleaningError::unreadableAttributes, folder.path());

  std::int64_t count = 0, traversedCount = 0;
  std::vector<Level> levels = {{trailOfFolder, true}};
  for (const FolderWalk::Entry& entry : *walk) {
    if (isCancelled()) return latest;
    // Drops the folders that the walk has left, so the last one is the entry's parent: level 1
    // keeps just the item, level 3 the item and two folders below it.
    levels.resize(static_cast<size_t>(entry.level()));
    const Level& around = levels.back();
    const auto trail = around.trail.below(entry.name());
    if (trail.protects(entry.status())) return refusal(CleaningError::protectedUserData, entry.path());
    // Hidden things and links use up this limit too: with 1000, the 1001st entry refuses the item.
    if (++traversedCount > options.maximumTraversalItems)
      return refusal(CleaningError::cleanupValidationItemLimitExceeded, folder.path());
    // What is mounted here belongs to somebody else, and would be emptied with the item.
    if (entry.isOnOtherVolume()) return refusal(CleaningError::pathNotAllowed, entry.path());

    const FileStatus& status = entry.status();
    if (status.isLink()) continue;
    const bool counts =
        around.doesContentCount && (options.includesHiddenFiles || !entry.name().starts_with('.'));
    // Folders that don't count are pushed as well, because their contents must still be checked
    // for protection. With hidden files left out, "b" in ".a" doesn't count either, as it inherits
    // that from its parent.
    if (status.isFolder())
      levels.push_back(
          {trail, counts && (options.includesPackageDescendants || !isPackageName(entry.name()))});
    if (!counts) continue;
    if (++count > options.maximumDescendantItems)
      return refusal(CleaningError::cleanupValidationItemLimitExceeded, folder.path());
    latest = std::max(latest, status.modified);
  }
  // An error stops the walk, which then looks finished; without this, a partial answer would pass
  // as complete.
  if (unreadable) return refusal(CleaningError::unreadableAttributes, *unreadable);
  return latest;
}

}  // namespace

bool isLocked(const FolderWalk::Entry& folder) {
  if (folder.status().isOwn() || isWritableFolder(folder.path())) return false;
  auto walk = FolderWalk::of(folder.path(), {.isShallow = true});
  // A folder that can't be listed counts as locked, since it may not be empty.
  return !walk || walk->next();
}

std::expected<Date, CleaningError> latestChange(const HeldItem& item, const CleanupValidationOptions& options,
                                                const std::function<bool()>& isCancelled) {
  const auto status = item.status(), around = FileStatus::ofDescriptor(item.place().folder());
  if (!status || !around) return refusal(CleaningError::unreadableAttributes, item.path());
  if (status->isLink()) return refusal(CleaningError::symbolicLink, item.path());
  if (!status->isOnVolumeOf(*around)) return refusal(CleaningError::pathNotAllowed, item.path());
  // The repository option is set before the last step, so it already holds for the item's own
  // name.
  const auto trail = ProtectedUserDataTrail(item.path().parent())
                         .withRepositories(options.protectsRepositories)
                         .below(item.path().name());
  if (trail.protects(*status)) return refusal(CleaningError::protectedUserData, item.path());
  if (!status->isFolder()) return status->modified;
  return latestChangeInFolder(item, trail, status->modified, options, isCancelled);
}
