#include "CleanerCore/Scan/StorageScannerSkipReason.h"

#include "foundation/FileStatus.h"

SkippedItem StorageScannerSkipReason::closedFolder(const Path& folder) {
  const auto status = FileStatus::of(folder);
  if (!status) return closedFolder(folder.parent());  // That one shows names, and nothing behind them.
  if (status->isOwn()) return SkippedItem::make(folder, folderIsClosed);
  return SkippedItem::make(folder, status->owner == 0 ? folderOfAdministrator : protectedUserDataPath);
}
