#include "AgentSpaceNotice/Probes/SystemGit.h"

#include <algorithm>
#include <map>

#include "AgentSpaceNotice/Probes/ProbeClock.h"
#include "foundation/ChildProcess.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Parts.h"
#include "foundation/Uuid.h"

namespace {

/// Ends each name that git prints, since all else may stand in one.
constexpr std::string_view zero("\0", 1);

/// Everything but git's own variables: they would send it to another repository, or make it print more.
///
/// In a partial clone git fetches what it lacks, through programs and from places that the clone names. With
/// no protocol allowed it fails instead. With GIT_NO_LAZY_FETCH it would answer without what it lacks. An
/// empty list allows the protocol without a name, and a repository may have a program for any name that it
/// can guess.
std::vector<std::string> environmentForGit() {
  std::vector<std::string> environment = currentEnvironment();
  std::erase_if(environment, [](const std::string& variable) { return variable.starts_with("GIT_"); });
  environment.insert(environment.end(), {"GIT_TERMINAL_PROMPT=0", "GIT_OPTIONAL_LOCKS=0",
                                         "GIT_ALLOW_PROTOCOL=none-" + Uuid::random().text()});
  return environment;
}

/// Whether git would come to an end with what it reads first. It would wait for a named pipe, and take as
/// much memory as a file is large.
bool isReadable(const Path& repository) {
  constexpr std::string_view readFirst[] = {".git/HEAD", ".git/config", ".git/info/exclude", ".gitignore"};
  return std::ranges::none_of(readFirst, [&](std::string_view name) {
    const auto file = FileStatus::of(repository / name);
    return file
           && (file->kind == FileStatus::Kind::other
               || static_cast<std::uint64_t>(file->size) > files::largestOwnFile);
  });
}

/// The top folder of the repository that git would find around `folder`. Starting git to hear that there is
/// none would take many times as long, and git is run nowhere else: a clone may hold folders that look like
/// git's own, with settings that name programs.
std::optional<Path> repositoryAround(const Path& folder) {
  const auto real = files::realPath(folder);
  if (!real) return std::nullopt;
  for (Path at = *real; at.name() != ".git"; at = at.parent()) {
    const auto entry = FileStatus::of(at / ".git");
    if (entry || entry.error().code != ENOENT) return at;
    if (at == at.parent()) break;
  }
  return std::nullopt;
}

/// Whether git tracks the item, something in it or a repository around it. `tracked` is in the order of
/// bytes.
bool isTracked(std::string_view name, const std::vector<std::string_view>& tracked) {
  if (name == ".") return !tracked.empty();
  const std::string inside = std::string(name) + '/';
  const auto first = std::ranges::lower_bound(tracked, inside);
  if (first != tracked.end() && first->starts_with(inside)) return true;
  for (size_t slash = inside.find('/'); slash != inside.npos; slash = inside.find('/', slash + 1))
    if (std::ranges::binary_search(tracked, std::string_view(inside).substr(0, slash))) return true;
  return false;
}

/// What git is to call `candidate`, when that lies in `repository`.
std::optional<std::string> nameIn(const Path& repository, const Path& candidate) {
  if (candidate == repository) return ".";
  const auto name = repository.relativeName(candidate);
  if (!name) return std::nullopt;
  // Git would take a ":" at the start for one of its patterns, and answer for another folder.
  return (name->starts_with(':') ? "./" : "") + std::string(*name);
}

}  // namespace

SystemGit::SystemGit(Path executable, double timeout)
    : executable_(std::move(executable)), timeout_(timeout), environment_(environmentForGit()) {}

std::optional<Path> SystemGit::topLevel(const Path& folder) const {
  const auto repository = repositoryAround(folder);
  if (!repository || !isReadable(*repository)) return std::nullopt;
  const auto answer = run({"-C", repository->bytes(), "rev-parse", "--show-toplevel"}, timeout_);
  // Its settings may say that it's about another folder. Git would answer for that one.
  const bool isTop = answer && answer->status == 0 && answer->output == repository->bytes() + '\n';
  return isTop ? repository : std::nullopt;
}

std::optional<std::set<Path>> SystemGit::ignoredPaths(const std::vector<Path>& candidates,
                                                      const Path& repository) const {
  const auto top = repositoryAround(repository);
  if (!top) return std::nullopt;
  std::map<std::string, Path, std::less<>> byName;
  for (const Path& candidate : candidates)
    if (auto name = nameIn(*top, candidate.standardized()))
      byName.insert_or_assign(*std::move(name), candidate);
  std::set<Path> ignored;
  if (byName.empty()) return ignored;

  const ProbeClock now = steadyClock();
  const Date deadline = now() + timeout_;
  std::string question;
  for (const auto& [name, candidate] : byName) question += name + '\0';
  const auto answer =
      run({"-C", top->bytes(), "check-ignore", "--no-index", "--stdin", "-z"}, timeout_, std::move(question));
  // 1 says that none is ignored.
  if (!answer || (answer->status != 0 && answer->status != 1)) return std::nullopt;
  const auto names = partsOf(answer->output, zero);
  if (names.empty()) return ignored;

  // What git tracks it doesn't ignore. Asked for that, too, "check-ignore" would go through all that it
  // tracks for each name.
  const auto list = run({"-C", top->bytes(), "ls-files", "-z"}, deadline - now());
  if (!list || list->status != 0) return std::nullopt;
  const auto tracked = partsOf(list->output, zero);
  for (const std::string_view name : names)
    if (const auto found = byName.find(name);
        found != byName.end() && !isTracked(name.substr(name.starts_with("./") ? 2 : 0), tracked))
      ignored.insert(found->second);
  return ignored;
}

std::optional<ChildProcess::Result> SystemGit::run(std::vector<std::string> arguments, double seconds,
                                                   std::optional<std::string> input) const {
  // Before git fetches it reads a file that the repository names, whatever protocols it may use, notes what
  // it found there, and runs a hook for that.
  arguments.insert(arguments.begin(), {"--no-optional-locks", "--no-pager", "-c", "core.fsmonitor=false",
                                       "-c", "safe.bareRepository=explicit", "-c", "fetch.bundleURI=", "-c",
                                       "core.hooksPath=/dev/null"});
  const auto result = ChildProcess{.program = executable_,
                                   .arguments = std::move(arguments),
                                   .environment = environment_,
                                   .input = std::move(input),
                                   .timeout = seconds}
                          .run();
  if (!result) return std::nullopt;
  return *result;
}
