#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "AgentSpaceNotice/Probes/ProbeClock.h"
#include "foundation/Path.h"

/// A large file or folder in the scratchpad of a session.
struct SessionTempEntry {
  std::string path;
  std::int64_t bytes = 0;
  bool isLowerBound = false;  ///< There was no time to measure the rest.
  std::optional<Date> lastWritten = {};

  bool operator==(const SessionTempEntry&) const = default;
};

/// As it stands here: no scratchpad was looked at.
struct SessionTempSearch {
  std::vector<SessionTempEntry> entries = {};  ///< Largest first.
  bool isComplete = false;

  bool operator==(const SessionTempSearch&) const = default;
};

/// Finds what a Claude Code session keeps in its scratchpad folder. Only reads, and only folders that
/// nobody but the user can write to.
struct SessionTempFinder {
  /// Holds a folder for each user, "claude-1000", with the sessions of every project in it.
  Path root = Path("/tmp");
  std::uint32_t userID = 0;
  std::int64_t minimumBytes = 100'000'000;
  std::int64_t limit = 5;
  ProbeClock now;

  /// Looks only where the scratchpad lies on the same device as `workingFolder`, and leaves out what
  /// another volume is mounted in.
  SessionTempSearch search(std::string_view sessionID, const Path& workingFolder, Date deadline) const;
};
