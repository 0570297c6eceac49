#pragma once

#include <optional>
#include <set>
#include <vector>

#include "AgentSpaceNotice/Probes/Arrival.h"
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

  /// Whether the repository whose top folder is `repository` holds work that may exist nowhere else: changes,
  /// new files, ignored ones that building doesn't leave, commits that it didn't get from another repository
  /// or whose origin is gone, or what other working trees need.
  virtual std::optional<bool> holdsOwnWork(const Path& /*repository*/) const { return std::nullopt; }

  /// Whether the repository had anybody's work in `folder` already when something came there. False when
  /// git doesn't know.
  virtual bool hadWorkIn(const Path& /*folder*/, const Arrival& /*before*/) const { return false; }

  /// Whether the content of each of these files is under git's care, in the repository that the file lies in.
  /// It may be called otherwise there. False when git doesn't know.
  virtual bool keepsCopiesOf(const std::vector<Path>& files) const { return files.empty(); }
};
