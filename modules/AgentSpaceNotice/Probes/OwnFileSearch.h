#pragma once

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

  /// Whether somebody set up the build in there, or something lay there before anybody's work around the
  /// folder was in git: whoever puts sources into a repository that came with such a folder leaves it out
  /// unseen.
  bool hasFound(const Path& folder, const GitQuerying& git) const;

 private:
  std::optional<Arrival> first_;  ///< By each date for itself.
  bool isSetUp_ = false;
};
