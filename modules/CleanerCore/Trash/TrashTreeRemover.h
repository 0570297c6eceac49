#pragma once

#include <functional>
#include <optional>
#include <string>

#include "CleanerCore/Model/TrashPurgeResult.h"
#include "foundation/Enumeration.h"

class HeldItem;

/// What can go wrong while something is deleted, as the history keeps it. The first ones say it all; of the
/// others, people read what the system said.
enum class TrashRemovalProblem {
  entryOnOtherVolume,
  itemOnOtherVolume,
  stopped,
  moved,
  nestedTooDeeply,
  folderChanged,
  diskMissing,
  itemStillPresent,

  trashUnreadable,
  itemUnreadable,
  itemVanished,
  itemNotRemoved,
  itemNotChecked,
  folderNotOpened,
  folderNotListed,
  entryUnreadable,
  entryNotRemoved,
};
constexpr auto enumNames(TrashRemovalProblem) {
  return caseNames("entry is on another volume", "item is on another volume", "stopped during removal",
                   "moved during removal", "folder is nested too deeply", "folder changed before removal",
                   "disk is missing or unreadable", "item still present after removal",
                   "trash root unreadable", "item status unreadable", "item vanished during removal",
                   "remove failed", "post-removal check failed", "folder open failed",
                   "folder listing failed", "entry status unreadable", "entry removal failed");
}

/// Stands before the problem where a part of the item was deleted.
inline constexpr std::string_view partlyRemoved = "partially removed; ";

/// One thing that went wrong during a removal. The text names no path, so that it can be stored.
struct TrashRemovalFailure {
  TrashRemovalProblem problem = {};
  int errorCode = 0;  ///< One of the `errno` numbers; 0 when the system refused nothing.

  /// "folder open failed (NSPOSIXErrorDomain 13)".
  std::string text() const;

  bool operator==(const TrashRemovalFailure&) const = default;
};

/// What became of the contents of one item.
struct TrashRemovalTally {
  std::optional<TrashRemovalFailure> firstFailure = {};  ///< Without one, nothing is left.
  bool removedAnyEntry = false;
  std::optional<TrashRemovalInterruption> interruption = {};
};

/// Removes what folders hold, for good.
///
/// It never leaves the held folder: no link is followed, nothing that is mounted inside is touched, and no
/// path is used, only open folders and the names in them. While a folder in it is being emptied it has a name
/// that nobody knows, so that it can't be moved out and go on losing files elsewhere.
///
/// It looks again and again whether everything on the way down is still in its place, and ends where
/// something was moved or replaced. What can't be removed stays, with the folders around it, while the rest
/// goes on.
class TrashTreeRemover {
 public:
  /// Several threads call both side by side, before anything in a folder is removed and every 64 entries:
  /// `shouldStop` to ask, and `noteRemoved` with the number of entries that have gone since.
  explicit TrashTreeRemover(
      std::function<bool()> shouldStop = [] { return false; },
      std::function<void(std::int64_t)> noteRemoved = [](std::int64_t) {})
      : shouldStop_(std::move(shouldStop)), noteRemoved_(std::move(noteRemoved)) {}

  /// Empties the folder and leaves it in its place.
  TrashRemovalTally removeContents(const HeldItem& folder) const;

 private:
  std::function<bool()> shouldStop_;
  std::function<void(std::int64_t)> noteRemoved_;
};
