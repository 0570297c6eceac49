#include <filesystem>
#include <gmock/gmock.h>
#include <mutex>
#include <sys/mount.h>

#include "AgentSpaceNotice/Probes/LeftoverFinder.h"
#include "AgentSpaceNotice/Probes/SystemGit.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestRepository.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr std::int64_t kilobyte = 1024;
constexpr Date start = {800'000'000}, deadline = start + 2;

/// The real git, which takes as long as a test says.
struct SlowGit : SystemGit {
  SlowGit() : SystemGit(Path("/usr/bin/git"), 60) {}

  std::optional<std::set<Path>> ignoredPaths(const std::vector<Path>& candidates,
                                             const Path& repository) const override {
    ++questions;
    now.seconds += seconds;
    return SystemGit::ignoredPaths(candidates, repository);
  }

  double seconds = 0;
  mutable int questions = 0;
  mutable Date now = start;
};

}  // namespace

class LeftoverFinderTest : public testing::Test {
 protected:
  void writeBytes(const std::string& name, std::int64_t size) {
    repository_.write(name, compiled(static_cast<size_t>(size)));
  }

  /// What is found in `folder`, by the names that it has there.
  std::vector<std::string> found(const Path& folder) {
    std::vector<std::string> names;
    const LeftoverSearch search = finder_.search(folder, deadline);
    EXPECT_TRUE(search.isComplete);
    for (const LeftoverCandidate& candidate : search.candidates)
      names.emplace_back(folder.relativeName(Path(candidate.path)).value_or(candidate.path));
    return names;
  }

  TestRepository repository_;
  TestFolder home_;
  const std::shared_ptr<SlowGit> git_ = std::make_shared<SlowGit>();
  LeftoverFinder finder_ = {
      .git = git_, .home = home_.path(), .minimumBytes = 100 * kilobyte, .limit = 100, .now = [this] {
        const std::lock_guard lock(clockMutex_);
        git_->now.seconds += secondsPerReading_;
        return git_->now;
      }};
  std::mutex clockMutex_;
  double secondsPerReading_ = 0;
};

TEST_F(LeftoverFinderTest, NeverSearchesAboveTheSessionOrWhereItWouldSearchEverything) {
  const Path top = repository_.path();
  for (const char* folder : {"app/inner/src", "other"}) repository_.makeFolder(folder);
  git(top / "app/inner", {"init", "-q"});
  const TestFolder plain;
  fs::create_directory_symlink((top / "app").bytes(), (plain / "link").bytes());
  home_.makeFolder("work");
  git(home_.path(), {"init", "-q"});
  git(home_.path(), {"init", "-q", "own"});

  const struct {
    const char* name;
    Path sessionRoot, workingFolder;
    std::optional<Path> searched;
  } cases[] = {
      {"a repository", top, top / "other", top},
      {"a part of a repository", top / "app", top / "app", top / "app"},
      {"a repository inside of that part", top / "app", top / "app/inner/src", top / "app/inner"},
      {"a repository inside of the session's own", top, top / "app/inner", top},
      {"through a link", plain / "link", top / "app", top / "app"},
      {"works elsewhere", top / "app", top / "other", std::nullopt},
      {"no repository", plain.path(), plain.path(), std::nullopt},
      {"gone", top / "missing", top / "missing", std::nullopt},
      {"the home folder", home_.path(), home_.path(), std::nullopt},
      {"a repository that holds the home folder", home_ / "work", home_ / "work", std::nullopt},
      {"a repository in that one", home_ / "own", home_ / "own", home_ / "own"},
      {"everything", Path("/"), top, std::nullopt},
  };
  for (const auto& each : cases)
    EXPECT_EQ(finder_.searchRoot(each.sessionRoot, each.workingFolder), each.searched) << each.name;
  finder_.home = top / "other/home";
  EXPECT_EQ(finder_.searchRoot(top, top), std::nullopt) << "a home folder that is gone lies in it";
}

TEST_F(LeftoverFinderTest, NamesOnlyWhatIsIgnoredForItsOwnSake) {
  for (const char* pattern : {"build", "dist", "target", "out"}) repository_.ignore(pattern);
  const std::vector<std::string> wanted = {"a/b/c/build", "build", "empty.build/dist", "\xED\x95\x9C/target",
                                           "-rf/build"};
  std::vector<std::string> folders = {
      "a/b/c/d/build", "node_modules/x/dist", ".venv/build",      "module/build", "mine/build",
      "kept/build",    "out/build",           "two words/build",  "Build",        "build.old",
      "__pycache__",   "own/target",          "ignore\nit/build", "\xFF/build"};
  folders.insert(folders.end(), wanted.begin(), wanted.end());
  for (const std::string& folder : folders) writeBytes(folder + "/main.o", 200 * kilobyte);
  repository_.write("module/.git", "gitdir: elsewhere");
  git(repository_ / "own/target", {"init", "-q"});
  repository_.track("mine/build/main.o");
  repository_.track("kept/build");
  fs::create_directory_symlink("../build", (repository_ / "a/dist").bytes());

  EXPECT_THAT(found(repository_.path()), testing::UnorderedElementsAreArray(wanted));
  EXPECT_THAT(found(repository_ / "out"), IsEmpty()) << "all of the searched folder is ignored";
}

