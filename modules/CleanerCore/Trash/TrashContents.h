#pragma once

#include <optional>

#include "CleanerCore/Model/FolderIdentity.h"
#include "CleanerCore/Model/TrashItem.h"

/// What lay in the home folder's Trash at one moment. The Trash of other volumes is never part of it: people
/// are promised that it stays as it is when they empty theirs.
struct TrashContents {
  std::vector<TrashItem> items = {};       ///< By name.
  std::int64_t unidentifiedItemCount = 0;  ///< Could not be looked at, and are not in `items`.
  bool hitVisitLimit = false;              ///< There was more in it than a measurement looks at.
  FolderIdentity rootIdentity = {};

  std::int64_t totalBytes() const { return trashItemsTotalBytes(items); }
  /// It may hold more than `totalBytes`.
  bool isTotalLowerBound() const;

  bool operator==(const TrashContents&) const = default;
};

/// Nothing when the Trash can't be read.
using TrashContentsReading = std::optional<TrashContents>;
