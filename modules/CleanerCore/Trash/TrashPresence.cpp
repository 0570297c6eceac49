#include "CleanerCore/Trash/TrashPresence.h"

#include <cerrno>

#include "foundation/Trash.h"
#include "foundation/Volume.h"

namespace {

/// Numbers of files are used again, and soon.
bool isSameItem(const FileStatus& found, const FileResourceIdentity& identity) {
  const bool isOfAnotherTime =
      found.created && identity.creationDate && *found.created != *identity.creationDate;
  return found.inode == identity.systemFileNumber && !isOfAnotherTime;
}

}  // namespace

std::optional<TrashPresence::Folder> TrashPresence::openTrashAround(const Path& item) {
  const auto trash = Trash::containing(item);
  if (!trash) return std::nullopt;
  const auto place = HeldPlace::at(trash->folder() / "any");
  if (!place) return std::nullopt;
  const auto readable = Descriptor::openFolder(".", place->folder());
  if (!readable) return std::nullopt;
  const auto volume = Volume::holdingDescriptor(readable->get());
  if (!volume) return std::nullopt;
  return Folder{*place, volume->number};
}

TrashItemPresence TrashPresence::of(const Path& item, const FileResourceIdentity& identity) {
  using enum TrashItemPresence;
  const Path place = item.standardized();
  const auto [known, isNew] = folders_.try_emplace(place.parent());
  std::optional<Folder>& folder = known->second;
  if (isNew) folder = openTrashAround(place);
  if (!folder || !identity.systemFileNumber || identity.systemNumber != folder->volume) return unknown;
  const auto status = folder->anyPlace.beside(place.name()).status();
  if (!status) return status.error().code == ENOENT ? gone : unknown;
  return isSameItem(*status, identity) ? present : gone;
}
