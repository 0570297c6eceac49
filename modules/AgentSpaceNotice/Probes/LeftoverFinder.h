#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "AgentSpaceNotice/Probes/GitQuerying.h"
#include "AgentSpaceNotice/Probes/ProbeClock.h"

/// A large folder of build output that git ignores.
struct LeftoverCandidate {
  /// The whole of it. One that begins where the shell stands would be wrong for the next command: agents move
  /// it, name another folder with each command, and run several at once.
  std::string path;
  std::int64_t bytes = 0;
  bool isLowerBound = false;  ///< There was no time to measure the rest.
  std::optional<Date> lastWritten = {};

  bool operator==(const LeftoverCandidate&) const = default;
};

struct LeftoverSearch {
  std::vector<LeftoverCandidate> candidates = {};  ///< Largest first.
  /// There are others, whose paths can't be shown or which may hold people's own files.
  bool holdsUnnamed = false;
  bool isComplete = false;

  bool operator==(const LeftoverSearch&) const = default;
};

/// Finds the build output that an agent could make again, in the folder it works in. Only reads.
struct LeftoverFinder {
  std::shared_ptr<const GitQuerying> git;
  /// The user's home folder, which is never searched, nor any folder above it.
  Path home;
  std::int64_t minimumBytes = 100'000'000;
  std::int64_t limit = 5;
  ProbeClock now;

  /// The folder that may be searched for a session that started in `sessionRoot` and works in
  /// `workingFolder`, with all links resolved. Never anything above the session's root.
  std::optional<Path> searchRoot(const Path& sessionRoot, const Path& workingFolder) const;

  /// Searches what `searchRoot` gave. Ends at the deadline but for a call of git. What another volume is
  /// mounted in is left out: it frees nothing here, and the volume would be emptied with it.
  LeftoverSearch search(const Path& folder, Date deadline) const;

  /// The top folder of the repository that `folder` belongs to. One that is or holds `home` counts as none:
  /// people keep their settings in it, and its list of what to ignore wasn't written for the folders there.
  static std::optional<Path> repositoryAround(const Path& folder, const Path& home, const GitQuerying& git);

  /// What a search does with one entry of a folder. Only names and neighbours count: whether git ignores a
  /// candidate is still to be asked.
  enum class EntryDecision { candidate, descend, skip };
  static EntryDecision entryDecision(const Path& entry);

  struct Walk {
    std::vector<Path> candidates = {};  ///< Nearest first.
    bool isComplete = false;
  };
  /// Everything up to four levels below `root` that is a candidate by `entryDecision`. `goesOn` is asked
  /// before each folder that is listed, never twice at once; what `isExcluded` is passed over with all that
  /// it holds. That one is asked on several threads.
  static Walk walk(
      const Path& root, const std::function<bool()>& goesOn,
      const std::function<bool(const Path&)>& isExcluded = [](const Path&) { return false; });

  /// Those of `candidates` that git ignores for their own sake, and not because a folder around them is
  /// ignored or all that it holds. None when `root` itself is ignored; nothing when git gives no answer.
  static std::optional<std::vector<Path>> ignoredCandidates(const std::vector<Path>& candidates,
                                                            const Path& root, const GitQuerying& git);
};
