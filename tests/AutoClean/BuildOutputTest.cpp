#include <fcntl.h>
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

#include "AgentSpaceNotice/Probes/SystemGit.h"
#include "AutoClean/DerivedDataFinder.h"
#include "AutoClean/PileTally.h"
#include "AutoClean/WorkspaceBuildOutputFinder.h"
#include "TestWorkspace.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"

namespace fs = std::filesystem;
using enum AutoCleanSkipReason;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

constexpr Date farFuture = {1e15};

/// A git that is too slow for some questions.
struct BusyGit : SystemGit {
  BusyGit() : SystemGit(Path("/usr/bin/git"), 60) {}

  std::optional<Path> topLevel(const Path& folder) const override {
    return knowsRepositories ? SystemGit::topLevel(folder) : std::nullopt;
  }
  std::optional<std::set<Path>> ignoredPaths(const std::vector<Path>& candidates,
                                             const Path& repository) const override {
    return knowsIgnored ? SystemGit::ignoredPaths(candidates, repository) : std::nullopt;
  }

  bool knowsRepositories = true, knowsIgnored = true;
};

std::vector<Path> foundIn(const AutoCleanSearch& search) {
  std::vector<Path> paths;
  for (const AutoCleanTarget& target : search.targets) paths.push_back(target.candidate.url);
  return paths;
}

}  // namespace

class WorkspaceBuildOutputFinderTest : public testing::Test {
 protected:
  AutoCleanSearch search(const std::vector<Path>& folders, const std::set<std::string>& excluded = {}) const {
    return finder.search(folders, ExcludedFolders(excluded), TestWorkspace::staleBefore);
  }

  const TestWorkspace home;
  const std::shared_ptr<BusyGit> slowGit = std::make_shared<BusyGit>();
  const WorkspaceBuildOutputFinder finder{slowGit};
};

TEST_F(WorkspaceBuildOutputFinderTest, OffersOnlyOldOutputThatGitIgnores) {
  const Path repo = home.makeRepository("repo", "build\nout\n/Tool\n");
  const Path deepest = home.makeOutput("repo/a/b/c/build");
  const Path top = home.makeOutput("repo/build", 5000);
  home.makeOutput("repo/a/b/c/d/build");         // Too deep.
  home.makeOutput("repo/node_modules/x/build");  // Installed, not built.
  home.makeOutput("repo/dist");                  // Not ignored.
  home.makeOutput("repo/out/build");             // Ignored for the sake of what is around it.
  home.makeOutput("repo/shipped/build", 9, "bin/Tool.DMG");
  home.makeOutput("repo/mac/build", 9, "Tool.app/Contents/Tool");
  home.writeNow("repo/fresh/build/main.o");
  home.makeRepository("repo/inner");
  home.makeOutput("repo/inner/build");
  fs::create_directory_symlink(top.bytes(), (repo / "target").bytes());

  const AutoCleanSearch found = search({repo});
  EXPECT_THAT(foundIn(found), ElementsAre(top, deepest));
  EXPECT_THAT(found.skipped,
              ElementsAre(Pair(notStaleYet, 1), Pair(containsDeliverable, 2), Pair(notIgnoredByGit, 2)));
  EXPECT_EQ(countExceptInUse(found.skipped), 4);
  const AutoCleanTarget& target = found.targets.front();
  EXPECT_EQ(target.candidate.lastModified, TestWorkspace::monthAgo);
  EXPECT_GE(target.candidate.sizeBytes, 5000);
  EXPECT_EQ(target.location.rootURL, repo);
}

TEST_F(WorkspaceBuildOutputFinderTest, OffersNothingThatMayHoldWorkOfPeople) {
  const Path repo = home.makeRepository("repo"), own = home.makeOutput("repo/own/build");
  home.makeOutput("repo/fetched/build");
  home.makeOutput("repo/agent/build");
  home.makeRepository("repo/fetched/build/deps/library");
  home.write("repo/written/build/notes");
  setModified(repo, TestWorkspace::monthAgo);
  const AutoCleanSearch found = search({repo, home.makeFolder("repo/agent/build/notes")});
  ASSERT_THAT(foundIn(found), ElementsAre(own));
  EXPECT_THAT(found.skipped, ElementsAre(Pair(containsDeliverable, 3)));
  const auto piles = finder.survey({repo}).piles;
  EXPECT_THAT(piles, SizeIs(4));
  EXPECT_EQ(std::ranges::count(piles, "notes", &StoragePile::otherFile), 1);
  home.write("repo/own/build/notes");
  setModified(repo, TestWorkspace::monthAgo);
  EXPECT_FALSE(finder.revalidate(found.targets[0], {}, TestWorkspace::staleBefore));
}

