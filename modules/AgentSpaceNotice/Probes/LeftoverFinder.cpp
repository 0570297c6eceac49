#include "AgentSpaceNotice/Probes/LeftoverFinder.h"

#include <algorithm>
#include <array>
#include <fcntl.h>

#include "AgentSpaceNotice/Probes/DisplayablePath.h"
#include "AgentSpaceNotice/Probes/LargeItems.h"
#include "foundation/Descriptor.h"
#include "foundation/Files.h"
#include "foundation/FolderNames.h"

namespace {

constexpr std::array<std::string_view, 13> buildOutputNames = {
    ".build", "DerivedData",   "build",       "dist",          "target",      ".next",      ".nuxt",
    ".turbo", ".parcel-cache", "__pycache__", ".pytest_cache", ".mypy_cache", ".ruff_cache"};

constexpr std::array<std::string_view, 9> dependencyFolderNames = {
    "node_modules",     ".venv",         "venv", "Pods", "Carthage", "vendor",
    "bower_components", "site-packages", ".tox"};

/// Folders this far below the searched one are still listed.
constexpr int deepestListed = 3;

/// Seconds of a search that are kept for git and for measuring, and what git needs of them to begin.
constexpr double keptForTheRest = 1.2, neededForGit = 1.0;

/// Whether `folder` is a repository of its own. When in doubt it is.
bool holdsGitEntry(const Path& folder) {
  const auto entry = FileStatus::of(folder / ".git");
  return entry || entry.error().code != ENOENT;
}

std::optional<Path> resolved(const std::optional<Path>& folder) {
  const auto real = folder ? files::realPath(*folder) : std::unexpected(FileError{ENOENT});
  return real ? std::optional(*real) : std::nullopt;
}

}  // namespace

std::optional<Path> LeftoverFinder::searchRoot(const Path& sessionRoot, const Path& workingFolder) const {
  const auto root = resolved(sessionRoot), working = resolved(workingFolder);
  if (!root || !working || !root->holds(*working)) return std::nullopt;
  const auto repository = resolved(git->topLevel(*root));
  if (!repository) return std::nullopt;

  Path searched = *root;
  if (*repository != *root && *working != *root) {
    const auto inner = resolved(git->topLevel(*working));
    if (!inner) return std::nullopt;
    if (*inner != *repository && root->holds(*inner)) searched = *inner;
  }

  if (searched.holds(resolved(home).value_or(home.standardized()))) return std::nullopt;
  const auto status = FileStatus::of(searched);
  if (!status || status->isMountPoint) return std::nullopt;
  return searched;
}

LeftoverSearch LeftoverFinder::search(const Path& folder, Date deadline) const {
  const auto root = resolved(folder);
  const auto rootStatus = root ? FileStatus::of(*root) : std::unexpected(FileError{ENOENT});
  if (!rootStatus) return {};
  Walk found = walk(*root, [&] { return now() < deadline - keptForTheRest; });
  std::erase_if(found.candidates,
                [&](const Path& candidate) { return !isDisplayablePath(*root->relativeName(candidate)); });
  if (found.candidates.empty()) return {.isComplete = found.isComplete};
  if (deadline - now() < neededForGit) return {};
  const auto ignored = ignoredCandidates(found.candidates, *root, *git);
  if (!ignored) return {};

  LargeItems<LeftoverCandidate, &LeftoverCandidate::relativePath> large(minimumBytes);
  for (const Path& candidate : *ignored) {
    if (now() >= deadline) {
      large.stopEarly();
      break;
    }
    const auto status = FileStatus::of(candidate);
    if (!status || !status->isOnSameVolumeAs(*rootStatus)) continue;
    large.add(std::string(*root->relativeName(candidate)),
              FolderMeasurement::measure(candidate, deadline, now));
  }
  const bool isComplete = found.isComplete && large.isComplete();
  return {std::move(large).largest(limit), isComplete};
}

LeftoverFinder::EntryDecision LeftoverFinder::entryDecision(const Path& entry) {
  const auto isOneOf = [name = entry.name()](const auto& names) {
    return std::ranges::find(names, name) != names.end();
  };
  const auto status = FileStatus::of(entry);
  if (!status || !status->isFolder()) return EntryDecision::skip;
  if (entry.name() == ".git" || isOneOf(dependencyFolderNames) || holdsGitEntry(entry))
    return EntryDecision::skip;
  return isOneOf(buildOutputNames) ? EntryDecision::candidate : EntryDecision::descend;
}

LeftoverFinder::Walk LeftoverFinder::walk(const Path& root, const std::function<bool()>& goesOn) {
  Walk result;
  std::vector<Path> level = {root};
  for (int depth = 0; depth <= deepestListed; ++depth) {
    std::vector<Path> nextLevel;
    for (const Path& folder : level) {
      if (!goesOn()) return result;
      const auto opened = Descriptor::open(folder, O_RDONLY | O_DIRECTORY | O_NOFOLLOW);
      const auto names = opened ? FolderNames::ofFoldersIn(opened->get()) : std::unexpected(opened.error());
      if (!names) continue;
      for (const char* name : *names) {
        Path entry = folder / name;
        const EntryDecision decision = entryDecision(entry);
        if (decision == EntryDecision::candidate) result.candidates.push_back(std::move(entry));
        if (decision == EntryDecision::descend) nextLevel.push_back(std::move(entry));
      }
    }
    level = std::move(nextLevel);
  }
  result.isComplete = true;
  return result;
}

std::optional<std::vector<Path>> LeftoverFinder::ignoredCandidates(const std::vector<Path>& candidates,
                                                                   const Path& root, const GitQuerying& git) {
  std::set<Path> question = {root};
  for (const Path& candidate : candidates)
    for (Path folder = candidate; question.insert(folder).second;) folder = folder.parent();
  const auto ignored = git.ignoredPaths({question.begin(), question.end()}, root);
  if (!ignored) return std::nullopt;

  std::vector<Path> result;
  if (ignored->contains(root)) return result;
  std::ranges::copy_if(candidates, std::back_inserter(result), [&](const Path& candidate) {
    Path folder = candidate.parent();
    while (root.strictlyHolds(folder) && !ignored->contains(folder)) folder = folder.parent();
    return folder == root && ignored->contains(candidate);
  });
  return result;
}
