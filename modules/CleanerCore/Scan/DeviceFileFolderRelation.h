#pragma once

#include <set>
#include <string>

#include "foundation/Path.h"

/// What a folder that somebody picks for a scan has to do with the backups and updates of phones and tablets.
/// Such a scan must stay out of them.
struct DeviceFileFolderRelation {
  enum class Kind {
    broaderAncestor,  ///< It holds them further down.
    unrelated,
    holdsDeviceFiles,  ///< It lies among them, or they lie directly in it.
  };
  using enum Kind;

  Kind kind = unrelated;
  /// Of a `broaderAncestor`: what in the folder leads to them, in lower case.
  std::set<std::string> childNames = {};

  /// Goes by the end of the path alone. A home folder and what is above it are unrelated.
  static DeviceFileFolderRelation classify(const Path& folder);

  bool operator==(const DeviceFileFolderRelation&) const = default;
};
