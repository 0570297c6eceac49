#include "AgentSpaceNotice/Probes/SystemGit.h"

#include <algorithm>
#include <map>

#include "foundation/ChildProcess.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Parts.h"

namespace {

/// Ends each name that git prints, since all else may stand in one.
constexpr std::string_view zero("\0", 1);

/// Everything but git's own variables: they would send it to another repository, or make it print more.
///
/// In a partial clone git fetches what it lacks, through programs and from places that the clone names. With
/// no protocol allowed it fails instead. With GIT_NO_LAZY_FETCH it would answer without what it lacks.
std::vector<std::string> environmentForGit() {
  std::vector<std::string> environment = currentEnvironment();
  std::erase_if(environment, [](const std::string& variable) { return variable.starts_with("GIT_"); });
  environment.insert(environment.end(),
                     {"GIT_TERMINAL_PROMPT=0", "GIT_OPTIONAL_LOCKS=0", "GIT_ALLOW_PROTOCOL="});
  return environment;
}

/// Whether git could find a repository around `folder`. Starting git to hear that there is none would take
/// many times as long.
bool hasRepositoryAround(const Path& folder) {
  const auto real = files::realPath(folder);
  if (!real) return false;
  for (Path at = *real;; at = at.parent()) {
    const auto entry = FileStatus::of(at / ".git");
    if (entry || entry.error().code != ENOENT) return true;
    if (at == at.parent()) return false;
  }
}

/// What git is to call `candidate`, when that lies in `repository`.
std::optional<std::string> nameIn(const Path& repository, const Path& candidate) {
  if (candidate == repository) return ".";
  const auto name = repository.relativeName(candidate);
  if (!name) return std::nullopt;
  // Git would take a ":" at the start for one of its patterns, and answer for another folder.
  return (name->starts_with(':') ? "./" : "") + std::string(*name);
}

/// Arguments that switch off every filter among the settings ("filter.lfs.clean"). Nothing when one has a
/// name that can't be given to git.
std::optional<std::vector<std::string>> withoutFilters(std::string_view settings) {
  std::vector<std::string> arguments;
  for (const std::string_view setting : partsOf(settings, zero)) {
    if (setting.contains('=')) return std::nullopt;
    const std::string filter(setting.substr(0, setting.rfind('.')));
    for (const char* value : {".clean=", ".process=", ".required=false"})
      arguments.insert(arguments.end(), {"-c", filter + value});
  }
  return arguments;
}

/// Whether git was told to take a file for unchanged that is there: it won't say what was done to it.
/// `files` are listed with a letter and a blank before each name.
bool holdsFileOutOfSight(std::string_view files, const Path& repository) {
  return std::ranges::any_of(partsOf(files, zero), [&](std::string_view file) {
    const char mark = file.front();
    const bool isOutOfSight = mark == 'S' || (mark >= 'a' && mark <= 'z');
    return isOutOfSight && FileStatus::of(repository / file.substr(2));
  });
}

/// Whether a repository only ever got its commits from elsewhere, going by what it did, a line each.
bool onlyFetched(std::string_view deeds) {
  return !deeds.empty() && std::ranges::all_of(partsOf(deeds, "\n"), [](std::string_view deed) {
    return deed.starts_with("clone: ") || deed.starts_with("checkout: ");
  });
}

}  // namespace

SystemGit::SystemGit(Path executable, double timeout)
    : executable_(std::move(executable)), timeout_(timeout), environment_(environmentForGit()) {}

std::optional<Path> SystemGit::topLevel(const Path& folder) const {
  if (!hasRepositoryAround(folder)) return std::nullopt;
  const auto answer = run({"-C", folder.bytes(), "rev-parse", "--show-toplevel"});
  if (!answer || answer->status != 0) return std::nullopt;
  const std::string& line = answer->output;
  if (line.size() < 2 || line.back() != '\n') return std::nullopt;
  return Path(line.substr(0, line.size() - 1));
}

