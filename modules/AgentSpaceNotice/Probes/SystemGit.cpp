#include "AgentSpaceNotice/Probes/SystemGit.h"

#include <map>

#include "foundation/ChildProcess.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"

namespace {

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

/// Whether any of the settings, each in a line with its scope, is that of the repository itself.
bool namesFilterOfItsOwn(std::string_view settings) {
  const auto holds = [&](std::string_view scope) {
    return settings.starts_with(scope) || settings.contains("\n" + std::string(scope));
  };
  return holds("local\t") || holds("worktree\t");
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

  const std::string_view names = answer->output;
  for (size_t start = 0; start < names.size();) {
    const size_t end = std::min(names.find('\0', start), names.size());
    const auto found = byName.find(names.substr(start, end - start));
    if (found != byName.end()) ignored.insert(found->second);
    start = end + 1;
  }
  return ignored;
}

std::optional<bool> SystemGit::holdsOwnWork(const Path& repository) const {
  // Where git can't read a repository it would answer for the one around it.
  if (topLevel(repository) != repository) return std::nullopt;
  // To compare files git runs their filters, which are programs that this repository may name.
  const auto filters =
      run({"-C", repository.bytes(), "config", "--show-scope", "--get-regexp", "^filter\\."});
  if (!filters || filters->status > 1 || namesFilterOfItsOwn(filters->output)) return std::nullopt;

  const std::vector<std::string> questions[] = {
      {"status", "--porcelain", "--untracked-files=normal", "--ignore-submodules=all"},
      {"rev-list", "--max-count=1", "--branches", "--glob=refs/stas[h]", "--not", "--remotes"},
      // A fetched release is often known by its tag alone.
      {"rev-list", "--max-count=1", "HEAD", "--not", "--branches", "--remotes", "--tags"},
  };
  for (const auto& question : questions) {
    std::vector<std::string> arguments = {"-C", repository.bytes()};
    arguments.insert(arguments.end(), question.begin(), question.end());
    const auto answer = run(std::move(arguments));
    if (!answer || answer->status != 0) return std::nullopt;
    if (!answer->output.empty()) return true;
  }
  return false;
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
