#pragma once

#include <cstdint>
#include <expected>
#include <functional>

#include "CleanerCore/Model/CleaningError.h"
#include "foundation/Date.h"
#include "foundation/FolderWalk.h"

class HeldItem;

/// What counts when an item is looked through before it's cleaned up: the same things as in the scan that
/// offered it. Protected data is looked for everywhere.
struct CleanupValidationOptions {
  bool includesHiddenFiles = false;         ///< What lies in a hidden folder is hidden, too.
  bool includesPackageDescendants = false;  ///< A package itself always counts.
  bool protectsRepositories = false;
  std::int64_t maximumDescendantItems = 1;  ///< Of those that count.
  std::int64_t maximumTraversalItems = 1;   ///< Of all.

  bool operator==(const CleanupValidationOptions&) const = default;
};

/// Whether a folder could go to the Trash with the item around it, but not be deleted there, such as what
/// programs of the administrator wrote. An empty one can be, and one's own can be opened first.
bool isLocked(const FolderWalk::Entry& folder);

/// Looks through the item to its very bottom, and says when it or anything in it that counts last changed.
///
/// Refuses an item that is a link or a mounted volume, or that is or holds protected data or somebody else's,
/// a mounted volume, more than the options allow or anything unreadable. Links inside it are left alone. When
/// `isCancelled` says so, it ends early; the answer means nothing then.
std::expected<Date, CleaningError> latestChange(const HeldItem& item, const CleanupValidationOptions& options,
                                                const std::function<bool()>& isCancelled);
