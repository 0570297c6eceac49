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
  // The one around it shows names, and nothing behind them.
  if (!status && status.error().code == EACCES)
    return closedFolder({EACCES, folder.parent()}, administrators);
  if (!status) return closedFolder(status.error(), administrators);
  if (status->isOwn()) return SkippedItem::make(folder, folderIsClosed);
  return SkippedItem::make(folder, status->owner == 0 ? administrators : protectedUserDataPath);
}
