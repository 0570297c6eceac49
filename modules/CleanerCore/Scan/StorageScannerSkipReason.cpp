#include "CleanerCore/Scan/StorageScannerSkipReason.h"

#include "foundation/FileStatus.h"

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

}  // namespace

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