TEST_F(WorkspaceBuildOutputFinderTest, TakesTheRepositoryOfTheHomeForNone) {
  const Path documents = home.makeRepository(".", "build\n") / "house";
  home.makeOutput("house/build", 10, "plan.pdf");
  EXPECT_EQ(search({documents}), (AutoCleanSearch{.skipped = {{workingFolderNotAllowed, 1}}}));
  EXPECT_EQ(finder.survey({documents}), BuildOutputSurvey());
  const Path own = home.makeRepository("own"), built = home.makeOutput("own/build");
  EXPECT_THAT(foundIn(search({own})), ElementsAre(built));
  // Some keep git's files elsewhere.
  git(home.path(), {"config", "core.worktree", home.path().bytes()});
  fs::rename((home / ".git").bytes(), (home / "settings").bytes());
  home.write("house/.git", "gitdir: ../settings");
  EXPECT_EQ(search({documents}), (AutoCleanSearch{.skipped = {{gitDidNotAnswer, 1}}}));
}

TEST_F(WorkspaceBuildOutputFinderTest, EndsItsSearchWhenAskedTo) {
  const Path repo = home.makeRepository("repo");
  home.makeOutput("repo/build");
  for (int answers : {0, 1, 2}) {
    const auto shouldStop = [&] { return answers-- <= 0; };
    EXPECT_EQ(finder.search({repo}, {}, TestWorkspace::staleBefore, shouldStop), AutoCleanSearch())
        << "nothing was skipped";
  }
}

/// They were copied with their old dates. When they came can't be dated back, so this test goes by the
/// present.
TEST_F(WorkspaceBuildOutputFinderTest, TakesNothingForOldThatArrivedSince) {
  const Path repo = home.makeRepository("repo");
  const Date longAgo = TestWorkspace::now - 1000 * 24 * 60 * 60.0;
  const auto copyInto = [&](const std::string& folder) { setModified(home.makeOutput(folder), longAgo); };
  const auto isTaken = [&](Date staleBefore) {
    return !finder.search({repo}, {}, staleBefore).targets.empty();
  };
  for (const char* place : {"repo/build", "repo/build/a", "repo/build/a/b/c"}) {
    copyInto("repo/build/a/b");
    setModified(repo / "build", longAgo);
    const Date before = Date::now() + 0.02;
    while (Date::now() < before + 0.02) std::this_thread::yield();
    EXPECT_TRUE(isTaken(before));
    copyInto(place);
    EXPECT_FALSE(isTaken(before)) << place;
    fs::remove_all((repo / "build").bytes());
  }
}

TEST_F(WorkspaceBuildOutputFinderTest, KeepsWhatSomebodyReads) {
  const Path repo = home.makeRepository("repo");
  const std::pair<const char*, bool> cases[] = {{"site/main.o", false},
                                                {"site", true},           // Every file manager reads folders.
                                                {"CACHEDIR.TAG", true}};  // Programs for backups read it.
  for (const auto& [place, isTaken] : cases) {
    home.makeOutput("repo/build/site");
    home.makeOutput("repo/build", 10, "CACHEDIR.TAG");
    const timespec now[] = {{.tv_sec = static_cast<time_t>(TestWorkspace::now.unixSeconds())},
                            {.tv_nsec = UTIME_OMIT}};
    ASSERT_EQ(utimensat(AT_FDCWD, (repo / "build" / place).c_str(), now, 0), 0);
    const AutoCleanSearch found = search({repo});
    EXPECT_EQ(found.targets.size(), isTaken ? 1u : 0u) << place;
    EXPECT_EQ(countOf(found.skipped, {readLately}), isTaken ? 0 : 1) << place;
    if (isTaken && !found.targets.empty())
      EXPECT_EQ(found.targets[0].candidate.lastModified, TestWorkspace::monthAgo);
    fs::remove_all((repo / "build").bytes());
  }
}

TEST_F(WorkspaceBuildOutputFinderTest, TakesAPrivateFolderForNoOutput) {
  const Path repo = home.makeRepository("repo", "build\n");
  home.makeOutput("repo/private/target", 10, "plan.md");
  home.write("repo/private/.gitignore", "*\n");
  home.makeOutput("repo/folders/target", 10, "plan.md");
  home.write("repo/folders/.gitignore", "*/\n");
  const Path output = home.makeOutput("repo/rust/target");
  home.write("repo/rust/.gitignore", "/target\n");
  EXPECT_THAT(foundIn(search({repo})), ElementsAre(output));
  EXPECT_THAT(finder.survey({repo}).piles, SizeIs(1));
}

