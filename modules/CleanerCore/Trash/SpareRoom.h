#pragma once

#include <array>
#include <cstdint>

#include "foundation/Path.h"

/// A megabyte that is kept while the disk has space, and given up when it's full to the last byte. That is
/// when people want to clean up, and even a move to the Trash needs some room: first for the note beside each
/// thing, then for the records. It's made of several files, since some disks run out of files before they
/// run out of bytes.
struct SpareRoom {
  Path folder;  ///< Among the program's own files.

  /// Makes what is missing of it, unless that would take the last space.
  void keep() const;
  /// Whether the disk is too full for that many notes in the Trash and their records.
  bool isNeededFor(std::int64_t notes) const;
  /// Gives up half of it if so, and tells whether it did.
  bool useIfNeeded(std::int64_t notes = 0) const;
  /// Takes back what `useIfNeeded` gave up, as far as nobody has needed it. For work that may free nothing
  /// and comes again: it would soon have used up everything.
  void takeBack() const;
  /// Whether some of it is there to be given up.
  bool isLeft() const;

 private:
  std::array<Path, 2> halves() const { return {folder / "spare-room-1", folder / "spare-room-2"}; }
};
