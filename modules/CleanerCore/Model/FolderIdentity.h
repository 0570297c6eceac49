#pragma once

#include "foundation/FileStatus.h"

/// Tells a folder from another one in its place, for as long as the program runs. Its number doesn't: servers
/// and programs behind a disk may give it a new one at any time.
struct FolderIdentity {
  std::uint64_t device = 0;
  std::optional<Date> created = {};

  static FolderIdentity of(const FileStatus& folder) { return {folder.device, folder.created}; }

  bool operator==(const FolderIdentity&) const = default;
};
