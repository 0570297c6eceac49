#include "CleanerCore/Clean/CleaningService.h"

#include <cmath>
#include <set>

#include "CleanerCore/Safety/LinkedUserData.h"
#include "CleanerCore/Safety/SafePathPolicy.h"
#include "CleanerCore/Safety/StoragePlaces.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "CleanerCore/Trash/TrashLook.h"
#include "CleanerCore/Trash/TrashTreeRemover.h"
#include "foundation/Files.h"
#include "foundation/Trash.h"
#include "foundation/Volume.h"

namespace {

/// A scan reads dates item by item; this much they may lie apart.
constexpr double dateTolerance = 1;

std::unexpected<CleaningError> refusal(CleaningError::Kind kind, const Path& path) {
  return std::unexpected(CleaningError{kind, path});
}

/// Fails when the item is another one than the scan saw, or was written to since.
std::expected<void, CleaningError> verifyUnchanged(const CleanupCandidate& candidate, const HeldItem& item,
                                                   Date latestChange) {
  if (candidate.resourceIdentity) {
    const auto identity = FileResourceIdentity::ofDescriptor(item.descriptor().get());
    if (!identity) return refusal(CleaningError::unreadableAttributes, item.path());
    if (identity != candidate.resourceIdentity)
      return refusal(CleaningError::cleanupCandidateChanged, item.path());
  }
  if (candidate.lastModified && std::abs(*candidate.lastModified - latestChange) > dateTolerance)
    return refusal(CleaningError::cleanupCandidateRecentlyModified, item.path());
  return {};
}

/// Fails when the item still lies where it was.
std::expected<void, CleaningError> verifyRemoved(const CleanupCandidate& candidate, const HeldItem& item) {
  if (!item.place().status()) return {};
  // Another one may have taken its place.
  if (candidate.resourceIdentity && !item.isAt(item.place())) return {};
  return refusal(CleaningError::cleanupPostOperationVerificationFailed, candidate.url.standardized());
}

/// Why the system didn't move or delete `item`.
std::unexpected<ItemReason> failure(const FileError& error, const HeldItem& item) {
  if (error.code != ESTALE) return std::unexpected(ItemReason::of(error));
  return std::unexpected(CleaningError{CleaningError::cleanupCandidateChanged, item.path()}.reason());
}

/// Of a full disk, a server may say no more than that something failed. Some don't know how full it is,
/// either.
bool isFull(const Path& folder) {
  const auto space = VolumeSpace::at(folder);
  return space && space->totalBytes > 0 && space->freeBytes <= 0;
}

/// Tells a disk on which nothing can be thrown away from an item that can't be moved.
std::unexpected<ItemReason> whyNotTrashed(const FileError& error, const HeldItem& item) {
  const auto trash = Trash::holding(item.path());
  const auto tried = trash ? trash->tryOut() : std::expected<void, FileError>();
  if (tried) return failure(error, item);
  if (trash->belongsToAdministrator())
    return std::unexpected(ItemReason(StorageScannerSkipReason::trashOfAdministrator));
  const ItemReason why = ItemReason::of(tried.error());
  if (stopsEverything(why.cause) || why.cause == ItemCause::diskMissing) return std::unexpected(why);
  if (isFull(item.path().parent())) return std::unexpected(ItemReason::of({ENOSPC}));
  if (why.cause == ItemCause::unreadable) return std::unexpected(ItemReason(nothingStored));
  // It has one that can't be written to, or nothing there can.
  if (itemExists(trash->folder()) || !isWritableFolder(item.path().parent())) return std::unexpected(why);
  ItemReason reason = trashNotMade;
  reason.text += why.text;
  return std::unexpected(std::move(reason));
}

std::expected<CleanedItem, ItemReason> moveToTrash(const CleanupCandidate& candidate, const HeldItem& item,
                                                   TrashMover& trash) {
  const auto moved = trash.moveIn(item);
  if (!moved) return whyNotTrashed(moved.error(), item);
  const auto& [trashed, ownerOfOriginalFolder] = *moved;
  // A disk that goes away in this moment may come back.
  auto identity = FileResourceIdentity::ofEntry(trashed.name(), trashed.folder());
  if (!identity) identity = candidate.resourceIdentity;
  return CleanedItem{.candidate = candidate,
                     .destinationURL = trashed.path(),
                     .restoreSourceRootURL = trashed.path().parent(),
                     .restoreSourceIdentity = std::move(identity),
                     .ownerOfOriginalFolder = ownerOfOriginalFolder};
}

/// Removes an item that is to hold nothing any more, or says why it still does.
std::expected<void, ItemReason> removeEmptied(const HeldItem& item, const TrashRemovalTally& tally) {
  if (tally.interruption) return failure({ESTALE}, item);
  if (const auto& first = tally.firstFailure)
    return std::unexpected(first->errorCode ? ItemReason::of({first->errorCode})
                                            : ItemReason{{}, first->text()});
  if (const auto removed = files::remove(item); !removed) return failure(removed.error(), item);
  return {};
}

std::expected<CleanedItem, ItemReason> deletePermanently(const CleanupCandidate& candidate,
                                                         const HeldItem& item) {
  const auto status = item.status();
  if (!status) return failure(status.error(), item);
  TrashRemovalTally tally;
  if (status->isFolder()) tally = TrashTreeRemover().removeContents(item);
  const auto removed = removeEmptied(item, tally);
  if (removed) return CleanedItem{.candidate = candidate};
  if (!tally.removedAnyEntry) return std::unexpected(removed.error());
  ItemReason reason = onlyPartDeleted;
  reason.text += removed.error().text;
  return std::unexpected(std::move(reason));
}

/// A cleanup that was killed may have left something half-way out beside what was deleted now.
void removeLeftoversBeside(const std::vector<CleanedItem>& items) {
  std::set<Path> folders;
  for (const CleanedItem& item : items)
    if (!item.wasMovedToTrash()) folders.insert(item.candidate.url.parent());
  for (const Path& folder : folders) files::removeLeftovers(folder);
}

std::expected<CleanedItem, ItemReason> cleanUp(const CleanupCandidate& candidate, const HeldItem& item,
                                               CleaningMode mode, TrashMover& trash) {
  auto cleaned = mode == CleaningMode::moveToTrash ? moveToTrash(candidate, item, trash)
                                                   : deletePermanently(candidate, item);
  if (!cleaned) return cleaned;
  if (const auto removed = verifyRemoved(candidate, item); !removed)
    return std::unexpected(removed.error().reason());
  return cleaned;
}

/// Somebody else was faster.
bool hasGone(const Path& path) {
  const auto status = FileStatus::of(path);
  return !status && status.error().isMissing();
}

/// Why nothing can be done in a folder that isn't the one any more in which the item was found.
CleaningError folderLost(const CleanupCandidate& candidate) {
  const bool isDiskMissing =
      candidate.resourceIdentity
      && !TrashLook::isDiskThere({.url = candidate.url, .identity = *candidate.resourceIdentity});
  return {isDiskMissing ? CleaningError::diskMissing : CleaningError::folderMissing, candidate.url.parent()};
}

}  // namespace

