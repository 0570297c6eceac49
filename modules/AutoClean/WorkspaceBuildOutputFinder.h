#pragma once

#include <functional>
#include <memory>

#include "AutoClean/AutoCleanTarget.h"
#include "AutoClean/BuildOutputSurvey.h"
#include "AutoClean/ExcludedFolders.h"

class GitQuerying;

/// Finds build output in the folders where coding agents worked: folders with a well-known name ("build",
/// "target", "__pycache__") that git ignores for their own sake, and that are or hold none of those folders
/// themselves. Only reads, and looks only inside the user's home folder.
///
/// Where one given folder lies in another, the inner one answers for what both hold.
class WorkspaceBuildOutputFinder {
 public:
  /// Asks the system's git, for a second at most each time.
  WorkspaceBuildOutputFinder();
  explicit WorkspaceBuildOutputFinder(std::shared_ptr<const GitQuerying> git) : git_(std::move(git)) {}

  /// What nobody has touched since the cut-off. Ends early once `shouldStop` says so.
  AutoCleanSearch search(
      const std::vector<Path>& workingFolders, const ExcludedFolders& excluded, Date staleBefore,
      const std::function<bool()>& shouldStop = [] { return false; }) const;

  /// Whether a search would find the target again, unchanged.
  bool revalidate(const AutoCleanTarget& target, const ExcludedFolders& excluded, Date staleBefore) const;

  /// All of it, whatever its age and whatever the user excludes from cleanup.
  BuildOutputSurvey survey(const std::vector<Path>& workingFolders) const;

 private:
  std::shared_ptr<const GitQuerying> git_;
};
