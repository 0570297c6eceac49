#pragma once

#include <memory>

#include "CleanerCore/Model/TrashPurgeResult.h"
#include "CleanerCore/Trash/TrashContents.h"
#include "foundation/Uuid.h"

/// What the user wants deleted from the Trash.
struct MacTrashPurgeRequest {
  Uuid id = {};
  TrashPurgeScope scope = {};
  /// In the order in which they are deleted; never null. There can be many thousands, so nobody copies them
  /// while people wait.
  std::shared_ptr<const std::vector<TrashItem>> items = std::make_shared<const std::vector<TrashItem>>();
  /// That of the home folder's Trash, if it was measured with the items: another one stays as it is.
  std::optional<FolderIdentity> trashRootIdentity = {};
  std::int64_t deviceBackupCount = 0;  ///< Backups of phones and tablets among them.

  bool operator==(const MacTrashPurgeRequest&) const = default;
};
