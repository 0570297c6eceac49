#pragma once

#include <map>

#include "TidewellUI/Session/CustomScanFolder.h"
#include "TidewellUI/Session/HomeAccessBookmark.h"
#include "foundation/Bookmark.h"

/// Leave to use the folders that the user has chosen, for as long as this object lives: that of a scan, a
/// move or a restore.
class ScopedFolderAccess {
 public:
  ScopedFolderAccess(const std::vector<ResolvedCustomScanFolder>& customFolders,
                     const std::optional<ResolvedHomeAccessBookmark>& homeAccess);
  /// Gives back the home first, then the folders, the last one first.
  ~ScopedFolderAccess();
  ScopedFolderAccess(const ScopedFolderAccess&) = delete;
  ScopedFolderAccess& operator=(const ScopedFolderAccess&) = delete;

  /// Folders that may not be used, with the reason. None where programs need no such leave.
  const std::vector<SkippedItem>& refused() const { return refused_; }

 private:
  void open(const Path& folder, const FixedReason& reasonWhenRefused);

  std::vector<ScopedAccess> held_;
  std::vector<SkippedItem> refused_;
};

/// Finds out which items lie in folders that may not be used.
class FolderRefusals {
 public:
  explicit FolderRefusals(const std::vector<SkippedItem>& refused);

  /// That of the innermost refused folder which is or holds `item`; nothing when there is none.
  const ItemReason* reason(const Path& item) const;

 private:
  std::map<Path, ItemReason> reasons_;
};