CleanResult CleaningService::clean(const std::vector<CleanupCandidate>& candidates, const CleanupScope& scope,
                                   CleaningMode mode, const ReasonToStay& reasonToStay) const {
  LinkedUserData::lookUp();
  const SafePathPolicy safePaths(scope.locations());
  TrashMover trash;
  CleanResult result;
  result.cleanedItems.reserve(candidates.size());
  for (const CleanupCandidate& candidate : candidates) {
    const auto item = approve(candidate, safePaths, scope.policy());
    auto reason = !item          ? std::optional(item.error().reason())
                  : reasonToStay ? reasonToStay(candidate.url)
                                 : std::nullopt;
    if (isCancellationRequested_()) {
      result.wasCancelled = true;
      break;
    }
    auto cleaned = reason ? std::unexpected(*std::move(reason)) : cleanUp(candidate, *item, mode, trash);
    if (cleaned) {
      result.cleanedItems.push_back(*std::move(cleaned));
      continue;
    }
    ItemReason why = scope.policy().hasLostFolderOf(candidate.url) ? folderLost(candidate).reason()
                                                                   : std::move(cleaned.error());
    if (why.cause != ItemCause::diskMissing && hasGone(candidate.url)) {
      result.goneItems.push_back(candidate);
    } else {
      result.failedItems.push_back({candidate, std::move(why.text), why.cause});
    }
  }
  removeLeftoversBeside(result.cleanedItems);
  return result;
}

std::expected<HeldItem, CleaningError> CleaningService::approve(
    const CleanupCandidate& candidate, const SafePathPolicy& safePaths,
    const CleanupEligibilityPolicy& eligibilityPolicy) const {
  const auto options = eligibilityPolicy.validationOptions(candidate.url);
  if (!options) return refusal(CleaningError::pathNotAllowed, candidate.url.standardized());
  auto item = safePaths.validate(candidate.url);
  if (!item) return item;
  const auto latest = latestChange(*item, *options, isCancellationRequested_);
  if (!latest) return std::unexpected(latest.error());
  if (auto same = verifyUnchanged(candidate, *item, *latest); !same) return std::unexpected(same.error());

  // People who chose it by hand were told that its program is running.
  if (candidate.isSelectedByDefault && StoragePlaces::isOpenNow(candidate.url))
    return refusal(CleaningError::cleanupCandidateInUse, item->path());

  const auto status = item->status();
  if (status && !status->isFolder()) return item;
  // Looking through a large item takes a while, in which the way to it may have changed.
  auto again = safePaths.validate(candidate.url);
  if (again && !item->isAt(again->place()))
    return refusal(CleaningError::cleanupCandidateChanged, item->path());
  return again;
}
