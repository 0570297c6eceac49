#include "AutoClean/WorkspaceBuildOutputFinder.h"

#include <algorithm>
#include <iterator>

#include "AgentSpaceNotice/Probes/LeftoverFinder.h"
#include "AgentSpaceNotice/Probes/SystemGit.h"
#include "AutoClean/CanonicalFolderPath.h"
#include "CleanerCore/Safety/SafePathPolicy.h"
#include "foundation/FileStatus.h"
#include "foundation/SilentFolders.h"
#include "foundation/Task.h"

namespace {

constexpr auto kind = AutoCleanTargetKind::workspaceBuildOutput;

constexpr int mostListedFolders = 20'000;
constexpr size_t deepestLevel = 4;

/// The folders in their canonical form, each once and every one before those that it lies in.
std::vector<Path> orderedWorkingFolders(const std::vector<Path>& folders) {
  std::set<Path> distinct;
  for (const Path& folder : folders) distinct.insert(canonicalFolderPath(folder).value_or(folder));
  std::vector<Path> ordered(distinct.begin(), distinct.end());
  std::ranges::stable_sort(ordered, std::greater(),
                           [](const Path& path) { return path.components().size(); });
  return ordered;
}

bool isAllowed(const Path& workingFolder) {
  return HostFolders().home().strictlyHolds(workingFolder)
         && SafePathPolicy::validateCustomRoot(workingFolder);
}

/// Whether a search of `root` could come to `folder` and take it for build output.
bool followsWalkRules(const Path& folder, const Path& root) {
  using Decision = LeftoverFinder::EntryDecision;
  if (!root.strictlyHolds(folder) || folder.components().size() - root.components().size() > deepestLevel)
    return false;
  if (LeftoverFinder::entryDecision(folder) != Decision::candidate) return false;
  for (Path around = folder.parent(); around != root; around = around.parent())
    if (LeftoverFinder::entryDecision(around) != Decision::descend) return false;
  return true;
}

bool holdsAnyOf(const Path& folder, const std::vector<Path>& places) {
  return std::ranges::any_of(places, [&](const Path& place) { return folder.holds(place); });
}

/// Whether a repository seems to be around `folder`, which lies in the home folder.
bool looksLikeRepository(Path folder) {
  const Path home = HostFolders().home();
  while (folder != home && !itemExists(folder / ".git")) folder = folder.parent();
  return folder != home;
}

/// Why nothing in the working folder may be looked through; nothing when it may.
std::optional<AutoCleanSkipReason> refusalOf(const Path& workingFolder, const GitQuerying& git) {
  using enum AutoCleanSkipReason;
  if (!doesAnswer(workingFolder)) return couldNotMeasure;
  if (!isAllowed(workingFolder)) return workingFolderNotAllowed;
  if (LeftoverFinder::repositoryAround(workingFolder, HostFolders().home(), git)) return std::nullopt;
  return looksLikeRepository(workingFolder) ? gitDidNotAnswer : workingFolderNotAllowed;
}

/// Goes through working folders and gives out each candidate once.
class CandidateWalk {
 public:
  /// What lies below `root` and was in no folder before.
  LeftoverFinder::Walk below(const Path& root, const ExcludedFolders& excluded,
                             const std::function<bool()>& shouldStop) {
    int listedCount = 0;
    auto walk = LeftoverFinder::walk(
        root, [&] { return listedCount++ < mostListedFolders && !shouldStop(); },
        [&](const Path& folder) { return excluded.hold(folder); });
    std::erase_if(walk.candidates, [&](const Path& candidate) { return !claimed_.insert(candidate).second; });
    return walk;
  }

 private:
  std::set<Path> claimed_;
};

}  // namespace

WorkspaceBuildOutputFinder::WorkspaceBuildOutputFinder()
    : WorkspaceBuildOutputFinder(std::make_shared<SystemGit>(Path("/usr/bin/git"), 1)) {}

AutoCleanSearch WorkspaceBuildOutputFinder::search(const std::vector<Path>& workingFolders,
                                                   const ExcludedFolders& excluded, Date staleBefore,
                                                   const std::function<bool()>& shouldStop) const {
  using enum AutoCleanSkipReason;
  AutoCleanSearch search;
  CandidateWalk candidateWalk;
  const std::vector<Path> roots = orderedWorkingFolders(workingFolders);
  for (const Path& root : roots) {
    if (shouldStop()) break;
    if (const auto reason = excluded.hold(root) ? excludedByUser : refusalOf(root, *git_)) {
      search.addSkips(*reason, 1);
      continue;
    }
    auto [candidates, isComplete] = candidateWalk.below(root, excluded, shouldStop);
    if (shouldStop()) break;
    if (!isComplete) search.addSkips(couldNotMeasure, 1);
    search.addSkips(excludedByUser, std::erase_if(candidates, [&](const Path& candidate) {
                      return excluded.touch(candidate);
                    }));
    search.addSkips(containsDeliverable, std::erase_if(candidates, [&](const Path& candidate) {
                      return holdsAnyOf(candidate, roots);
                    }));
    if (candidates.empty()) continue;
    const auto count = std::ssize(candidates);
    const auto ignored = LeftoverFinder::ignoredCandidates(candidates, root, *git_);
    if (!ignored) {
      search.addSkips(gitDidNotAnswer, count);
      continue;
    }
    search.addSkips(notIgnoredByGit, count - std::ssize(*ignored));
    const ScanLocation location = AutoCleanTarget::locationFor(kind, root);
    for (const Path& candidate : *ignored) {
      if (shouldStop()) break;
      search.record(AutoCleanTarget::of(candidate, kind, location, staleBefore));
    }
  }
  return search;
}

bool WorkspaceBuildOutputFinder::revalidate(const AutoCleanTarget& target, const ExcludedFolders& excluded,
                                            Date staleBefore) const {
  const Path &folder = target.candidate.url, &root = target.location.rootURL;
  if (target.kind != kind || excluded.touch(folder) || canonicalFolderPath(root) != root
      || target.location != AutoCleanTarget::locationFor(kind, root) || !followsWalkRules(folder, root)
      || refusalOf(root, *git_))
    return false;
  const auto ignored = LeftoverFinder::ignoredCandidates({folder}, root, *git_);
  if (!ignored || ignored->empty()) return false;
  return AutoCleanTarget::of(folder, kind, target.location, staleBefore) == target;
}

BuildOutputSurvey WorkspaceBuildOutputFinder::survey(const std::vector<Path>& workingFolders) const {
  BuildOutputSurvey survey;
  CandidateWalk candidateWalk;
  for (const Path& root : orderedWorkingFolders(workingFolders)) {
    if (Task::isCancelled()) break;
    if (const auto reason = refusalOf(root, *git_)) {
      if (reason != AutoCleanSkipReason::workingFolderNotAllowed)
        survey.incompleteFolders.insert(root.bytes());
      continue;
    }
    survey.surveyedFolders.insert(root.bytes());
    const auto [candidates, isComplete] = candidateWalk.below(root, {}, Task::isCancelled);
    const auto ignored = candidates.empty() ? std::optional(candidates)
                                            : LeftoverFinder::ignoredCandidates(candidates, root, *git_);
    if (!isComplete || !ignored) survey.incompleteFolders.insert(root.bytes());
    for (const Path& folder : ignored.value_or(std::vector<Path>()))
      if (auto found = StoragePile::of(StoragePile::Kind::workspaceBuildOutput, folder))
        survey.piles.push_back(*std::move(found));
  }
  survey.piles = StoragePile::sortedBySize(std::move(survey.piles));
  return survey;
}
