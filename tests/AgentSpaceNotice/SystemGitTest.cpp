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

TEST(SystemGit, RunsNoProgramThatARepositoryNames) {
  const TestRepository repository;
  repository.ignore("build");
  repository.track(".gitignore");
  const Path program =
      repository.write(".git/spy", "#!/bin/sh\ntouch '" + (repository / "ran").bytes() + "'");
  fs::permissions(program.bytes(), fs::perms::owner_all);
  git(repository.path(), {"config", "core.fsmonitor", program.bytes()});
  EXPECT_TRUE(realGit().topLevel(repository.path()));
  EXPECT_TRUE(realGit().ignoredPaths({repository / "build"}, repository.path()));
  EXPECT_FALSE(fs::exists((repository / "ran").bytes()));
}

TEST(SystemGit, FetchesNothingThatAPartialCloneLacks) {
  const TestRepository origin;
  origin.ignore("build");
  origin.track(".gitignore");
  git(origin.path(), {"commit", "-q", "-m", "first"});
  git(origin.path(), {"config", "uploadpack.allowFilter", "true"});
  const TestFolder folder;
  const Path clone = folder / "clone";
  git(folder.path(),
      {"clone", "-q", "--filter=blob:none", "--no-checkout", origin.path().fileUrl(), clone.bytes()});
  // The patterns are known by name only, so git wants to fetch them, by the program that the clone names.
  git(clone, {"read-tree", "HEAD"});
  git(clone, {"update-index", "--skip-worktree", ".gitignore"});
  const Path program = folder.write("spy", "#!/bin/sh\ntouch '" + (folder / "ran").bytes() + "'");
  fs::permissions(program.bytes(), fs::perms::owner_all);
  git(clone, {"config", "remote.origin.uploadPack", program.bytes()});
  folder.makeFolder("clone/build");

  EXPECT_EQ(realGit().topLevel(clone), clone);
  EXPECT_EQ(realGit().ignoredPaths({clone / "build"}, clone), std::nullopt);
  EXPECT_FALSE(fs::exists((folder / "ran").bytes()));

  // For an origin without a protocol, git runs "git remote-".
  git(clone, {"config", "remote.origin.url", "::x"});
  git(clone, {"config", "alias.remote-", "!" + program.bytes()});
  EXPECT_EQ(realGit().ignoredPaths({clone / "build"}, clone), std::nullopt);
  EXPECT_FALSE(fs::exists((folder / "ran").bytes()));
}

TEST(SystemGit, TakesNoFolderOfACloneForARepository) {
  const TestRepository repository;
  repository.ignore("build");
  git(repository.path(), {"init", "-q", "--bare", "part"});
  git(repository / "part", {"config", "core.bare", "false"});
  git(repository / "part", {"config", "core.worktree", "/"});
  const Path build = repository.makeFolder("part/build");
  EXPECT_EQ(realGit().topLevel(repository / "part"), repository.path());
  EXPECT_THAT(realGit().ignoredPaths({build}, repository / "part"), Optional(UnorderedElementsAre(build)));
}

TEST(SystemGit, IsNotLedAstrayByVariablesMeantForAnotherGit) {
  const TestFolder folder;
  setenv("GIT_DIR", "/elsewhere", 1);
  setenv("GIT_TERMINAL_PROMPT", "1", 1);
  setenv("git_dir", "\xFF stays", 1);
  const auto answer = fakeGit(folder, "env").topLevel(folder.path());
  for (const char* name : {"GIT_DIR", "GIT_TERMINAL_PROMPT", "git_dir"}) unsetenv(name);
  ASSERT_TRUE(answer);
  const std::string environment = '\n' + answer->bytes() + '\n';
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
