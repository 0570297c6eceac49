/*
 * Deletes one recorded item from a Trash folder for good and reports how that ended. `purge` wraps
 * `purgeIfThere`, which opens the Trash folder, holds the item in it, compares the held item with
 * the record and only then has `remove` empty and delete it. The checks and the deletion work on
 * the same `HeldItem`, so they must stay in this order. Between calls the object remembers which
 * Trashes it has tidied.
 */
#include "CleanerCore/Trash/TrashedItemPurger.h"

#include <cerrno>

#include "CleanerCore/Trash/TrashLook.h"
#include "foundation/Files.h"
#include "foundation/HeldItem.h"

namespace {

using Outcome = TrashedItemPurger::Outcome;
using Report = TrashedItemPurger::Report;

// The outcome isn't set here, so it stays at the default of `Report`, which is `failed`. An
// `errorCode` of 0 means that no system call gave the reason.
Report failure(TrashRemovalProblem problem, int errorCode = 0) {
  return {.reason = TrashRemovalFailure{problem, errorCode}.text(), .cause = itemCause(errorCode)};
}

/// It's neither gone nor changed, but was taken away with its disk.
Report diskMissing() {
  return {.reason = TrashRemovalFailure{TrashRemovalProblem::diskMissing}.text(),
          .cause = ItemCause::diskMissing};
}

/// Nothing there can be used as a Trash folder.
bool isNoTrashFolder(const FileError& error) {
  // ELOOP is what the system gives for a link where links aren't to be followed.
  return error.isMissing() || error.code == ELOOP;
}

/// The status of the folder around `place`, which must be readable.
std::expected<FileStatus, FileError> openRoot(const HeldPlace& place) {
  const auto folder = Descriptor::openFolder(".", place.folder());
  if (!folder) return std::unexpected(folder.error());
  return FileStatus::ofDescriptor(folder->get());
}

/// Why the item isn't the one that was recorded, or can't be removed.
std::optional<Report> objection(const HeldItem& item, const FileStatus& status, const FileStatus& root,
                                const TrashItem& recorded) {
  const auto found = FileResourceIdentity::ofDescriptor(item.descriptor().get());
  // A record without a volume number can't be told apart from the like on another disk, so it
  // never matches.
  if (!found || !recorded.identity.systemNumber || !TrashLook::isItself(recorded, *found))
    return Report{Outcome::identityChanged};
  // This comes before the exact comparison, so an item that `isItself` accepts but that lies on
  // another volume than its Trash folder is a failure, not a changed item.
  if (!status.isOnVolumeOf(root)) return failure(TrashRemovalProblem::itemOnOtherVolume);
  if (found != recorded.identity) return Report{Outcome::identityChanged};
  return std::nullopt;
}

Report incompleteRemoval(const HeldItem& item, const TrashRemovalTally& tally, Report report) {
  // Only while the held item still has its name is its identity worth keeping. It's read anew
  // because emptying a folder alters the folder.
  if (item.isAt(item.place()))
    report.remainingIdentity = FileResourceIdentity::ofDescriptor(item.descriptor().get());
  report.isPartlyDeleted = tally.removedAnyEntry;
  report.interruption = tally.interruption;
  return report;
}

Report remove(const HeldItem& item, const FileStatus& status, const TrashTreeRemover& remover) {
  TrashRemovalTally tally;
  // A folder can only be removed once it's empty. The first failure inside ends the attempt before
  // the item itself is touched.
  if (status.isFolder()) tally = remover.removeContents(item);
  if (const auto& first = tally.firstFailure)
    return incompleteRemoval(
        item, tally,
        {.reason = std::string(tally.removedAnyEntry ? partlyRemoved : "") + first->text(),
         .cause = itemCause(first->errorCode)});
  if (const auto removed = files::remove(item); !removed) {
    const int code = removed.error().code;
    // Another program may have written into the folder just now.
    return incompleteRemoval(
        item, tally,
        failure(code == ENOENT ? TrashRemovalProblem::itemVanished : TrashRemovalProblem::itemNotRemoved,
                code));
  }
  // Success of the call isn't enough: only ENOENT at the place counts as purged. Something found
  // there is `itemStillPresent`, and another error, such as EACCES, is `itemNotChecked`.
  const auto after = item.place().status();
  if (after) return failure(TrashRemovalProblem::itemStillPresent);
  if (after.error().code != ENOENT) return failure(TrashRemovalProblem::itemNotChecked, after.error().code);
  return {Outcome::purged};
}

}  // namespace

std::expected<FolderIdentity, std::string> TrashedItemPurger::rootAccess() {
  const auto place = Trash::ofHome().hold();
  const auto root = place ? openRoot(*place) : std::unexpected(place.error());
  if (root) return FolderIdentity::of(*root);
  if (isNoTrashFolder(root.error())) return {};
  return std::unexpected(failure(TrashRemovalProblem::trashUnreadable, root.error().code).reason);
}

Report TrashedItemPurger::purge(const TrashItem& item, const TrashTreeRemover& remover) {
  Report report = purgeIfThere(item, remover);
  // The other three outcomes can also come about because the disk was taken away, so for them the
  // disk is looked for before they are believed.
  const bool isAsRecorded = report.outcome == Outcome::purged || report.outcome == Outcome::failed;
  if (isAsRecorded || TrashLook::isDiskThere(item)) return report;
  return diskMissing();
}

Report TrashedItemPurger::purgeIfThere(const TrashItem& recorded, const TrashTreeRemover& remover) {
  const auto trash = Trash::containing(recorded.url, home_);
  if (!trash) return {Outcome::notAPurgeableTrashItem};
  const auto anyPlace = trash->hold();
  const auto root = anyPlace ? openRoot(*anyPlace) : std::unexpected(anyPlace.error());
  if (!root && isNoTrashFolder(root.error())) return {Outcome::notAPurgeableTrashItem};
  if (!root) return failure(TrashRemovalProblem::trashUnreadable, root.error().code);
  const bool isHome = trash->folder() == home_.folder();
  // Only the home folder's Trash is compared; those on other volumes pass without this check.
  if (isHome && expectedHome_ && *expectedHome_ != FolderIdentity::of(*root))
    return {Outcome::notAPurgeableTrashItem};

  const HeldPlace place = anyPlace->beside(recorded.url.standardized().name());
  const auto item = HeldItem::at(place);
  const auto status = item ? item->status() : std::unexpected(item.error());
  if (!status && status.error().code == ENOENT) {
    // A link can lead to the Trash of another disk for a moment.
    const auto volume = Volume::holdingDescriptor(anyPlace->folder());
    const auto& number = recorded.identity.systemNumber;
    // If volume 7 was recorded and the folder now lies on volume 5, the item may still exist, so
    // its note must not be forgotten.
    if (volume && number && volume->number != number) return diskMissing();
    // Whoever removed it may have been stopped on the way.
    Trash::forget(place);
    // `insert` reports true only for a new folder, so many missing items cause one tidying per
    // Trash.
    if (tidiedTrashes_.insert(trash->folder()).second) trash->tidy();
    return {Outcome::missing};
  }
  if (!status) return failure(TrashRemovalProblem::itemUnreadable, status.error().code);
  if (status->isLink() && symbolicLinks_ == SymbolicLinkHandling::refuse)
    return {Outcome::notAPurgeableTrashItem};
  if (auto report = objection(*item, *status, *root, recorded)) return *std::move(report);

  Report report = remove(*item, *status, remover);
  // After a failure the note stays with what is left of the item.
  if (report.outcome == Outcome::purged) Trash::forget(place);
  return report;
}
