#include "CleanerCore/Trash/TrashLook.h"

#include <cerrno>

#include "foundation/HomeMoves.h"
#include "foundation/HostFolders.h"
#include "foundation/Trash.h"

using enum TrashedState;

namespace {

/// Whether the whole Trash is gone while its disk is there.
bool wasTrashRemoved(const TrashItem& item) {
  if (!TrashLook::isDiskThere(item)) return false;
  const auto place = HeldPlace::at(item.url.standardized().parent());
  const auto status = place ? place->status() : std::unexpected(place.error());
  if (status || !status.error().isMissing()) return false;
  // Somebody else's folder may have the name of the Trash for a while.
  const auto around = place ? FileStatus::ofDescriptor(place->folder()) : std::unexpected(place.error());
  return !around || around->isOwn();
}

/// Whether the way to the Trash still leads to the one that is held. To ask for its disk takes far longer,
/// and whoever has emptied a Trash has thousands of things to ask for.
bool isInPlace(const HeldPlace& trashed) {
  const auto held = FileStatus::ofDescriptor(trashed.folder());
  const auto there = FileStatus::of(trashed.path().parent());
  return held && there && there->isSameItemAs(*held);
}

/// What became of an item that isn't in the Trash any more, in which it was `trashed`.
TrashedState afterLeaving(const TrashItem& item, const std::optional<HeldPlace>& trashed = {}) {
  if (item.originalURL)
    if (const auto found = FileResourceIdentity::of(*item.originalURL);
        found && found->isOfSameItemAs(item.identity))
      return back;
  // Asked last: a disk may go at any moment.
  return (trashed && isInPlace(*trashed)) || TrashLook::isDiskThere(item) ? gone : outOfReach;
}

bool isGone(const Path& folder) {
  const auto status = FileStatus::followingLinks(folder);
  return status ? !status->isFolder() : status.error().isMissing();
}

}  // namespace

std::optional<TrashLook::Folder> TrashLook::openTrashAround(const Path& item) {
  const auto trash = Trash::containing(item);
  if (!trash) return std::nullopt;
  const auto place = trash->hold();
  if (!place) return std::nullopt;
  auto readable = Descriptor::openFolder(".", place->folder());
  if (!readable) return std::nullopt;
  const auto volume = Volume::holdingDescriptor(readable->get());
  if (!volume) return std::nullopt;
  return Folder{*place, *std::move(readable), *volume};
}

TrashedState TrashLook::at(const TrashItem& item) {
  if (!item.identity.systemFileNumber || !item.identity.systemNumber) return unidentified;
  const Path place = item.url.standardized();
  std::optional<Folder>& folder = folders_[place.parent()];
  // What can't be opened now may be there for the next item, as where others keep renaming things.
  if (!folder) folder = openTrashAround(place);
  if (!folder) return wasTrashRemoved(item) ? afterLeaving(item) : outOfReach;
  if (item.identity.systemNumber != folder->volume.number && !isDiskThere(item)) {
    folder.reset();  // For a moment, a link can lead to the Trash of another disk.
    return outOfReach;
  }

  const HeldPlace trashed = folder->anyPlace.beside(place.name());
  const auto left = [&] {
    if (!folder->isSettled) folder->isSettled = settle(item);
    return *folder->isSettled ? afterLeaving(item, trashed) : outOfReach;
  };
  const auto status = trashed.status();
  if (!status) return status.error().code == ENOENT ? left() : outOfReach;
  const auto found = FileResourceIdentity::of(*status, folder->volume);
  if (!isItself(item, found)) return left();
  if (found != item.identity) return changed;
  if (item.isPartlyDeleted) return partlyDeleted;
  if (!item.originalURL) return whole;
  if (FileStatus::of(*item.originalURL)) return blocked;
  if (isGone(item.originalURL->parent())) return folderMissing;
  return placesToReturnTo_.insert(*item.originalURL).second ? whole : blocked;
}

HeldPlace TrashLook::placeOf(const TrashItem& item) const {
  const Path place = item.url.standardized();
  return folders_.at(place.parent())->anyPlace.beside(place.name());
}

bool TrashLook::settle(const TrashItem& item) const {
  const auto folder = folders_.find(item.url.standardized().parent());
  if (folder == folders_.end() || !folder->second) return true;
  // Whoever serves a drive keeps what was done there.
  return !folder->second->volume.isDisk || settleChanges(folder->second->readable);
}

bool TrashLook::isItself(const TrashItem& item, const FileResourceIdentity& found) {
  const FileResourceIdentity& known = item.identity;
  if (found.systemNumber != known.systemNumber || found.creationDate != known.creationDate) return false;
  // Numbers are used again. And another number says nothing, since many disks make them up anew each time.
  const bool canNumberTell = found.creationDate || found == known;
  if (canNumberTell && found.systemFileNumber == known.systemFileNumber) return true;
  // Whatever comes into a Trash has a note beside it that says where it came from. Only a power cut can take
  // that.
  const auto origin = item.originalURL ? Trash(item.url.parent()).originalPath(item.url) : std::nullopt;
  return !origin || placeNow(*origin) == item.originalURL->standardized();
}

bool TrashLook::isDiskThere(const TrashItem& item) {
  const Path folder = item.url.standardized().parent();
  const auto volume = Volume::around(folder);
  if (!volume) return volume.error().isMissing();  // So it isn't even a path.
  const bool isOfHome = HostFolders().home().holds(folder) && folder == Trash::ofHome().folder();
  return isOfHome || !item.identity.systemNumber || volume->number == item.identity.systemNumber;
}
