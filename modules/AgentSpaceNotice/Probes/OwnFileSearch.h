#pragma once

#include <optional>
#include <vector>

#include "AgentSpaceNotice/Probes/Arrival.h"
#include "AgentSpaceNotice/Probes/GitQuerying.h"
#include "foundation/FolderWalk.h"

/// Tells whether people put files of their own into a folder of build output. Git was told to leave all of it
/// out, so they may lie nowhere else, and no build brings them back.
class OwnFileSearch {
 public:
  /// Is to be called for everything in the folder.
  void look(const FolderWalk::Entry& entry);
  /// Counts a file that came at that time.
  void add(const Arrival& arrival);

  /// A folder holds nothing of people's own when it was built, and git has copies of all in it that is of a
  /// kind that people make. It was built when a tool says so, or when work around it was in git before
  /// anything lay there: whoever puts sources into a repository that came with such a folder leaves it out
  /// unseen.
  bool hasFound(const Path& folder, const GitQuerying& git) const;

 private:
  std::optional<Arrival> first_;  ///< By each date for itself.
  std::vector<Path> ofPeople_;    ///< Files of kinds that people make.
};