TEST_F(LeftoverFinderTest, PutsTheLargestFirstAndDropsTheRest) {
  repository_.ignore("build");
  for (const char* name : {"d", "b", "c"}) writeBytes(std::string(name) + "/build/main.o", 200 * kilobyte);
  writeBytes("a/build/deep/.main.o", 300 * kilobyte);
  writeBytes("small/build/main.o", 50 * kilobyte);
  repository_.makeFolder("empty/build");
  finder_.limit = 3;
  EXPECT_THAT(found(repository_.path()), ElementsAre("a/build", "b/build", "c/build"));
  finder_.minimumBytes = 0;
  finder_.limit = 100;
  EXPECT_THAT(found(repository_.path()),
              ElementsAre("a/build", "b/build", "c/build", "d/build", "small/build"));
}

TEST_F(LeftoverFinderTest, SaysWhatItHadNoTimeFor) {
  repository_.ignore("build");
  repository_.ignore(".mypy_cache");
  for (int file = 0; file < 50; ++file) writeBytes(".mypy_cache/" + std::to_string(file), 20 * kilobyte);

  const LeftoverSearch whole = finder_.search(repository_.path(), deadline);
  ASSERT_EQ(whole.candidates.size(), 1);
  EXPECT_FALSE(whole.candidates[0].isLowerBound);
  EXPECT_TRUE(whole.candidates[0].lastWritten);

  // Each look at the clock takes 0.02 seconds: too much for all files, but enough to find many.
  secondsPerReading_ = 0.02;
  git_->seconds = 1.5;
  git_->now = start;
  const LeftoverSearch part = finder_.search(repository_.path(), deadline);
  EXPECT_TRUE(part.isComplete);
  ASSERT_EQ(part.candidates.size(), 1);
  EXPECT_TRUE(part.candidates[0].isLowerBound);
  EXPECT_LT(part.candidates[0].bytes, whole.candidates[0].bytes);
  EXPECT_FALSE(part.candidates[0].lastWritten);
  std::filesystem::rename((repository_ / ".mypy_cache").bytes(), (repository_ / "build").bytes());
  git_->now = start;
  EXPECT_THAT(finder_.search(repository_.path(), deadline).candidates, IsEmpty())
      << "people may have put something into the rest";
  std::filesystem::rename((repository_ / "build").bytes(), (repository_ / ".mypy_cache").bytes());

  const LeftoverSearch nothing = {};
  finder_.minimumBytes = whole.candidates[0].bytes;
  git_->now = start;
  EXPECT_EQ(finder_.search(repository_.path(), deadline), nothing) << "might have been large enough";
  git_->seconds = 10;
  git_->now = start;
  EXPECT_EQ(finder_.search(repository_.path(), deadline), nothing) << "git took all the time";
  git_->questions = 0;
  git_->now = deadline - 1.2;
  EXPECT_EQ(finder_.search(repository_.path(), deadline), nothing) << "too late to begin";
  git_->now = deadline - 1.21;
  secondsPerReading_ = 0.2;
  EXPECT_EQ(finder_.search(repository_.path(), deadline), nothing) << "too late to ask git";
  EXPECT_EQ(git_->questions, 0);
}

TEST_F(LeftoverFinderTest, TellsOfWhatItCannotName) {
  const auto holdsUnnamed = [&] { return finder_.search(repository_.path(), deadline).holdsUnnamed; };
  writeBytes("two words/build/main.o", 200 * kilobyte);
  EXPECT_FALSE(holdsUnnamed()) << "git doesn't ignore it";
  repository_.ignore("build");
  EXPECT_TRUE(holdsUnnamed());
  finder_.minimumBytes = 300 * kilobyte;
  EXPECT_FALSE(holdsUnnamed()) << "too small";
}

TEST_F(LeftoverFinderTest, NamesNothingThatPeoplePutThere) {
  repository_.ignore("build");
  for (const char* name : {"a", "b"}) writeBytes(std::string(name) + "/build/main.o", 200 * kilobyte);
  EXPECT_FALSE(finder_.search(repository_.path(), deadline).holdsUnnamed);
  repository_.write("b/build/notes");
  EXPECT_THAT(found(repository_.path()), ElementsAre("a/build"));
  EXPECT_TRUE(finder_.search(repository_.path(), deadline).holdsUnnamed);
}

TEST_F(LeftoverFinderTest, LeavesOutBuildFoldersThatHoldOtherVolumes) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  repository_.ignore("build");
  for (const char* name : {"plain", "mount", "holder"})
    writeBytes(std::string(name) + "/build/main.o", 200 * kilobyte);
  const TestFolder precious;
  precious.write("file", std::string(300 * kilobyte, 'x'));
  repository_.makeFolder("holder/build/root/home");
  EXPECT_TRUE(
      Fork([&] {
        startPrivateMounts();
        for (const char* place : {"mount/build", "holder/build/root/home"})
          ASSERT_EQ(mount(precious.path().c_str(), (repository_ / place).c_str(), nullptr, MS_BIND, nullptr),
                    0);
        EXPECT_THAT(found(repository_.path()), ElementsAre("plain/build"));
        ASSERT_EQ(mount(repository_.path().c_str(), repository_.path().c_str(), nullptr, MS_BIND, nullptr),
                  0);
        EXPECT_EQ(finder_.searchRoot(repository_.path(), repository_.path()), std::nullopt)
            << "a whole volume";
      }).succeeded());
}

TEST(ProbeClock, MovesNoDeadlineWhenSomebodySetsTheDate) {
  TestClock clock;
  const ProbeClock now = steadyClock();
  const Date before = now();
  EXPECT_EQ(before, Date::now());
  clock.setDate(before - 3600);
  clock.pass(2);
  EXPECT_EQ(now() - before, 2);
}
