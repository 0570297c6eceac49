#include "AgentSpaceNotice/Probes/LeftoverFinder.h"

#include <algorithm>
#include <future>
#include <mutex>
#include <system_error>

#include "AgentSpaceNotice/Probes/BuiltNames.h"
#include "AgentSpaceNotice/Probes/DisplayablePath.h"
#include "AgentSpaceNotice/Probes/LargeItems.h"
#include "foundation/Descriptor.h"
#include "foundation/Files.h"
#include "foundation/FolderNames.h"
#include "foundation/ToolFolders.h"
#include "foundation/Volume.h"

namespace {

/// Folders this far below the searched one are still listed.
constexpr int deepestListed = 3;

/// What nobody has a reason to name in a pattern.
constexpr std::string_view madeUpName = "pebblo-asks-what-git-ignores";

/// Seconds of a search that are kept for git and for measuring, and what git needs of them to begin.
constexpr double keptForTheRest = 1.2, neededForGit = 1.0;

/// What the name of a folder says.
LeftoverFinder::EntryDecision decisionByName(std::string_view name) {
  if (name == ".git" || isInstalledByTools(name)) return LeftoverFinder::EntryDecision::skip;
  return isBuiltByTools(name) ? LeftoverFinder::EntryDecision::candidate
                              : LeftoverFinder::EntryDecision::descend;
}

/// Whether `folder` is a repository of its own. When in doubt it is.
bool holdsGitEntry(const Path& folder) {
  const auto entry = FileStatus::of(folder / ".git");
  return entry || entry.error().code != ENOENT;
}

/// Tells folders without folders in them at a glance, where the disk counts those as links: a folder has two
/// and one more for each. Opening and listing it would take many times as long.
class InnermostFolders {
 public:
  /// Not all disks count them, and some say 2 for every folder: one that holds some shows it.
  void learnFrom(int folder, size_t foldersInIt) {
    const auto status = FileStatus::ofDescriptor(folder);
    if (status && foldersInIt > 0 && status->linkCount == foldersInIt + 2) countingDevice_ = status->device;
  }
  bool include(const char* name, int parent) const {
    if (!countingDevice_) return false;
    const auto status = FileStatus::ofEntry(name, parent);
    return status && status->linkCount == 2 && status->device == countingDevice_;
  }

 private:
  std::optional<std::uint64_t> countingDevice_;
};

/// The folders below `root` that another machine or program shows. They free nothing here, and may keep
/// whoever looks at them waiting for ever.
std::vector<Path> foreignFoldersBelow(const Path& root) {
  std::vector<Path> folders;
  if (const auto opened = Descriptor::openFolder(root))
    for (const Path& point : mountPointsBelow(opened->get()))
      if (doubtfulMountAt(root / point.bytes())) folders.push_back(root / point.bytes());
  return folders;
}

/// What a walk takes from one folder.
struct Listing {
  std::vector<Path> candidates, toBeListed;
};

/// Decides as `entryDecision` does, but looks into the folders only where that can change anything.
Listing listFolder(const Path& folder, int depth, InnermostFolders& innermost,
                   const std::function<bool(const Path&)>& isExcluded) {
  using Decision = LeftoverFinder::EntryDecision;
  Listing listing;
  if (depth > 0 && holdsGitEntry(folder)) return listing;
  const auto opened = Descriptor::openFolder(folder);
  const auto names = opened ? FolderNames::ofFoldersIn(opened->get()) : std::unexpected(opened.error());
  if (!names) return listing;
  if (depth == 0) innermost.learnFrom(opened->get(), names->size());
  for (const char* name : *names) {
    const Decision decision = decisionByName(name);
    if (decision == Decision::skip || isExcluded(folder / name)) continue;
    if (decision == Decision::candidate && !holdsGitEntry(folder / name))
      listing.candidates.push_back(folder / name);
    if (decision == Decision::descend && depth < deepestListed && !innermost.include(name, opened->get()))
      listing.toBeListed.push_back(folder / name);
  }
  return listing;
}

/// Calls `work` with each index below `count`, on a few threads: an agent waits, and most of the time goes by
/// in the file system. `goesOn` is asked before each call, never twice at once; after a no the rest is left
/// out, and the result is false.
template <class Work>
bool forEachIndex(size_t count, const std::function<bool()>& goesOn, const Work& work) {
  constexpr size_t mostThreads = 4;
  std::mutex mutex;
  size_t next = 0;
  bool isStopped = false;
  const auto serve = [&] {
    while (true) {
      std::unique_lock lock(mutex);
      if (next < count && !isStopped) isStopped = !goesOn();
      if (next == count || isStopped) return;
      const size_t index = next++;
      lock.unlock();
      work(index);
    }
  };
  std::vector<std::future<void>> helpers;
  try {
    while (helpers.size() + 1 < std::min(count, mostThreads))
      helpers.push_back(std::async(std::launch::async, serve));
  } catch (const std::system_error&) {
    // The machine has no more threads to give.
  }
  serve();
  for (auto& helper : helpers) helper.get();
  return !isStopped;
}

std::optional<Path> resolved(const std::optional<Path>& folder) {
  const auto real = folder ? files::realPath(*folder) : std::unexpected(FileError{ENOENT});
  return real ? std::optional(*real) : std::nullopt;
}

}  // namespace

