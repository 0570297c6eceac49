#include <cstdlib>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/stat.h>

#include "AgentSpaceNotice/Probes/SystemGit.h"
#include "testsupport/TestRepository.h"

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Not;
using testing::Optional;
using testing::UnorderedElementsAre;

namespace {

SystemGit realGit() {
  return {Path("/usr/bin/git"), 60};
}

/// Stands for git and does as `script` says. Makes the folder look like a repository: elsewhere nothing is
/// asked.
SystemGit fakeGit(const TestFolder& folder, const std::string& script, double timeout = 60) {
  folder.makeFolder(".git");
  const Path program = folder.write("git", "#!/bin/sh\n" + script);
  fs::permissions(program.bytes(), fs::perms::owner_all);
  return {program, timeout};
}

}  // namespace

TEST(SystemGit, FindsTheTopOfEveryKindOfRepository) {
  const TestRepository repository;
  const TestFolder other;
  const Path top = repository.path();
  repository.makeFolder("a/b");
  git(top, {"commit", "-q", "--allow-empty", "-m", "first"});
  git(top, {"worktree", "add", "-q", (other / "linked").bytes()});
  other.makeFolder("linked/inner");
  git(other.path(), {"init", "-q", "--bare", "bare"});
  git(other.path(), {"init", "-q", "of another"});
  git(other / "of another", {"config", "core.worktree", top.bytes()});
  const std::string oddName = "-C \"it's\"\nodd \xFF ";
  other.makeFolder(oddName);
  git(other / oddName, {"init", "-q"});
  fs::create_directory_symlink((top / "a").bytes(), (other / "link").bytes());

  const struct {
    Path folder;
    std::optional<Path> top;
  } cases[] = {
      {top, top},
      {top / "a/b", top},
      {other / "link", top},
      {other / "linked/inner", other / "linked"},
      {other / oddName, other / oddName},
      {other / "bare", std::nullopt},
      {other / "of another", std::nullopt},
      {top / ".git", std::nullopt},
      {other.path(), std::nullopt},
      {other / "missing", std::nullopt},
  };
  for (const auto& each : cases) EXPECT_EQ(realGit().topLevel(each.folder), each.top) << each.folder.bytes();
}

TEST(SystemGit, AnswersForTheFoldersThatWereAskedWhateverTheirNames) {
  const TestRepository repository;
  repository.ignore("/build");
  repository.ignore("odd/");
  const auto in = [&](const char* name) { return repository.makeFolder(name); };
  // Git knows patterns that begin with ":": ":/build" would be the build folder at the top.
  const std::vector<Path> ignored = {in("build"),   in("a\nb/odd"),     in("-z/odd"), in("\xFF/odd"),
                                     in(":!x/odd"), in("\"it's\"/odd"), in("*/odd")};
  std::vector<Path> candidates = ignored;
  for (const char* name : {":/build", "src", "src/build"}) candidates.push_back(in(name));
  candidates.push_back(repository.path());
  candidates.push_back(Path(repository.path().bytes() + " elsewhere/build"));

  EXPECT_THAT(realGit().ignoredPaths(candidates, repository.path()),
              Optional(testing::UnorderedElementsAreArray(ignored)));
  EXPECT_THAT(realGit().ignoredPaths({in("src")}, repository.path()), Optional(UnorderedElementsAre()));
}

TEST(SystemGit, SaysThatARepositoryOrTheFolderAroundItIsIgnored) {
  const TestRepository repository;
  repository.ignore("out");
  const Path inner = repository.makeFolder("out/inner");
  EXPECT_THAT(realGit().ignoredPaths({inner}, inner), Optional(UnorderedElementsAre(inner)));
}

TEST(SystemGit, TakesNothingForIgnoredThatHoldsTrackedFiles) {
  const TestRepository repository;
  repository.ignore("build*");
  for (const char* file : {"a/build/kept", "build-1/kept", ":x/build/kept"}) {
    repository.write(file);
    repository.track(std::string("./") + file);
  }
  git(repository.path(),
      {"update-index", "--add", "--cacheinfo", "160000,0123456789012345678901234567890123456789,module"});
  const auto in = [&](const char* name) { return repository.makeFolder(name); };
  const Path ignored = in("build"), other = in("a/build-2");
  EXPECT_THAT(realGit().ignoredPaths(
                  {ignored, other, in("a/build"), in("build-1"), in(":x/build"), in("module/build"), in("a")},
                  repository.path()),
              Optional(UnorderedElementsAre(ignored, other)));
  repository.ignore("*");
  EXPECT_THAT(realGit().ignoredPaths({repository.path()}, repository.path()),
              Optional(UnorderedElementsAre()));
}

