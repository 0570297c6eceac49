#pragma once

#include "foundation/Path.h"

/// Where the Trash lies. It's no thing to be cleaned up: without its notes nobody could put anything back,
/// and what it holds is deleted by its own rules.
class TrashPlaces {
 public:
  /// Those of now. Asking them reads no disk, as a rule.
  TrashPlaces();

  /// Whether `place` is a Trash or lies in one, be it the home folder's or at the root of a volume.
  bool hold(const Path& place) const;
  /// Whether it does, or has the home folder's Trash in it.
  bool touch(const Path& place) const;

 private:
  Path home_;
};
