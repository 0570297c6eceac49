#pragma once

#include <vector>

#include "CleanerCore/Model/ScanLocation.h"
#include "CleanerCore/Model/SkippedItem.h"

/// The folders of a home in which phones and tablets leave their backups and downloaded updates. Ordinary
/// scans stay out of them; these locations are the only way in.
struct DeviceFileResolution {
  std::vector<ScanLocation> locations = {};    ///< Of the folders that are there.
  std::vector<SkippedItem> skippedItems = {};  ///< Folders that are there and can't be read.

  struct Root {
    Path url;
    CleanupCategory category;
  };
  /// All such folders that there can be.
  static std::vector<Root> roots(const Path& home);

  /// Looks which of them are there. One that is reached through a link below `home` doesn't count.
  static DeviceFileResolution resolve(const Path& home);

  bool operator==(const DeviceFileResolution&) const = default;
};
