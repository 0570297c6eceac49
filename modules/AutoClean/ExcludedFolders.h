#pragma once

#include <set>
#include <string>

#include "foundation/Path.h"

/// The folders that the user keeps out of automatic cleanup. Asked about standardized paths.
class ExcludedFolders {
 public:
  ExcludedFolders() = default;
  /// As the settings name them. One that is reached through a link counts under both paths.
  explicit ExcludedFolders(const std::set<std::string>& folders);

  /// `place` is one of them or lies in one.
  bool hold(const Path& place) const;
  /// The same, or one of them lies in `place`.
  bool touch(const Path& place) const;

 private:
  std::set<Path> folders_;
};