TEST_F(WorkspaceBuildOutputFinderTest, LeavesFoldersOutInWhichNothingMayBeCleaned) {
  const Path outer = home.makeRepository("outer"), inner = home.makeRepository("outer/app");
  const Path output = home.makeOutput("outer/app/build"), own = home.makeOutput("outer/build");
  const Path plain = home.makeFolder("plain");
  home.makeRepository(".local/share/Trash/files/old");
  home.makeOutput(".local/share/Trash/files/old/build");
  const TestFolder elsewhere;
  fs::create_directory_symlink(inner.bytes(), (home / "link").bytes());

  const AutoCleanSearch found =
      search({home.path(), outer, inner, home / "link", plain, elsewhere.path(), Path("relative"),
              home / ".local/share/trash/files/old", home / ".local/share/Trash/files/old"});
  EXPECT_THAT(foundIn(found), ElementsAre(output, own)) << "each once, the inner folder first";
  EXPECT_THAT(found.skipped, ElementsAre(Pair(workingFolderNotAllowed, 6)));
}

TEST_F(WorkspaceBuildOutputFinderTest, KeepsAwayFromWhatTheUserExcludes) {
  const Path repo = home.makeRepository("repo"), other = home.makeRepository("other");
  const Path output = home.makeOutput("repo/build");
  home.makeOutput("repo/dist", 10, "keep/main.o");
  home.makeOutput("repo/mine/build");
  home.makeOutput("other/sub/build");
  fs::create_directory_symlink(other.bytes(), (home / "link").bytes());

  const AutoCleanSearch found = search(
      {repo, other / "sub"},
      {(repo / "dist/keep").bytes(), (repo / "mine").bytes(), (home / "link").bytes(), "", "repo/build"});
  EXPECT_THAT(foundIn(found), ElementsAre(output));
  EXPECT_THAT(found.skipped, ElementsAre(Pair(excludedByUser, 2)));
}

TEST_F(WorkspaceBuildOutputFinderTest, TakesNoAnswerOfGitForANo) {
  const Path repo = home.makeRepository("repo");
  home.makeOutput("repo/build");
  home.makeOutput("repo/dist");
  slowGit->knowsIgnored = false;
  EXPECT_EQ(search({repo}), (AutoCleanSearch{.skipped = {{gitDidNotAnswer, 2}}}));
  EXPECT_THAT(finder.survey({repo}).incompleteFolders, ElementsAre(repo.bytes()));
  slowGit->knowsRepositories = false;
  EXPECT_EQ(search({repo}), (AutoCleanSearch{.skipped = {{gitDidNotAnswer, 1}}}));
  EXPECT_EQ(finder.survey({repo, home.makeFolder("plain")}),
            (BuildOutputSurvey{.incompleteFolders = {repo.bytes()}}));
}

TEST_F(WorkspaceBuildOutputFinderTest, SeesEveryChangeSinceTheSearch) {
  const Path repo = home.makeRepository("repo");
  const auto target = [&] { return search({repo}).targets.at(0); };
  const auto qualifies = [&](const AutoCleanTarget& each, const std::set<std::string>& excluded = {}) {
    return finder.revalidate(each, ExcludedFolders(excluded), TestWorkspace::staleBefore);
  };
  const struct {
    const char* name;
    std::function<void()> change;
  } changes[] = {
      {"a file was written", [&] { home.writeNow("repo/build/main.o", "new"); }},
      {"a file was added and dated back", [&] { home.makeOutput("repo/build", 10, "other.o"); }},
      {"something old was removed", [&] { fs::remove((repo / "build/sub/main.o").bytes()); }},
      {"it was made anew",
       [&] {
         fs::rename((repo / "build").bytes(), (repo / "before").bytes());
         home.makeOutput("repo/build");
       }},
      {"git tracks something in it", [&] { git(repo, {"add", "-f", "build/main.o"}); }},
      {"it is a link",
       [&] {
         fs::rename((repo / "build").bytes(), (repo / "moved").bytes());
         fs::create_directory_symlink("moved", (repo / "build").bytes());
       }},
      {"the repository is a link",
       [&] {
         fs::rename(repo.bytes(), (home / "elsewhere").bytes());
         fs::create_directory_symlink("elsewhere", repo.bytes());
       }},
  };
  for (const auto& [name, change] : changes) {
    home.makeOutput("repo/build/sub");
    home.makeOutput("repo/build");
    const AutoCleanTarget before = target();
    EXPECT_TRUE(qualifies(before)) << name;
    EXPECT_FALSE(qualifies(before, {(repo / "build/sub").bytes()})) << name;
    EXPECT_FALSE(finder.revalidate(before, {}, TestWorkspace::monthAgo)) << name;
    change();
    EXPECT_FALSE(qualifies(before)) << name;
    fs::remove_all((repo / "build").bytes());
    if (std::string_view(name) == "git tracks something in it") git(repo, {"rm", "-qrf", "--cached", "."});
  }
}