/// Whoever clones or unpacks a repository runs nothing of its author's.
TEST(SystemGit, RunsNoProgramThatARepositoryNames) {
  const TestFolder folder;
  const Path ran = folder / "ran", program = folder.write("spy", "#!/bin/sh\ntouch '" + ran.bytes() + "'");
  fs::permissions(program.bytes(), fs::perms::owner_all);
  const auto makeRepository = [&](const char* name) {
    git(folder.path(), {"init", "-q", name});
    folder.write(std::string(name) + "/.gitignore", "build\n");
    folder.makeFolder(std::string(name) + "/build");
    git(folder / name, {"add", "."});
    git(folder / name, {"commit", "-q", "-m", "first"});
    return folder / name;
  };
  const auto ask = [&](const Path& repository, const Path& part) {
    realGit().topLevel(part);
    realGit().ignoredPaths({repository / "build", part / "build"}, part);
    return fs::exists(ran.bytes());
  };

  const Path watched = makeRepository("watched");
  git(watched, {"config", "core.fsmonitor", program.bytes()});
  EXPECT_FALSE(ask(watched, watched));

  // A folder of a clone may look like what git keeps in ".git".
  const Path clone = makeRepository("clone"), part = clone / "part";
  git(clone, {"init", "-q", "--bare", "part"});
  for (const char* setting : {"core.fsmonitor", "core.sshCommand", "core.alternateRefsCommand"})
    git(part, {"config", setting, program.bytes()});
  git(part, {"config", "core.bare", "false"});
  git(part, {"config", "core.worktree", "/"});
  EXPECT_FALSE(ask(clone, part));
  EXPECT_EQ(realGit().topLevel(part), clone);
  EXPECT_THAT(realGit().ignoredPaths({clone / "build"}, part),
              Optional(UnorderedElementsAre(clone / "build")));
  // With an empty one beside it, git would take it for a repository.
  folder.makeFolder("clone/part/.git");
  EXPECT_FALSE(ask(clone, part));
  EXPECT_EQ(realGit().topLevel(part), std::nullopt);

  // What a partial clone lacks is fetched by programs that it names. For an address without a protocol, git
  // runs "git remote-".
  const Path partial = makeRepository("partial");
  for (const char* name : {"spare", "spare/deep"}) folder.write("partial/" + std::string(name) + "/file");
  git(partial, {"add", "."});
  git(partial, {"commit", "-q", "-m", "second"});
  git(partial, {"sparse-checkout", "set", "--sparse-index", "src"});
  // Newer versions look into such a file before, and note in the repository what they found there.
  git(partial, {"bundle", "create", "-q", "bundle", "--all"});
  git(partial, {"config", "fetch.bundleURI", "bundle"});
  fs::copy(program.bytes(), (partial / ".git/hooks/reference-transaction").bytes());
  fs::remove_all((partial / ".git/objects").bytes());
  folder.makeFolder("partial/.git/objects");
  git(partial, {"config", "core.repositoryFormatVersion", "1"});
  git(partial, {"config", "extensions.partialClone", "origin"});
  git(partial, {"config", "remote.origin.uploadPack", program.bytes()});
  git(partial, {"config", "alias.remote-", "!" + program.bytes()});
  for (const char* address : {"file:///", "::x"}) {
    git(partial, {"config", "remote.origin.url", address});
    EXPECT_FALSE(ask(partial, partial)) << address;
  }
}

TEST(SystemGit, IsNotLedAstrayByVariablesMeantForAnotherGit) {
  const TestFolder folder;
  setenv("GIT_DIR", "/elsewhere", 1);
  setenv("GIT_TERMINAL_PROMPT", "1", 1);
  setenv("git_dir", "\xFF stays", 1);
  fakeGit(folder, "env > \"$(dirname \"$0\")/variables\"").topLevel(folder.path());
  for (const char* name : {"GIT_DIR", "GIT_TERMINAL_PROMPT", "git_dir"}) unsetenv(name);
  const std::string environment = '\n' + contentOf(folder / "variables");
  EXPECT_THAT(environment, Not(HasSubstr("\nGIT_DIR=")));
  for (const char* kept :
       {"GIT_TERMINAL_PROMPT=0", "GIT_OPTIONAL_LOCKS=0", "git_dir=\xFF stays", "LC_ALL=C.UTF-8"})
    EXPECT_THAT(environment, HasSubstr('\n' + std::string(kept) + '\n'));
}

TEST(SystemGit, GivesNoAnswerWhenItsProgramGivesNone) {
  const TestFolder folder;
  const std::vector<Path> candidates = {folder / "build"};
  for (const char* script :
       {"sleep 60", "trap '' TERM; while :; do sleep 0.01; done", "yes", "sleep 60 & echo /"}) {
    const SystemGit program = fakeGit(folder, script, 0.1);
    EXPECT_EQ(program.topLevel(folder.path()), std::nullopt) << script;
    EXPECT_EQ(program.ignoredPaths(candidates, folder.path()), std::nullopt) << script;
  }
  for (const char* script : {"printf /", "echo", "echo /; exit 1"})
    EXPECT_EQ(fakeGit(folder, script).topLevel(folder.path()), std::nullopt) << script;
  EXPECT_EQ(fakeGit(folder, "cat; exit 128").ignoredPaths(candidates, folder.path()), std::nullopt);
  const SystemGit missing(folder / "missing", 60);
  EXPECT_EQ(missing.topLevel(folder.path()), std::nullopt);
  EXPECT_EQ(missing.ignoredPaths(candidates, folder.path()), std::nullopt);
  // Nothing to ask is an answer without any program.
  EXPECT_THAT(missing.ignoredPaths({Path("/elsewhere")}, folder.path()), Optional(UnorderedElementsAre()));
}
