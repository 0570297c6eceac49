#include "CleanerCore/Scan/StorageScannerSkipReason.h"

#include <cerrno>
#include <unistd.h>

#include "foundation/FileStatus.h"
#include "foundation/Trash.h"
#include "foundation/Volume.h"

namespace {

bool isReadOnly(const Path& folder) {
  const auto writable = checkWritableFolder(folder);
  return !writable && writable.error().code == EROFS;
}

/// The disk as a whole, or what of it is read-only.
Path readOnlyPlace(Path folder) {
  while (folder != folder.parent() && isReadOnly(folder.parent())) folder = folder.parent();
  return folder;
}

/// For a terminal. Nothing where a name could do more there than name a place.
std::optional<std::string> quoted(const Path& path) {
  if (path.display() != path.bytes() || path.bytes().find_first_of("'\n") != std::string::npos)
    return std::nullopt;
  return "'" + path.bytes() + "'";
}

ItemReason ending(ItemReason reason, const std::string& end) {
  reason.text += end;
  return reason;
}

}  // namespace

std::optional<ItemReason> StorageScannerSkipReason::whyNothingCanGo(const Path& folder) {
  const auto status = FileStatus::of(folder);
  const auto volume = Volume::holding(folder);
  const auto trash = Trash::holding(folder);
  const auto writable = checkWritableFolder(folder);
  if (!status || !volume || !trash || (!writable && writable.error().code == EROFS)) return std::nullopt;
  const auto disk = FileStatus::of(volume->mountPoint);
  if (!volume->keepsOwners && !status->isOwn() && disk && !disk->isOwn())
    return status->owner == 0 ? ending(diskOfAdministrator, "uid=" + std::to_string(getuid()))
                              : ItemReason(homeOfAnotherUser);
  if (!writable || trash->isPossible()) return std::nullopt;
  if (trash->belongsToAdministrator()) return trashOfAdministrator;
  const Path shared = volume->mountPoint / ".Trash";
  const auto place = quoted(shared);
  const bool canBeMade = place && trash->folder() != Trash::ofHome().folder() && !itemExists(shared);
  return canBeMade ? ending(trashToBeAllowed, "sudo mkdir -m 1777 " + *place) : ItemReason(noTrash);
}

SkippedItem StorageScannerSkipReason::closedFolder(const FileError& refusal,
                                                   const FixedReason& administrators) {
  const Path& folder = refusal.path;
  if (refusal.code == EROFS) return SkippedItem::make(readOnlyPlace(folder), ItemReason::of(refusal));
  if (itemCause(refusal.code) != ItemCause::noAccess)
    return SkippedItem::make(folder, ItemReason::of(refusal));
  const auto status = FileStatus::of(folder);
  if (!status) {
    const FileError& error = status.error();
    // The one around it may show names, and nothing behind them.
    const bool isHidden = itemCause(error.code) == ItemCause::noAccess && folder != folder.parent();
    return isHidden ? closedFolder({error.code, folder.parent()}, administrators)
                    : SkippedItem::make(folder, ItemReason::of(error));
  }
  if (status->isOwn()) return SkippedItem::make(folder, folderIsClosed);
  return SkippedItem::make(folder, status->owner == 0 ? administrators : protectedUserDataPath);
}
