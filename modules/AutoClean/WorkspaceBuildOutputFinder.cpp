#include "AutoClean/WorkspaceBuildOutputFinder.h"

#include <algorithm>
#include <future>
#include <iterator>
#include <map>

#include "AgentSpaceNotice/Probes/LeftoverFinder.h"
#include "AgentSpaceNotice/Probes/RepositoryPlaces.h"
#include "AgentSpaceNotice/Probes/SystemGit.h"
#include "AutoClean/CanonicalFolderPath.h"
#include "AutoClean/PileTally.h"
#include "CleanerCore/Safety/SafePathPolicy.h"
#include "foundation/FolderWalk.h"
#include "foundation/SilentFolders.h"
#include "foundation/Task.h"

namespace {

constexpr auto kind = AutoCleanTargetKind::workspaceBuildOutput;

constexpr int mostListedFolders = 20'000;
constexpr size_t deepestLevel = 4;
/// Git is asked about each of them several times. People who keep more have reasons of their own.
constexpr size_t mostRepositories = 36;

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

bool isInRepository(const Path& folder, const GitQuerying& git) {
  return LeftoverFinder::repositoryAround(folder, HostFolders().home(), git).has_value();
}

/// From where repositories in the home folder borrow, bare ones included.
std::vector<Path> lendersInHome(const std::function<bool()>& shouldStop) {
  std::vector<Path> lenders;
  // Of git's own folders only that of submodules holds further repositories.
  const auto enters = [](const Path& folder, int) {
    if (folder.name() == "objects") return !folderExists(folder / "pack");
    if (folder.parent().name() == ".git") return folder.name() == "modules";
    return folder.name() != "node_modules";
  };
  auto walk = FolderWalk::of(HostFolders().home(), {.enters = enters, .threads = FolderWalk::mostThreads});
  if (!walk) return lenders;
  for (const FolderWalk::Entry& entry : *walk) {
    if (shouldStop()) break;
    if (entry.name() == "objects" && entry.status().isFolder())
      std::ranges::copy(lendersTo(entry.path()), std::back_inserter(lenders));
  }
  return lenders;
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

/// Nothing for a folder that is gone, shows another volume or holds what may exist nowhere else.
std::optional<StoragePile> pile(const Path& folder, const GitQuerying& git) {
  const auto status = FileStatus::of(folder);
  if (!status || !status->isFolder() || status->isMountPoint) return std::nullopt;
  const PileTally tally = PileTally::measure(folder);
  if (tally.holdsDeliverable || tally.ownFiles.hasFound(folder, git)) return std::nullopt;
  StoragePile pile = {.kind = StoragePile::Kind::workspaceBuildOutput, .path = folder.bytes()};
  if (tally.isComplete) {
    pile.size = PileSize::exact(tally.bytes);
    pile.lastModified = tally.newestModification;
  } else if (tally.readItemCount > 0) {
    pile.size = PileSize::atLeast(tally.bytes);
  }
  return pile;
}

}  // namespace

WorkspaceBuildOutputFinder::WorkspaceBuildOutputFinder()
    : WorkspaceBuildOutputFinder(std::make_shared<SystemGit>(Path("/usr/bin/git"), 1)) {}

AutoCleanSearch WorkspaceBuildOutputFinder::search(const std::vector<Path>& workingFolders,
                                                   const ExcludedFolders& excluded, Date staleBefore,
                                                   const std::function<bool()>& shouldStop) const {
  using enum AutoCleanSkipReason;
  const auto refusal = [&](const Path& root) -> std::optional<AutoCleanSkipReason> {
    if (excluded.hold(root)) return excludedByUser;
    if (!doesAnswer(root)) return couldNotMeasure;
    if (!isAllowed(root)) return workingFolderNotAllowed;
    if (!isInRepository(root, *git_)) return gitDidNotAnswer;
    return std::nullopt;
  };
  AutoCleanSearch search;
  CandidateWalk candidateWalk;
  const std::vector<Path> roots = orderedWorkingFolders(workingFolders);
  std::set<Path> withRepositories, withOwnFiles;
  std::future<void> asking;
  for (const Path& root : roots) {
    if (shouldStop()) break;
    if (const auto reason = refusal(root)) {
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
    std::map<Path, OwnFileSearch> toBeAsked;
    for (const Path& candidate : *ignored) {
      if (shouldStop()) break;
      const PileTally tally = PileTally::measure(candidate);
      auto target = examine(candidate, tally, location, staleBefore);
      if (target) toBeAsked.emplace(candidate, tally.ownFiles);
      search.record(std::move(target));
      if (!tally.repositories.empty()) withRepositories.insert(candidate);
    }
    // Git answers while the next folder is searched.
    if (asking.valid()) asking.get();
    asking = std::async([&withOwnFiles, git = git_, toBeAsked = std::move(toBeAsked)] {
      for (const auto& [folder, ownFiles] : toBeAsked)
        if (ownFiles.hasFound(folder, *git)) withOwnFiles.insert(folder);
    });
  }
  if (asking.valid()) asking.get();
  search.addSkips(containsDeliverable, std::erase_if(search.targets, [&](const AutoCleanTarget& target) {
                    return withOwnFiles.contains(target.candidate.url);
                  }));

  const auto holdsRepository = [&](const AutoCleanTarget& target) {
    return withRepositories.contains(target.candidate.url);
  };
  if (!std::ranges::any_of(search.targets, holdsRepository)) return search;
  const std::vector<Path> lenders = lendersInHome(shouldStop);
  search.addSkips(containsDeliverable, std::erase_if(search.targets, [&](const AutoCleanTarget& target) {
                    return holdsAnyOf(target.candidate.url, lenders);
                  }));
  return search;
}

bool WorkspaceBuildOutputFinder::revalidate(const AutoCleanTarget& target, const ExcludedFolders& excluded,
                                            Date staleBefore) const {
  const Path &folder = target.candidate.url, &root = target.location.rootURL;
  if (target.kind != kind || excluded.touch(folder) || canonicalFolderPath(root) != root || !isAllowed(root))
    return false;
  if (target.location != AutoCleanTarget::locationFor(kind, root) || !followsWalkRules(folder, root)
      || !isInRepository(root, *git_))
    return false;
  const auto ignored = LeftoverFinder::ignoredCandidates({folder}, root, *git_);
  if (!ignored || ignored->empty()) return false;
  const PileTally tally = PileTally::measure(folder);
  return examine(folder, tally, target.location, staleBefore) == target
         && !tally.ownFiles.hasFound(folder, *git_);
}

std::expected<AutoCleanTarget, AutoCleanSkipReason> WorkspaceBuildOutputFinder::examine(
    const Path& folder, const PileTally& tally, const ScanLocation& location, Date staleBefore) const {
  if (tally.holdsDeliverable) return std::unexpected(AutoCleanSkipReason::containsDeliverable);
  auto target = AutoCleanTarget::of(folder, tally, kind, location, staleBefore);
  if (!target) return target;
  if (tally.repositories.size() > mostRepositories)
    return std::unexpected(AutoCleanSkipReason::containsDeliverable);
  // Git would wait for whoever writes into a pipe that it takes for a file.
  if (tally.holdsPipe && !tally.repositories.empty())
    return std::unexpected(AutoCleanSkipReason::gitDidNotAnswer);
  // Build tools fetch their dependencies into such folders. People and agents work in some, too.
  for (const Path& repository : tally.repositories) {
    const auto holdsOwnWork = git_->holdsOwnWork(repository);
    if (!holdsOwnWork) return std::unexpected(AutoCleanSkipReason::gitDidNotAnswer);
    if (*holdsOwnWork) return std::unexpected(AutoCleanSkipReason::containsDeliverable);
  }
  return target;
}

BuildOutputSurvey WorkspaceBuildOutputFinder::survey(const std::vector<Path>& workingFolders) const {
  BuildOutputSurvey survey;
  CandidateWalk candidateWalk;
  for (const Path& root : orderedWorkingFolders(workingFolders)) {
    if (Task::isCancelled()) break;
    if (!doesAnswer(root)) {
      survey.incompleteFolders.insert(root.bytes());
      continue;
    }
    if (!isAllowed(root)) continue;
    if (!isInRepository(root, *git_)) {
      if (looksLikeRepository(root)) survey.incompleteFolders.insert(root.bytes());
      continue;
    }
    survey.surveyedFolders.insert(root.bytes());
    const auto [candidates, isComplete] = candidateWalk.below(root, {}, Task::isCancelled);
    const auto ignored = candidates.empty() ? std::optional(candidates)
                                            : LeftoverFinder::ignoredCandidates(candidates, root, *git_);
    if (!isComplete || !ignored) survey.incompleteFolders.insert(root.bytes());
    for (const Path& folder : ignored.value_or(std::vector<Path>()))
      if (auto found = pile(folder, *git_)) survey.piles.push_back(*std::move(found));
  }
  survey.piles = StoragePile::sortedBySize(std::move(survey.piles));
  return survey;
}