TEST_F(WorkspaceBuildOutputFinderTest, SurveysAllOutputWhateverItsAge) {
  const Path outer = home.makeRepository("outer", "build\ndist\n"), inner = outer / "app";
  const Path small = home.makeOutput("outer/app/build", 5'000), large = home.makeOutput("outer/dist", 90'000);
  home.writeNow("outer/fresh/build/main.o", compiled(20'000));
  const Path shipped = home.makeOutput("outer/app/dist", 10, "setup.pkg");
  const BuildOutputSurvey survey = finder.survey({outer, inner, home.path(), home.makeFolder("plain")});
  std::vector<std::string> paths;
  for (const StoragePile& pile : survey.piles) {
    paths.push_back(pile.path);
    EXPECT_EQ(pile.size.kind, PileSize::Kind::exact);
    EXPECT_TRUE(pile.lastModified);
  }
  EXPECT_THAT(paths,
              ElementsAre(large.bytes(), (outer / "fresh/build").bytes(), small.bytes(), shipped.bytes()));
  EXPECT_THAT(survey.surveyedFolders, ElementsAre(outer.bytes(), inner.bytes()));
  EXPECT_TRUE(survey.isComplete());
}

TEST_F(WorkspaceBuildOutputFinderTest, GivesNoExactSizeOfWhatItCouldNotRead) {
  const Path repo = home.makeFolder("repo");
  const Path closed = home.makeOutput("repo/build"), half = home.makeOutput("repo/dist/sub").parent();
  fs::permissions(home.path().bytes(), fs::perms(0755));
  for (const Path& each : {closed, half / "sub"}) fs::permissions(each.bytes(), fs::perms(0111));
  const auto check = [&] {
    ASSERT_TRUE(geteuid() != 0 || seteuid(65534) == 0) << "nothing is closed to root";
    const WorkspaceBuildOutputFinder friendly(std::make_shared<FriendlyGit>());
    EXPECT_THAT(
        friendly.survey({repo}).piles,
        ElementsAre(StoragePile{.path = half.bytes(), .size = PileSize::atLeast(0), .otherFile = ""},
                    StoragePile{.path = closed.bytes(), .size = PileSize::unknown(), .otherFile = ""}));
    EXPECT_THAT(friendly.search({repo}, {}, farFuture).skipped, ElementsAre(Pair(couldNotMeasure, 2)));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(WorkspaceBuildOutputFinderTest, LeavesOutputAloneThatAnotherPersonOwns) {
  if (getuid() != 0) GTEST_SKIP() << "only root can make other people's folders";
  constexpr uid_t user = 65534;
  const Path repo = home.makeFolder("repo"), own = home.makeOutput("repo/build");
  home.makeOutput("repo/dist");
  for (const Path& each : {home.path(), repo, own, own / "main.o"})
    ASSERT_EQ(chown(each.c_str(), user, user), 0);
  const auto check = [&] {
    ASSERT_EQ(setuid(user), 0);
    const AutoCleanSearch found =
        WorkspaceBuildOutputFinder(std::make_shared<FriendlyGit>()).search({repo}, {}, farFuture);
    EXPECT_THAT(foundIn(found), ElementsAre(own));
    EXPECT_THAT(found.skipped, ElementsAre(Pair(couldNotMeasure, 1)));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(WorkspaceBuildOutputFinderTest, LeavesOutputAloneInWhichSomethingIsMounted) {
  if (!canMountPrivately()) GTEST_SKIP() << "this machine lets tests mount nothing";
  const Path repo = home.makeRepository("repo"), data = home.makeOutput("data");
  const Path whole = home.makeOutput("repo/dist"), inside = home.makeOutput("repo/build/cache");
  setModified(repo / "build", TestWorkspace::monthAgo);
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                for (const Path& place : {whole, inside})
                  ASSERT_EQ(mount(data.c_str(), place.c_str(), nullptr, MS_BIND, nullptr), 0);
                EXPECT_EQ(search({repo}), (AutoCleanSearch{.skipped = {{couldNotMeasure, 2}}}));
                const auto piles = finder.survey({repo}).piles;
                ASSERT_THAT(piles, SizeIs(1));
                EXPECT_EQ(piles[0].size.kind, PileSize::Kind::atLeast);
                EXPECT_EQ(piles[0].otherFile, "") << "nobody has seen all of it";
              }).succeeded());
  EXPECT_EQ(search({repo}).targets.size(), 2u);
}

TEST(PileTally, EndsWhereAScanWouldEnd) {
  const TestFolder folder;
  for (int index = 0; index < PileTally::maximumItemCount; ++index)
    fs::create_symlink("0", (folder / std::to_string(index)).bytes());
  EXPECT_TRUE(PileTally::measure(folder.path()).isComplete);
  folder.write("one more");
  const PileTally tally = PileTally::measure(folder.path());
  EXPECT_FALSE(tally.isComplete);
  EXPECT_EQ(tally.readItemCount, PileTally::maximumItemCount);
}

TEST(PileTally, IsIncompleteWithAFolderThatCouldNotBeDeleted) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  const TestFolder folder;
  folder.makeFolder("build/of root");
  for (const char* name : {"", "build"}) ASSERT_EQ(chown((folder / name).c_str(), 65534, 65534), 0);
  const auto isComplete = [&](bool expected) {
    return Fork([&] {
             ASSERT_EQ(setresuid(65534, 65534, 65534), 0);
             EXPECT_EQ(PileTally::measure(folder / "build").isComplete, expected);
           })
        .succeeded();
  };
  EXPECT_TRUE(isComplete(true)) << "an empty folder can be deleted by whom the one around it belongs to";
  folder.write("build/of root/file");
  EXPECT_TRUE(isComplete(false));
}

TEST(PileTally, CountsAFileOnceWhateverItsNames) {
  const TestFolder folder;
  const Path file = folder.write("app", std::string(50'000, 'x'));
  const std::int64_t size = PileTally::measure(folder.path()).bytes;
  fs::create_hard_link(file.bytes(), (folder / "app-1234").bytes());
  EXPECT_EQ(PileTally::measure(folder.path()).bytes, size);
}

TEST(StoragePile, SortsUnknownSizesLast) {
  const auto pile = [](const char* path, PileSize size) { return StoragePile{.path = path, .size = size}; };
  const std::vector<StoragePile> sorted = {pile("d", PileSize::atLeast(7)), pile("a", PileSize::exact(5)),
                                           pile("b", PileSize::exact(5)), pile("c", PileSize::atLeast(0)),
                                           pile("a", PileSize::unknown())};
  EXPECT_EQ(StoragePile::sortedBySize({sorted.rbegin(), sorted.rend()}), sorted);
}

TEST(DerivedDataFinder, OffersEachOldProjectOfXcode) {
  const TestWorkspace home;
  EXPECT_EQ(DerivedDataFinder::search(farFuture), AutoCleanSearch());
  const std::string derived = "Library/Developer/Xcode/DerivedData/";
  const Path second = home.makeOutput(derived + "B-x", 9, "Build/main.o"),
             first = home.makeOutput(derived + "A-y");
  home.writeNow(derived + "fresh/main.o");
  home.write(derived + ".DS_Store");
  fs::create_directory_symlink(first.bytes(), (home / (derived + "link")).bytes());

  const AutoCleanSearch found = DerivedDataFinder::search(TestWorkspace::staleBefore);
  EXPECT_THAT(foundIn(found), ElementsAre(first, second));
  EXPECT_THAT(found.skipped, ElementsAre(Pair(notStaleYet, 1)));
  EXPECT_EQ(DerivedDataFinder::search(farFuture).targets.size(), 3u);
  const ExcludedFolders inside({(first / "Build").bytes()}), all({home.path().bytes()});
  EXPECT_THAT(foundIn(DerivedDataFinder::search(TestWorkspace::staleBefore, inside)), ElementsAre(second));
  EXPECT_THAT(DerivedDataFinder::search(farFuture, all).skipped, ElementsAre(Pair(excludedByUser, 3)));

  const AutoCleanTarget target = found.targets.at(0);
  EXPECT_TRUE(DerivedDataFinder::stillQualifies(target, {}, TestWorkspace::staleBefore));
  EXPECT_FALSE(DerivedDataFinder::stillQualifies(target, inside, TestWorkspace::staleBefore));
  home.writeNow(derived + "A-y/new.o");
  EXPECT_FALSE(DerivedDataFinder::stillQualifies(target, {}, TestWorkspace::staleBefore));

  // Somebody may keep the folder on another disk.
  fs::rename((home / "Library").bytes(), (home / "Moved").bytes());
  fs::create_directory_symlink("Moved", (home / "Library").bytes());
  EXPECT_EQ(DerivedDataFinder::search(farFuture), AutoCleanSearch());
}
