#pragma once

#include <map>
#include <optional>

#include "CleanerCore/Trash/TrashItem.h"

/// Tells a Trash folder from every other one, for as long as the program runs.
struct TrashRootIdentity {
  std::uint64_t device = 0;
  std::uint64_t fileNumber = 0;

  bool operator==(const TrashRootIdentity&) const = default;
};

/// Each Trash folder as it was when its items were measured.
using TrashRootIdentities = std::map<Path, TrashRootIdentity>;

/// What lay in the Trash at one moment, on all volumes.
struct TrashContents {
  std::vector<TrashItem> items = {};       ///< Those of the home folder's Trash first, each volume's by name.
  std::int64_t unidentifiedItemCount = 0;  ///< Could not be looked at, and are not in `items`.
  bool hitVisitLimit = false;              ///< There was more in it than a measurement looks at.
  TrashRootIdentities rootIdentities = {};

  std::int64_t totalBytes() const { return trashItemsTotalBytes(items); }
  /// It may hold more than `totalBytes`.
  bool isTotalLowerBound() const;

  bool operator==(const TrashContents&) const = default;
};

/// Nothing when the Trash can't be read.
using TrashContentsReading = std::optional<TrashContents>;

enum class TrashItemPresence {
  present,
  gone,     ///< Nothing has its name any more, or another item has.
  unknown,  ///< Nobody can tell now, for example because its volume isn't there.
};
