#pragma once

#include <optional>
#include <set>
#include <vector>

#include "foundation/Path.h"

/// The questions that are asked of git. No answer is no error: whoever asks does without.
class GitQuerying {
 public:
  virtual ~GitQuerying() = default;

  /// The top folder of the repository that `folder` belongs to.
  virtual std::optional<Path> topLevel(const Path& folder) const = 0;

  /// Those of `candidates` that the repository ignores. None of them is an answer, too.
  virtual std::optional<std::set<Path>> ignoredPaths(const std::vector<Path>& candidates,
                                                     const Path& repository) const = 0;
};