std::optional<std::set<Path>> SystemGit::ignoredPaths(const std::vector<Path>& candidates,
                                                      const Path& repository) const {
  std::map<std::string, Path, std::less<>> byName;
  for (const Path& candidate : candidates)
    if (auto name = nameIn(repository.standardized(), candidate.standardized()))
      byName.insert_or_assign(*std::move(name), candidate);
  std::set<Path> ignored;
  if (byName.empty()) return ignored;

  std::string question;
  for (const auto& [name, candidate] : byName) question += name + '\0';
  const auto answer = run({"-C", repository.bytes(), "check-ignore", "--stdin", "-z"}, std::move(question));
  // 1 says that none is ignored.
  if (!answer || (answer->status != 0 && answer->status != 1)) return std::nullopt;

  for (const std::string_view name : partsOf(answer->output, zero))
    if (const auto found = byName.find(name); found != byName.end()) ignored.insert(found->second);
  return ignored;
}

std::optional<bool> SystemGit::holdsOwnWork(const Path& repository) const {
  // Where git can't read a repository it would answer for the one around it.
  if (topLevel(repository) != repository) return std::nullopt;
  // Other working trees live on what this one keeps.
  if (FileStatus::of(repository / ".git/worktrees")) return true;

  // To compare files git runs their filters, and those heed what the repository says. Without them a file
  // that has one counts as changed.
  const auto filters =
      run({"-C", repository.bytes(), "config", "--name-only", "-z", "--get-regexp", "^filter\\..*\\."});
  if (!filters || filters->status > 1) return std::nullopt;
  const auto settings = withoutFilters(filters->output);
  if (!settings) return std::nullopt;
  const auto ask = [&](const std::vector<std::string>& question) -> std::optional<std::string> {
    std::vector<std::string> arguments = *settings;
    arguments.insert(arguments.end(), {"-C", repository.bytes()});
    arguments.insert(arguments.end(), question.begin(), question.end());
    auto answer = run(std::move(arguments));
    if (!answer || answer->status != 0) return std::nullopt;
    return std::move(answer->output);
  };

  const auto changes = ask({"status", "--porcelain", "--untracked-files=normal", "--ignore-submodules=all"});
  if (!changes) return std::nullopt;
  if (!changes->empty()) return true;
  const auto files = ask({"ls-files", "-v", "-z"});
  if (!files) return std::nullopt;
  if (holdsFileOutOfSight(*files, repository)) return true;

  const auto unknownElsewhere = ask({"rev-list", "--max-count=1", "HEAD", "--branches", "--tags",
                                     "--glob=refs/stas[h]", "--not", "--remotes"});
  if (!unknownElsewhere) return std::nullopt;
  if (unknownElsewhere->empty()) return false;
  // A fetched release is often known by its tag alone, and so is work that somebody tagged.
  const std::vector<std::string> beyondTags[] = {
      {"rev-list", "--max-count=1", "--branches", "--glob=refs/stas[h]", "--not", "--remotes"},
      {"rev-list", "--max-count=1", "HEAD", "--not", "--branches", "--remotes", "--tags"},
  };
  for (const auto& question : beyondTags) {
    const auto commits = ask(question);
    if (!commits) return std::nullopt;
    if (!commits->empty()) return true;
  }
  const auto deeds = ask({"log", "--walk-reflogs", "--no-show-signature", "--format=%gs", "HEAD"});
  if (!deeds) return std::nullopt;
  return !onlyFetched(*deeds);
}

std::optional<ChildProcess::Result> SystemGit::run(std::vector<std::string> arguments,
                                                   std::optional<std::string> input) const {
  arguments.insert(arguments.begin(), {"--no-optional-locks", "-c", "core.fsmonitor=false"});
  const auto result = ChildProcess{.program = executable_,
                                   .arguments = std::move(arguments),
                                   .environment = environment_,
                                   .input = std::move(input),
                                   .timeout = timeout_}
                          .run();
  if (!result) return std::nullopt;
  return *result;
}
