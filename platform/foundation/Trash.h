#pragma once

#include <expected>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/HeldItem.h"

/// Moves things into the desktop's Trash and back, and keeps the note beside each of them by which any
/// file manager can restore it.
///
/// Every volume has a Trash of its own, so that moving in is quick and takes no space elsewhere. Nothing
/// here overwrites or deletes an item: after a failure it is where it was, whole. Looking up a Trash and
/// asking it creates nothing.
class Trash {
 public:
  /// The one in the user's home folder.
  static Trash ofHome();
  /// The one for things on the volume where `place` lies: the home folder's, or another at the root of
  /// that volume. Fails when nothing is at `place`.
  static std::expected<Trash, FileError> holding(const Path& place);
  /// The one in which `trashed` lies side by side with the others; nothing when it lies elsewhere, deeper, or
  /// on a volume that isn't there. Links on the way are followed, but a Trash folder that is a link is none.
  /// Whoever asks for many things looks up `ofHome` once.
  static std::optional<Trash> containing(const Path& trashed, const Trash& home = ofHome());
  /// The one whose items lie in `folder`, such as the parent of an item that is already there.
  explicit Trash(Path folder) : folder_(std::move(folder)) {}

  /// The folder in which the items lie side by side. It may not exist yet.
  const Path& folder() const { return folder_; }

  /// Whether it's there for the user, or could be made. Makes nothing.
  bool isPossible() const;
  /// Whether it's the home's own and belongs to root, as after `sudo -E gio trash`. Then nobody can throw
  /// anything away, in the file manager neither.
  bool belongsToAdministrator() const;
  /// Makes the folder, for the user alone, unless it's there. Fails when anything about it isn't safe,
  /// such as a link that someone else put in its place.
  std::expected<void, FileError> ensure() const;
  /// The same, and tries whether the note of an item can be kept there. For after a failure.
  std::expected<void, FileError> tryOut() const;
  /// Takes hold of the folder by any place in it. Fails unless the Trash is the user's own.
  std::expected<HeldPlace, FileError> hold() const;

  /// Moves `item` in under a free name and says where it lies now.
  ///
  /// Its note is written before and on its way to the disk, but not waited for: that would take a hundred
  /// times as long. So an item is never here without its note when the program is killed. A power cut in the
  /// moments after the move can leave the note empty; the item is whole all the same.
  std::expected<Path, FileError> moveIn(const Path& item) const;

  /// Moves `trashed` to `destination`, which must be free and whose folder must exist.
  std::expected<void, FileError> moveBack(const Path& trashed, const Path& destination) const;

  /// Removes what killed programs left here: notes of a day ago that have no item, and items that were
  /// already being deleted.
  void tidy() const;

  /// Removes the note of an item that is no longer there. The note of one that still is stays.
  void forget(const Path& trashed) const;
  /// The same for a place in a Trash that is held.
  static void forget(const HeldPlace& trashed);

  /// Puts the place that an item came from into its note again, if that has lost it, as after a power cut, or
  /// names it in a home folder which has another path now.
  void mendNote(const Path& trashed, const Path& original) const;

  /// Where `trashed` came from, whichever program moved it in.
  std::optional<Path> originalPath(const Path& trashed) const;
  /// Whether `trashed` was moved in after `date`, whichever program did it. So one that was put back and
  /// thrown away again can be told from one that lay here all the time. False without a note.
  bool wasMovedInAfter(Date date, const Path& trashed) const;

 private:
  friend class TrashMover;

  /// Its folder, held open.
  struct Opened {
    HeldPlace anyPlace;
    FileStatus status;
    size_t longestName;
    bool isOnDisk;  ///< Of this machine, where each failure is an answer.
  };
  /// Makes it, if need be.
  std::expected<Opened, FileError> open() const;

  /// `taken` is a number up to which the item's name is likely to be taken; goes up with it.
  std::expected<HeldPlace, FileError> moveIn(const HeldItem& item, const Opened& opened, int& taken) const;
  std::string noteTextFor(const Path& original) const;
  std::string pathInNoteFor(const Path& original) const;

  Path folder_;
};

/// Moves one item after the other, each into the Trash of its volume as `Trash::moveIn` does. It keeps those
/// open and remembers which names are taken there, which for small items takes most of the time.
class TrashMover {
 public:
  struct Moved {
    HeldPlace place;                      ///< Where the item lies now.
    std::uint32_t ownerOfOriginalFolder;  ///< Whose the folder is that it came from.
  };
  /// Moves the very item that is held; fails with ESTALE when another one has its name.
  std::expected<Moved, FileError> moveIn(const HeldItem& item);

 private:
  /// The Trash of one volume.
  struct Known {
    FileStatus around;  ///< A folder on the volume.
    std::optional<Trash> trash = {};
    std::optional<Trash::Opened> opened = {};
    std::map<std::string, int, std::less<>> takenNumbers = {};

    /// Opens the Trash for `item` unless that is done and it's still there.
    std::expected<void, FileError> openFor(const Path& item);
  };
  Known& knownAround(const FileStatus& folder);

  std::vector<Known> known_;
};
