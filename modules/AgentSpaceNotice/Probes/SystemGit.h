#pragma once

#include <string>

#include "AgentSpaceNotice/Probes/GitQuerying.h"
#include "foundation/ChildProcess.h"

/// Asks the git program, which never prompts, never takes a lock that it can do without, never fetches
/// anything and never runs longer than it may.
class SystemGit : public GitQuerying {
 public:
  /// `timeout` holds for each question, in seconds. The environment is that of this process but for
  /// every variable of git's own.
  SystemGit(Path executable, double timeout);

  std::optional<Path> topLevel(const Path& folder) const override;
  std::optional<std::set<Path>> ignoredPaths(const std::vector<Path>& candidates,
                                             const Path& repository) const override;

 private:
  std::optional<ChildProcess::Result> run(std::vector<std::string> arguments, double seconds,
                                          std::optional<std::string> input = {}) const;

  Path executable_;
  double timeout_;
  std::vector<std::string> environment_;
};