std::optional<Path> LeftoverFinder::searchRoot(const Path& sessionRoot, const Path& workingFolder) const {
  const auto root = resolved(sessionRoot), working = resolved(workingFolder);
  if (!root || !working || !root->holds(*working)) return std::nullopt;
  const auto repository = repositoryAround(*root, home, *git);
  if (!repository) return std::nullopt;

  Path searched = *root;
  if (*repository != *root && *working != *root) {
    const auto inner = repositoryAround(*working, home, *git);
    if (!inner) return std::nullopt;
    if (*inner != *repository && root->holds(*inner)) searched = *inner;
  }

  const auto status = FileStatus::of(searched);
  if (!status || status->isMountPoint) return std::nullopt;
  return searched;
}

LeftoverSearch LeftoverFinder::search(const Path& folder, Date deadline) const {
  const auto root = resolved(folder);
  const auto rootStatus = root ? FileStatus::of(*root) : std::unexpected(FileError{ENOENT});
  if (!rootStatus) return {};
  const Walk found = walk(*root, [&] { return now() < deadline - keptForTheRest; });
  if (found.candidates.empty()) return {.isComplete = found.isComplete};
  if (deadline - now() < neededForGit) return {};
  auto ignored = ignoredCandidates(found.candidates, *root, *git);
  if (!ignored) return {};

  // There may not be time for all of them.
  const auto canBeNamed = [](const Path& candidate) { return isDisplayablePath(candidate.bytes()); };
  std::ranges::stable_partition(*ignored, canBeNamed);
  std::vector<FolderMeasurement> measured(ignored->size());
  std::vector<BuiltNames> names(ignored->begin(), ignored->end());
  const auto isInTime = [&] { return now() < deadline; };
  const bool isWhole = forEachIndex(ignored->size(), isInTime, [&](size_t index) {
    const Path& candidate = (*ignored)[index];
    const auto status = FileStatus::of(candidate);
    if (!status || !status->isOnSameVolumeAs(*rootStatus)) return;
    measured[index] = FolderMeasurement::measure(
        candidate, deadline, now, [&](const FolderWalk::Entry& entry) { names[index].look(entry); });
    if (!measured[index].isComplete) names[index].missTheRest();
  });
  LargeItems<LeftoverCandidate, &LeftoverCandidate::path> named(minimumBytes), unnamed(minimumBytes);
  for (size_t index = 0; index < measured.size(); ++index) {
    const Path& candidate = (*ignored)[index];
    const bool isNamed = canBeNamed(candidate) && names[index].areAllBuilt();
    (isNamed ? named : unnamed).add(candidate.bytes(), measured[index]);
  }
  const bool isComplete = found.isComplete && isWhole && named.isComplete() && unnamed.isComplete();
  return {std::move(named).largest(limit), !std::move(unnamed).largest(1).empty(), isComplete};
}

std::optional<Path> LeftoverFinder::repositoryAround(const Path& folder, const Path& home,
                                                     const GitQuerying& git) {
  const auto repository = resolved(git.topLevel(folder));
  const bool isOfHome = repository && repository->holds(resolved(home).value_or(home.standardized()));
  return isOfHome ? std::nullopt : repository;
}

LeftoverFinder::EntryDecision LeftoverFinder::entryDecision(const Path& entry) {
  const auto status = FileStatus::of(entry);
  const EntryDecision decision = decisionByName(entry.name());
  const bool isSkipped =
      !status || !status->isFolder() || decision == EntryDecision::skip || holdsGitEntry(entry);
  return isSkipped ? EntryDecision::skip : decision;
}

LeftoverFinder::Walk LeftoverFinder::walk(const Path& root, const std::function<bool()>& goesOn,
                                          const std::function<bool(const Path&)>& isExcluded) {
  Walk result;
  const std::vector<Path> foreign = foreignFoldersBelow(root);
  const auto isLeftOut = [&](const Path& folder) {
    return std::ranges::find(foreign, folder) != foreign.end() || isExcluded(folder);
  };
  InnermostFolders innermost;
  std::vector<Path> level = {root};
  for (int depth = 0; depth <= deepestListed; ++depth) {
    std::vector<Listing> listings(level.size());
    const bool isWhole = forEachIndex(level.size(), goesOn, [&](size_t index) {
      listings[index] = listFolder(level[index], depth, innermost, isLeftOut);
    });
    level.clear();
    for (Listing& listing : listings) {
      std::ranges::move(listing.candidates, std::back_inserter(result.candidates));
      std::ranges::move(listing.toBeListed, std::back_inserter(level));
    }
    if (!isWhole) return result;
  }
  result.isComplete = true;
  return result;
}

std::optional<std::vector<Path>> LeftoverFinder::ignoredCandidates(const std::vector<Path>& candidates,
                                                                   const Path& root, const GitQuerying& git) {
  // People keep a folder out of git by ignoring all that is in it. Then a folder of any name is ignored
  // there, which shows in what such a folder would hold.
  const auto madeUpBeside = [](const Path& candidate) {
    return candidate.parent() / madeUpName / madeUpName;
  };
  std::set<Path> question = {root};
  for (const Path& candidate : candidates) {
    question.insert(madeUpBeside(candidate));
    for (Path folder = candidate; question.insert(folder).second;) folder = folder.parent();
  }
  const auto ignored = git.ignoredPaths({question.begin(), question.end()}, root);
  if (!ignored) return std::nullopt;

  std::vector<Path> result;
  if (ignored->contains(root)) return result;
  std::ranges::copy_if(candidates, std::back_inserter(result), [&](const Path& candidate) {
    Path folder = candidate.parent();
    while (root.strictlyHolds(folder) && !ignored->contains(folder)) folder = folder.parent();
    return folder == root && ignored->contains(candidate) && !ignored->contains(madeUpBeside(candidate));
  });
  return result;
}
