#include "AgentSpaceNotice/Probes/SystemGit.h"

#include <algorithm>
#include <map>

#include "AgentSpaceNotice/Probes/HeadLog.h"
#include "AgentSpaceNotice/Probes/RepositoryPlaces.h"
#include "foundation/ChildProcess.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Parts.h"
#include "foundation/ToolFolders.h"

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
/// none would take many times as long.
std::optional<Path> repositoryAround(const Path& folder) {
  const auto real = files::realPath(folder);
  if (!real) return std::nullopt;
  for (Path at = *real;; at = at.parent()) {
    const auto entry = FileStatus::of(at / ".git");
    if (entry || entry.error().code != ENOENT) return at;
    if (at == at.parent()) return std::nullopt;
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

/// Whether a repository got its commits from a folder or file on this machine that isn't there any more. Then
/// they may exist nowhere else.
bool isGone(std::string_view origin, const Path& repository) {
  const auto byAddress = Path::fromFileUrl(origin);
  // "host:folder" and "https://host/folder" lie elsewhere.
  if (!byAddress && origin.substr(0, origin.find('/')).contains(':')) return false;
  const Path place = byAddress                 ? *byAddress
                     : origin.starts_with('/') ? Path(std::string(origin))
                                               : repository / origin;
  return !itemExists(place);
}

/// What a repository's settings say that matters here.
struct RepositorySettings {
  std::vector<std::string> withoutFilters;  ///< Arguments that switch off each filter ("filter.lfs.clean").
  bool hasLostOrigin = false;

  /// Nothing when a filter has a name that can't be given to git. In `text` each name is followed by a line
  /// break and its value.
  static std::optional<RepositorySettings> of(const Path& repository, std::string_view text) {
    RepositorySettings settings;
    for (const std::string_view setting : partsOf(text, zero)) {
      const std::string_view name = setting.substr(0, setting.find('\n'));
      const std::string_view value = setting.substr(std::min(name.size() + 1, setting.size()));
      if (name.starts_with("remote.")) {
        settings.hasLostOrigin |= isGone(value, repository);
        continue;
      }
      if (name.contains('=')) return std::nullopt;
      const std::string filter(name.substr(0, name.rfind('.')));
      for (const char* none : {".clean=", ".process=", ".required=false"})
        settings.withoutFilters.insert(settings.withoutFilters.end(), {"-c", filter + none});
    }
    return settings;
  }
};

/// Whether a file or folder that git ignores is one that building leaves behind.
bool isLeftByBuilding(std::string_view place) {
  if (place.ends_with('/')) place.remove_suffix(1);
  const std::string_view name = place.substr(place.rfind('/') + 1);
  return name.ends_with(".o") || name.ends_with(".pyc") || isMadeByTools(name);
}

/// Whether a working tree holds changes, new files, or ignored ones that somebody put there. `changes` are
/// listed with two letters and a blank before each name.
bool holdsOwnFiles(std::string_view changes) {
  return std::ranges::any_of(partsOf(changes, zero), [](std::string_view change) {
    return !change.starts_with("!! ") || !isLeftByBuilding(change.substr(3));
  });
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

/// Whether a new repository may hold something of this name before anybody's work, such as "LICENSE.md",
/// "CODEOWNERS" or ".github": people let the server write it or begin with a template, and copy their project
/// beside it.
bool comesWithNewRepository(std::string_view name) {
  const auto isCapital = [](char letter) { return letter >= 'A' && letter <= 'Z'; };
  return std::ranges::all_of(name.substr(0, name.find('.')), isCapital);
}

}  // namespace

SystemGit::SystemGit(Path executable, double timeout)
    : executable_(std::move(executable)), timeout_(timeout), environment_(environmentForGit()) {}

std::optional<Path> SystemGit::topLevel(const Path& folder) const {
  const auto repository = repositoryAround(folder);
  if (!repository || !isReadable(*repository)) return std::nullopt;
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
  if (!isReadable(repository)) return std::nullopt;
  const auto places = run({"-C", repository.bytes(), "rev-parse", "--show-toplevel", "--absolute-git-dir"});
  // Where git can't read a repository it would answer for the one around it.
  const std::string top = repository.bytes() + '\n';
  if (!places || places->status != 0 || !places->output.starts_with(top)) return std::nullopt;
  // Other working trees live on what this one keeps. "git annex" keeps the content of files beside the
  // commits.
  const Path own(places->output.substr(top.size(), places->output.size() - top.size() - 1));
  if (FileStatus::of(own / "worktrees") || FileStatus::of(own / "annex")) return true;

  // To compare files git runs their filters, and those heed what the repository says. Without them a file
  // that has one counts as changed.
  const auto found =
      run({"-C", repository.bytes(), "config", "-z", "--get-regexp", "^(filter\\..*\\.|remote\\..*\\.url$)"});
  if (!found || found->status > 1) return std::nullopt;
  const auto settings = RepositorySettings::of(repository, found->output);
  if (!settings) return std::nullopt;
  if (settings->hasLostOrigin) return true;
  const auto ask = [&](const std::vector<std::string>& question) -> std::optional<std::string> {
    std::vector<std::string> arguments = settings->withoutFilters;
    arguments.insert(arguments.end(), {"-C", repository.bytes()});
    arguments.insert(arguments.end(), question.begin(), question.end());
    auto answer = run(std::move(arguments));
    if (!answer || answer->status != 0) return std::nullopt;
    return std::move(answer->output);
  };

  const auto changes = ask({"status", "--porcelain", "-z", "--untracked-files=normal", "--ignored=matching",
                            "--ignore-submodules=all"});
  if (!changes) return std::nullopt;
  if (holdsOwnFiles(*changes)) return true;
  const auto files = ask({"ls-files", "-v", "-z"});
  if (!files) return std::nullopt;
  if (holdsFileOutOfSight(*files, repository)) return true;

  // Who commits to a dependency does so on no branch, and leaves it behind at the next checkout.
  const auto unknownElsewhere =
      ask({"rev-list", "--max-count=1", "HEAD", "--all", "--reflog", "--not", "--remotes"});
  if (!unknownElsewhere) return std::nullopt;
  if (unknownElsewhere->empty()) return false;
  // A fetched release is often known by its tag alone, and so is work that somebody tagged.
  const std::vector<std::string> beyondTags[] = {
      {"rev-list", "--max-count=1", "--exclude=refs/tags/*", "--glob=refs/*", "--not", "--remotes"},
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

bool SystemGit::hadWorkIn(const Path& folder, const Arrival& before) const {
  const auto top = repositoryAround(folder);
  if (!top) return false;
  const auto commit = commitAt(before, repositoryBehind(*top / ".git").value_or(*top / ".git"));
  if (!commit) return false;
  const auto names = run({"-C", folder.bytes(), "ls-tree", "--name-only", "-z", *commit});
  return names && names->status == 0
         && !std::ranges::all_of(partsOf(names->output, zero), comesWithNewRepository);
}

bool SystemGit::keepsCopiesOf(const std::vector<Path>& files) const {
  std::map<Path, std::string> byRepository;
  for (const Path& file : files) {
    const auto repository = repositoryAround(file.parent());
    if (!repository || file.bytes().contains('\n')) return false;
    byRepository[*repository] += file.bytes() + '\n';
  }
  return std::ranges::all_of(byRepository, [&](const auto& each) {
    const auto& [repository, names] = each;
    // What git only remembers, as after a file was added by mistake, it forgets one day.
    const auto kept = run({"-C", repository.bytes(), "ls-files", "--stage", "-z"});
    const auto asked = run({"-C", repository.bytes(), "hash-object", "--no-filters", "--stdin-paths"}, names);
    if (!kept || kept->status != 0 || !asked || asked->status != 0) return false;
    std::set<std::string_view> contents;
    for (const std::string_view line : partsOf(kept->output, zero))
      if (const auto words = partsOf(line, " "); words.size() > 1) contents.insert(words[1]);
    return std::ranges::all_of(partsOf(asked->output, "\n"),
                               [&](std::string_view content) { return contents.contains(content); });
  });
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
