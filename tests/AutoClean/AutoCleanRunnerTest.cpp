#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/socket.h>
#include <sys/syscall.h>

#include "AgentSpaceNotice/Probes/SystemGit.h"
#include "AutoClean/AutoCleanRunner.h"
#include "AutoClean/AutoCleanSchedule.h"
#include "AutoClean/TrashLedger.h"
#include "TestWorkspace.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Trash.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestClock.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr double day = 24 * 60 * 60;

bool neverStop() {
  return false;
}

}  // namespace

class AutoCleanRunnerTest : public testing::Test {
 protected:
  AutoCleanRunnerTest() { EXPECT_TRUE(runner.store.saveConfig(config)); }

  void seeAgentIn(const Path& folder) const {
    const SessionTrace trace = {
        .sessionID = folder.bytes(), .sessionRoot = folder.bytes(), .lastSeen = home.now};
    EXPECT_TRUE(runner.noticeStorage->updateState(Date::now(), 5,
                                                  [&](auto& traces, auto&) { traces.push_back(trace); }));
  }
  std::optional<AutoCleanRunSummary> run(const std::function<bool()>& shouldStop = neverStop) const {
    return runner.runIfDue(shouldStop);
  }
  /// Lets days pass with a run on each, and says how many things these emptied from the Trash.
  std::int64_t purgedWithin(int days) {
    std::int64_t count = 0;
    for (; days > 0; --days) {
      clock.pass(day);
      const auto summary = run();
      EXPECT_TRUE(summary);
      if (summary) count += summary->purgedCount;
    }
    return count;
  }
  void change(const std::function<void(AutoCleanConfig&)>& edit) {
    edit(config);
    EXPECT_TRUE(runner.store.saveConfig(config));
  }
  AutoCleanState state() const { return runner.store.loadState().value(); }
  std::vector<CleanupAuditEntry> history() const { return runner.auditStore.loadEntries(); }
  /// Whether one of the folders that a test made in "app" is gone.
  bool hasBegun() const { return !itemExists(home / "app/build") || !itemExists(home / "app/dist"); }
  std::set<std::string> trashed() const {
    std::set<std::string> names;
    for (const auto& item : fs::directory_iterator(Trash::ofHome().folder().bytes()))
      names.insert(item.path().filename());
    return names;
  }

  const TestWorkspace home;
  TestClock clock{home.now};
  AutoCleanConfig config = {.isEnabled = true, .checkHour = 0};
  AutoCleanRunner runner = {
      .store = *AutoCleanStore::applicationSupport(),
      .noticeStorage = NoticeStorage{*NoticeStorage::defaultDirectory()},
      .auditStore = CleanupAuditStore(CleanupAuditStore::defaultFileURL()),
      // A busy machine may need longer than people are made to wait.
      .workspaceFinder = WorkspaceBuildOutputFinder(std::make_shared<SystemGit>(Path("/usr/bin/git"), 60)),
      .system = SystemFolders(home.path())};
};

TEST_F(AutoCleanRunnerTest, MovesOldOutputToTheTrashAndEmptiesItAWeekLater) {
  const Path repo = home.makeRepository("work/app"), other = home.makeRepository("work/site");
  const Path build = home.makeOutput("work/app/build"), dist = home.makeOutput("work/site/dist");
  home.writeNow("work/site/build/fresh.o");
  home.write("work/app/main.cpp");
  for (const Path& each : {repo, other}) seeAgentIn(each);

  const AutoCleanPreview preview = runner.preview(config);
  EXPECT_EQ(preview.countByKind.at(AutoCleanTargetKind::workspaceBuildOutput), 2);
  EXPECT_EQ(preview.knownWorkingFolderCount, 2);
  EXPECT_THAT(state().workingFolders, IsEmpty());

  const auto first = run();
  ASSERT_TRUE(first);
  EXPECT_EQ(first->trashedCount, 2);
  EXPECT_EQ(first->skippedCount + first->failedCount + first->purgedCount, 0);
  EXPECT_EQ(first->trashedBytes, preview.bytesByKind.at(AutoCleanTargetKind::workspaceBuildOutput));
  EXPECT_FALSE(itemExists(build) || itemExists(dist));
  EXPECT_THAT(trashed(), ElementsAre("build", "dist"));
  EXPECT_EQ(Trash::ofHome().originalPath(Trash::ofHome().folder() / "build"), build);
  EXPECT_EQ(state().lastSummary, first);
  EXPECT_THAT(state().ledger, SizeIs(2));
  EXPECT_FALSE(run()) << "once a day is enough";

  // Another file manager puts one of them back.
  ASSERT_TRUE(Trash::ofHome().moveBack(Trash::ofHome().folder() / "dist", dist));
  home.writeNow("work/site/dist/new.o");
  EXPECT_EQ(purgedWithin(6), 0);
  EXPECT_THAT(trashed(), ElementsAre("build"));
  clock.pass(day);
  const auto second = run();
  EXPECT_EQ(second->purgedCount, 1);
  EXPECT_FALSE(second->couldNotPurgeTrash || second->couldNotOpenTrash);
  EXPECT_THAT(trashed(), IsEmpty());
  EXPECT_TRUE(itemExists(dist / "main.o") && itemExists(repo / "main.cpp"));
  EXPECT_THAT(state().ledger, IsEmpty());
  EXPECT_THAT(state().takenBack, SizeIs(1)) << "nobody can put back what was emptied";

  const auto entries = history();
  ASSERT_THAT(entries, SizeIs(2));
  EXPECT_EQ(entries[0].trigger, CleanupAuditTrigger::autoCleanTrashPurge);
  EXPECT_EQ(entries[1].trigger, CleanupAuditTrigger::autoClean);
  EXPECT_EQ(entries[1].succeededItemCount, 2);
  EXPECT_EQ(entries[1].affectedBytes, first->trashedBytes);
}

TEST_F(AutoCleanRunnerTest, KeepsWhatPeoplePutBack) {
  seeAgentIn(home.makeRepository("app"));
  const Path build = home.makeOutput("app/build");
  ASSERT_EQ(run()->trashedCount, 1);

  clock.pass(6 * day);
  ASSERT_TRUE(Trash::ofHome().moveBack(Trash::ofHome().folder() / "build", build));
  EXPECT_THAT(runner.preview(config).countByKind, IsEmpty());
  for (int days = 0; days < 10; ++days) {
    EXPECT_TRUE(run());
    clock.pass(day);
  }
  EXPECT_TRUE(itemExists(build / "main.o"));
  EXPECT_THAT(state().ledger, IsEmpty());

  // Since then, thousands of other things were built again and emptied.
  ASSERT_TRUE(runner.store.updateState([&](AutoCleanState& edited) {
    const TrashLedgerEntry other = {.originalPath = home.makeFolder("app/dist").bytes(),
                                    .trashedAt = home.now - day};
    edited.takenBack.resize(1 + TrashLedger::maximumEntryCount, other);
    return true;
  }));
  home.writeNow("app/dist/new.o");
  runner.pruneLedger();
  fs::remove_all((home / "app/dist").bytes());
  EXPECT_THAT(state().takenBack, SizeIs(TrashLedger::maximumEntryCount));

  // The same on a new disk, to which the home was copied.
  ASSERT_TRUE(runner.store.updateState([](AutoCleanState& copied) {
    copied.takenBack = {copied.takenBack.back()};
    ++*copied.takenBack[0].identity.systemNumber;
    return true;
  }));
  EXPECT_EQ(run()->trashedCount, 0);

  // Somebody worked with it, and then nobody did for long. Its new week begins with the new move.
  home.makeOutput("app/build", 10, "sub/other.o");
  setModified(build / "sub", home.now + 6.5 * day);
  clock.pass(30 * day);
  EXPECT_EQ(run()->trashedCount, 0) << "they have just come back";
  clock.pass(day);
  EXPECT_EQ(run()->trashedCount, 1);
  EXPECT_EQ(purgedWithin(6), 0);
  EXPECT_EQ(purgedWithin(1), 1);
}

TEST_F(AutoCleanRunnerTest, CleansUpAgainWhatIsBuiltAgain) {
  seeAgentIn(home.makeRepository("app"));
  home.makeOutput("app/build");
  ASSERT_EQ(run()->trashedCount, 1);
  for (int times = 0; times < 3; ++times) {
    clock.pass(day);
    setModified(home.makeOutput("app/build"), Date::now());
    clock.pass(15 * day);
    EXPECT_EQ(run()->trashedCount, 0) << "they have just come back";
    clock.pass(day);
    EXPECT_EQ(run()->trashedCount, 1) << "though it's the same, and the last one is still in the Trash";
  }
}

TEST_F(AutoCleanRunnerTest, TakesNothingForOldBecauseTheClockWasSetAheadForAWhile) {
  seeAgentIn(home.makeRepository("app"));
  const Path fresh = home.writeNow("app/build/main.o");
  ASSERT_TRUE(run());
  for (const int days : {60, 1}) {
    clock.setDate(home.now + days * day);
    EXPECT_EQ(run()->trashedCount, 0);
  }
  EXPECT_TRUE(itemExists(fresh));
}

TEST_F(AutoCleanRunnerTest, EmptiesNothingEarlyBecauseTheClockWasBehindForAWhile) {
  seeAgentIn(home.makeRepository("app"));
  ASSERT_TRUE(run());
  setModified(home.makeOutput("app/build"), home.monthAgo - 60 * day);
  clock.setDate(home.now - 40 * day);
  EXPECT_EQ(run()->trashedCount, 0) << "nobody knows for how long it would lie in the Trash";
  clock.setDate(home.now + day);
  EXPECT_EQ(run()->trashedCount, 1);
  EXPECT_EQ(purgedWithin(6), 0);
  EXPECT_EQ(purgedWithin(2), 1);
}

TEST_F(AutoCleanRunnerTest, KeepsWhatPeopleTookBackThoughItWasOutOfReachForADay) {
  const Path repo = home.makeRepository("app"), build = home.makeOutput("app/build");
  const Path away = home / "away", renamed = home / "renamed", trashed = Trash::ofHome().folder() / "build";
  for (const bool wasSeenBack : {true, false}) {
    ASSERT_TRUE(runner.store.updateState([&](AutoCleanState& state) {
      state = {.workingFolders = {{repo.bytes(), Date::now()}}};
      return true;
    }));
    ASSERT_EQ(run()->trashedCount, 1);
    ASSERT_TRUE(Trash::ofHome().moveBack(trashed, build));
    if (wasSeenBack) runner.pruneLedger();
    fs::rename(repo.bytes(), away.bytes());
    runner.pruneLedger();
    for (const Path& place : {repo, renamed}) {
      fs::rename(away.bytes(), place.bytes());
      clock.pass(day);
      ASSERT_TRUE(runner.store.updateState([&](AutoCleanState& state) {
        state.workingFolders = {{place.bytes(), Date::now()}};
        return true;
      }));
      EXPECT_EQ(countExceptInUse(runner.preview(config).skipped), 1) << "it was seen";
      EXPECT_EQ(run()->trashedCount, 0);
      fs::rename(place.bytes(), away.bytes());
    }
    fs::rename(away.bytes(), repo.bytes());
    clock.pass(day);
  }
}

/// Some disks date a folder anew when it moves, and make up the numbers of files each time they are mounted.
TEST_F(AutoCleanRunnerTest, KeepsWhatPeopleTookBackThoughTheDiskKnowsItNoMore) {
  seeAgentIn(home.makeRepository("app"));
  const Path build = home.makeOutput("app/build"), trashed = Trash::ofHome().folder() / "build";
  home.makeOutput("app/dist", 20);
  ASSERT_EQ(run()->trashedCount, 2);
  fs::copy(trashed.bytes(), build.bytes());  // Another folder with another date, and other files in it.
  setModified(build / "main.o", home.monthAgo);
  fs::remove_all(trashed.bytes());
  fs::rename((Trash::ofHome().folder() / "dist").bytes(), (home / "app/target").bytes());
  home.write("app/.gitignore", "build\ntarget\n");
  for (int days = 0; days < 30; ++days) {
    clock.pass(day);
    EXPECT_EQ(run()->trashedCount, 0);
  }
  EXPECT_TRUE(itemExists(build / "main.o") && itemExists(home / "app/target/main.o"));
}

TEST(TrashLedger, GivesPeopleAWeekAndADayWhenTheyComeBack) {
  const std::vector<int> daysWithCheck[] = {
      {1, 2, 3, 4, 5, 6, 7},
      {2, 4, 6, 8},  // Whoever has the app open only before the time of the check has one every second day.
      {1, 2, 3, 7},  // They were away for less than a week.
      {1, 2, 3, 30, 31},
      {10, 20}};  // They come seldom.
  const Date moved = TestWorkspace::now;
  for (const std::vector<int>& days : daysWithCheck) {
    int last = 0;
    for (const int today : days) {
      const auto due = TrashLedger::dueEntries(
          {{.trashedAt = moved}}, AutoCleanSchedule::countedDate(moved + last * day, moved + today * day));
      EXPECT_EQ(due.size(), today == days.back() ? 1u : 0u) << today << " of " << days.back();
      last = today;
    }
  }
}

TEST_F(AutoCleanRunnerTest, LeavesAloneWhatPeopleMayHavePutThere) {
  seeAgentIn(home.makeRepository("app"));
  home.makeOutput("app/build");
  home.makeOutput("app/build", 10, "notes");
  home.makeOutput("Library/Developer/Xcode/DerivedData/App-x", 10, "results");
  EXPECT_THAT(runner.preview(config).countByKind, IsEmpty());
  const auto summary = run();
  EXPECT_EQ(summary->trashedCount, 0);
  EXPECT_EQ(summary->skippedCount, 0) << "they simply stay";
}

TEST_F(AutoCleanRunnerTest, GoesOnWhateverWaitsForPeople) {
  seeAgentIn(home.makeRepository("app"));
  const auto fill = [&](bool isLeftToUser) {
    ASSERT_TRUE(runner.store.updateState([&](AutoCleanState& edited) {
      edited.ledger.clear();
      for (std::int64_t index = 0; index < TrashLedger::maximumEntryCount; ++index)
        edited.ledger.push_back({.id = Uuid::random(),
                                 .trashPath = "/media/away/.Trash-0/files/" + std::to_string(index),
                                 .trashedAt = Date::now(),
                                 .isLeftToUser = isLeftToUser,
                                 .isOnlyOutput = true});
      return true;
    }));
  };
  fill(true);
  home.makeOutput("app/build");
  EXPECT_EQ(run()->trashedCount, 1);

  fill(false);
  home.makeOutput("app/build", 20);
  clock.pass(day);
  const auto summary = run();
  EXPECT_EQ(summary->trashedCount, 0);
  EXPECT_EQ(summary->skippedCount, 0);
  EXPECT_EQ(summary->postponedCount, 1);
}

TEST_F(AutoCleanRunnerTest, DeletesAtOnceWhenAskedTo) {
  seeAgentIn(home.makeRepository("app"));
  const Path build = home.makeOutput("app/build");
  change([](AutoCleanConfig& edited) { edited.disposal = AutoCleanDisposal::deleteImmediately; });
  const auto summary = run();
  EXPECT_EQ(summary->deletedCount, 1);
  EXPECT_EQ(summary->trashedCount, 0);
  EXPECT_FALSE(itemExists(build) || itemExists(Trash::ofHome().folder() / "build"));
  EXPECT_THAT(state().ledger, IsEmpty());
  EXPECT_EQ(history().at(0).mode, CleaningMode::deletePermanently);
}

TEST_F(AutoCleanRunnerTest, HeedsWhatTheUserChangesDuringARun) {
  const std::function<void(AutoCleanConfig&)> changes[] = {
      [](AutoCleanConfig& edited) { edited.isEnabled = false; },
      [](AutoCleanConfig& edited) { edited.disposal = AutoCleanDisposal::deleteImmediately; },
      [](AutoCleanConfig& edited) { edited.enabledKinds = {}; },
      [](AutoCleanConfig& edited) { edited.staleAfterDays = 40; },
      [&](AutoCleanConfig& edited) { edited.excludedWorkingFolders = {(home / "app").bytes()}; },
  };
  seeAgentIn(home.makeRepository("app"));
  for (const auto& edit : changes) {
    ASSERT_TRUE(runner.store.updateState([](AutoCleanState& edited) {
      edited.ledger = {};  // What was built anew has newer files.
      return true;
    }));
    home.makeOutput("app/build");
    home.makeOutput("app/dist");
    change([](AutoCleanConfig& edited) { edited = {.isEnabled = true, .checkHour = 0}; });
    bool isChanged = false;
    const auto summary = run([&] {
      if (!isChanged && hasBegun()) {
        change(edit);
        isChanged = true;
      }
      return false;
    });
    ASSERT_TRUE(summary);
    EXPECT_EQ(summary->trashedCount, 1);
    EXPECT_EQ(summary->skippedCount, 1);
    clock.pass(day);
  }
}

TEST_F(AutoCleanRunnerTest, EmptiesNothingAfterTheUserTookOver) {
  seeAgentIn(home.makeRepository("app"));
  home.makeOutput("app/build");
  ASSERT_EQ(run()->trashedCount, 1);
  ASSERT_TRUE(runner.store.updateState([](AutoCleanState& edited) {
    edited.ledger = TrashLedger::handedToUser(edited.ledger);
    return true;
  }));
  EXPECT_EQ(purgedWithin(9), 0);
  EXPECT_THAT(trashed(), ElementsAre("build"));
  EXPECT_THAT(state().ledger, SizeIs(1));
  fs::remove_all((Trash::ofHome().folder() / "build").bytes());
  runner.pruneLedger();
  EXPECT_THAT(state().ledger, IsEmpty());
}

TEST_F(AutoCleanRunnerTest, EndsAfterTheItemThatItIsAt) {
  seeAgentIn(home.makeRepository("app"));
  home.makeOutput("app/build");
  home.makeOutput("app/dist");
  const auto summary = run([&] { return hasBegun(); });
  EXPECT_EQ(summary->trashedCount, 1);
  EXPECT_EQ(summary->skippedCount, 0) << "it never came to the other one";
  ASSERT_THAT(history(), SizeIs(1));
  EXPECT_TRUE(history()[0].wasCancelled);
  EXPECT_FALSE(state().pendingCleanAudit);

  // The next one goes on the same day.
  clock.pass(60);
  EXPECT_EQ(run()->trashedCount, 1);
  EXPECT_FALSE(history()[0].wasCancelled);
  EXPECT_FALSE(run());
}

TEST_F(AutoCleanRunnerTest, HandsOverWhatAPurgeLeftInPieces) {
  seeAgentIn(home.makeRepository("app"));
  home.makeOutput("app/build", 10, "a/main.o");
  ASSERT_EQ(run()->trashedCount, 1);
  const Path left = Trash::ofHome().folder() / "build";
  fs::remove_all((left / "a").bytes());
  EXPECT_EQ(purgedWithin(9), 0);
  EXPECT_TRUE(itemExists(left));
  ASSERT_THAT(state().ledger, SizeIs(1));
  EXPECT_TRUE(state().ledger[0].isLeftToUser);
}

TEST_F(AutoCleanRunnerTest, LeavesAloneWhatAProgramWorksIn) {
  seeAgentIn(home.makeRepository("app"));
  const Path build = home.makeOutput("app/build"), dist = home.makeOutput("app/dist");
  const Path trashedDist = Trash::ofHome().folder() / "dist", before(fs::current_path());
  fs::current_path(build.bytes());
  EXPECT_EQ(run()->trashedCount, 1);
  EXPECT_TRUE(itemExists(build) && itemExists(trashedDist));

  fs::current_path(trashedDist.bytes());
  EXPECT_EQ(purgedWithin(7), 0);
  fs::current_path(before.bytes());
  EXPECT_EQ(purgedWithin(1), 2);
}

TEST_F(AutoCleanRunnerTest, LeavesAloneWhatIsUsedWithoutATrace) {
  seeAgentIn(home.makeRepository("app"));
  const Path program = home.makeOutput("app/dist") / "main.o", before(fs::current_path());
  const auto countOfNextDay = [&] {
    clock.pass(day);
    return run()->trashedCount;
  };
  home.makeFolder(".local/bin");
  fs::create_symlink(program.bytes(), (home / ".local/bin/tool").bytes());
  EXPECT_EQ(countOfNextDay(), 0);
  fs::remove((home / ".local/bin/tool").bytes());
  const Path unit = home.write(".config/systemd/user/backup.service", "ExecStart=%h/app/dist/main.o --all\n");
  EXPECT_EQ(countOfNextDay(), 0) << "once a month";
  fs::remove(unit.bytes());

  fs::current_path((home / "app").bytes());
  {
    const Descriptor server(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0));
    ASSERT_EQ(listen(server.get(), 1), 0);
    EXPECT_EQ(countOfNextDay(), 0);
  }
  EXPECT_EQ(countOfNextDay(), 1) << "editors are in a project all day";
  fs::current_path(before.bytes());
}

TEST_F(AutoCleanRunnerTest, EmptiesNothingThatWasUsedInTheTrash) {
  seeAgentIn(home.makeRepository("app"));
  home.makeOutput("app/build", 10, "sub/main.o");
  ASSERT_EQ(run()->trashedCount, 1);
  const Path log = Trash::ofHome().folder() / "build/sub/log";
  clock.pass(day);
  ASSERT_TRUE(files::write(log, "of a server that still ran"));
  setModified(log, Date::now());
  EXPECT_EQ(purgedWithin(9), 0);
  EXPECT_TRUE(itemExists(log));
  EXPECT_TRUE(state().ledger.at(0).isLeftToUser);
  EXPECT_FALSE(state().ledger.at(0).isOnlyOutput);
}

TEST_F(AutoCleanRunnerTest, EmptiesNothingFromAFolderThatWasMarkedSince) {
  for (const std::string name : {"app", "kept"}) {
    seeAgentIn(home.makeRepository(name));
    home.makeOutput(name + "/build");
  }
  ASSERT_EQ(run()->trashedCount, 2);
  change([&](AutoCleanConfig& edited) { edited.excludedWorkingFolders = {(home / "kept").bytes()}; });
  EXPECT_EQ(purgedWithin(8), 1);
  ASSERT_THAT(state().ledger, SizeIs(1));
  EXPECT_EQ(state().ledger[0].originalPath, (home / "kept/build").bytes());
}

TEST_F(AutoCleanRunnerTest, KnowsWhatTheUserEmptied) {
  seeAgentIn(home.makeRepository("app"));
  home.makeOutput("app/build");
  ASSERT_EQ(run()->trashedCount, 1);
  fs::remove_all((Trash::ofHome().folder() / "build").bytes());
  runner.pruneLedger();
  EXPECT_THAT(state().ledger, IsEmpty());
}

TEST_F(AutoCleanRunnerTest, KeepsToWhatPeopleSaidWhenTheHomeGetsAnotherName) {
  for (const std::string name : {"app", "kept"}) {
    seeAgentIn(home.makeRepository(name));
    home.makeOutput(name + "/build");
  }
  change([&](AutoCleanConfig& edited) { edited.excludedWorkingFolders = {(home / "kept").bytes()}; });
  ASSERT_EQ(run()->trashedCount, 1);
  home.makeOutput("app/dist");

  const RenamedHome renamed(home);
  runner.store = *AutoCleanStore::applicationSupport();
  runner.auditStore = CleanupAuditStore(CleanupAuditStore::defaultFileURL());
  clock.pass(day);
  EXPECT_EQ(run()->trashedCount, 1);
  EXPECT_EQ(purgedWithin(6), 1);
  EXPECT_TRUE(itemExists(renamed / "kept/build"));
}

TEST_F(AutoCleanRunnerTest, EmptiesTheTrashOnADiskThatIsFullToTheLastByte) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  const auto check = [&] {
    startPrivateMounts();
    mountDisk(home.path(), 60);
    ASSERT_TRUE(runner.store.saveConfig(config));
    seeAgentIn(home.makeRepository("app"));
    home.makeOutput("app/build", 20'000'000);
    EXPECT_EQ(run()->trashedCount, 1);
    std::ofstream((home / "film").bytes()) << std::string(60 << 20, 'x');
    // Other programs take what little they find. What isn't due yet frees nothing.
    for (int days = 0, index = 0; days < 7; ++days) {
      if (days > 0) EXPECT_TRUE(run()) << "after " << days << " days";
      for (const size_t size : {50'000, 1})
        while (files::writeUnsynced(home / ("note " + std::to_string(index)), std::string(size, 'x')))
          ++index;
      clock.pass(day);
    }
    const auto summary = run();
    ASSERT_TRUE(summary);
    EXPECT_EQ(summary->purgedCount, 1);
    EXPECT_THAT(history(), SizeIs(2));
    for (const char* half : {"spare-room-1", "spare-room-2"})
      EXPECT_TRUE(itemExists(home / ".local/share/Tidewell" / half)) << "for the next time";
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(AutoCleanRunnerTest, EmptiesWhatItMovedInTheTrashOfAnotherVolume) {
  if (!canMountPrivately()) GTEST_SKIP() << "this machine lets tests mount nothing";
  const Path disk = home.makeFolder("disk");
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
                seeAgentIn(home.makeRepository("disk/app"));
                home.makeOutput("disk/app/build");
                ASSERT_EQ(run()->trashedCount, 1);
                const Path trashed(state().ledger.at(0).trashPath);
                EXPECT_TRUE(disk.holds(trashed) && itemExists(trashed));
                const Path elsewhere = home.makeFolder("elsewhere");
                ASSERT_EQ(mount(disk.c_str(), elsewhere.c_str(), nullptr, MS_MOVE, nullptr), 0);
                EXPECT_EQ(purgedWithin(10), 0);
                ASSERT_EQ(mount(elsewhere.c_str(), disk.c_str(), nullptr, MS_MOVE, nullptr), 0);
                EXPECT_EQ(purgedWithin(1), 1);
                EXPECT_FALSE(itemExists(trashed));
              }).succeeded());
}

TEST_F(AutoCleanRunnerTest, LeavesOutWhatGivesNoAnswer) {
  if (!canMountPrivately()) GTEST_SKIP() << "this machine lets tests mount nothing";
  const Path server = home.makeFolder("server"), inside = home.makeFolder("app/server");
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                if (!mountSilentFolder(server)) return;
                ASSERT_TRUE(mountSilentFolder(inside));
                seeAgentIn(home.makeRepository("app"));
                seeAgentIn(server);
                home.makeOutput("app/build");
                const auto summary = run();
                EXPECT_EQ(summary->trashedCount, 1);
                EXPECT_EQ(summary->skippedCount, 1);
                EXPECT_THAT(state().workingFolders, SizeIs(2)) << "it may be there tomorrow";
              }).succeeded());
}

TEST_F(AutoCleanRunnerTest, RemembersAProjectWhenTheProgramHasCrashedThatShowsItsDisk) {
  if (!canMountPrivately()) GTEST_SKIP() << "this machine lets tests mount nothing";
  const Path app = home.makeRepository("server/app");
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                seeAgentIn(app);
                ASSERT_TRUE(run());
                if (!mountCrashedFolder(app.parent())) return;
                clock.pass(day);
                EXPECT_TRUE(run());
                EXPECT_THAT(state().workingFolders, SizeIs(1));
              }).succeeded());
}

TEST_F(AutoCleanRunnerTest, WaitsForAVolumeThatIsNotThere) {
  const AutoCleanState away = {
      .lastRunStartedAt = home.now - day,
      .ledger = {
          {.id = Uuid::random(), .trashPath = "/media/away/.Trash-0/files/build", .isLeftToUser = true},
          {.id = Uuid::random(), .trashPath = "/media/away/.Trash-0/files/dist", .isOnlyOutput = true}}};
  ASSERT_TRUE(runner.store.updateState([&](AutoCleanState& edited) {
    edited = away;
    return true;
  }));
  EXPECT_TRUE(run());
  EXPECT_EQ(state().ledger, away.ledger);
}

TEST_F(AutoCleanRunnerTest, TouchesNothingWhileItCannotKeepAccount) {
  seeAgentIn(home.makeRepository("app"));
  const Path build = home.makeOutput("app/build");
  // A history that can't be written leaves the tally of a run that was cut off where it is.
  const AutoCleanPendingCleanAudit leftover = {.recordID = Uuid::random(), .requestedItemCount = 1};
  ASSERT_TRUE(runner.store.updateState([&](AutoCleanState& edited) {
    edited.pendingCleanAudit = leftover;
    return true;
  }));
  const AutoCleanRunner readable = runner;
  runner.auditStore = CleanupAuditStore(home.write("file") / "history.json");
  runner.settleLeftoverTalliesAtLaunch();
  EXPECT_EQ(run()->trashedCount, 0);
  EXPECT_TRUE(itemExists(build));
  EXPECT_EQ(state().pendingCleanAudit, leftover);

  readable.settleLeftoverTalliesAtLaunch();
  EXPECT_FALSE(state().pendingCleanAudit);
  ASSERT_THAT(history(), IsEmpty());
  EXPECT_EQ(readable.auditStore.loadEntries().at(0).id, leftover.recordID);

  clock.pass(day);
  home.write(".local/share/Tidewell/AutoClean/state.json", "{");
  EXPECT_FALSE(readable.runIfDue(neverStop));
  EXPECT_EQ(readable.preview(config), AutoCleanPreview());
}

TEST_F(AutoCleanRunnerTest, LosesNothingWhenKilledAtAnyMoment) {
  runner.workspaceFinder = WorkspaceBuildOutputFinder(std::make_shared<FriendlyGit>());
  const Trash trash = Trash::ofHome();
  const Path build = home / "app/build";
  const auto moveToTrash = [&](const char* name, bool isLeftToUser) {
    clock.setDate(home.now - 8 * day);
    const Path trashed = trash.moveIn(home.makeOutput(name, 10, "sub/file")).value();
    clock.setDate(home.now);
    return TrashLedgerEntry{.id = Uuid::random(),
                            .trashPath = trashed.bytes(),
                            .identity = FileResourceIdentity::of(trashed).value(),
                            .trashedAt = home.now - 8 * day,
                            .isLeftToUser = isLeftToUser,
                            .isOnlyOutput = true};
  };
  const auto prepare = [&] {
    fs::remove_all(trash.folder().parent().bytes());
    home.makeOutput("app/build");
    runner.auditStore.replaceAll({});
    EXPECT_TRUE(runner.store.updateState([&](AutoCleanState& state) {
      state = {.lastRunStartedAt = home.now - day,
               .ledger = {moveToTrash("kept", true), moveToTrash("due", false)}};
      return true;
    }));
  };
  prepare();
  seeAgentIn(home / "app");
  const auto isMoved = [&] {  // Under another name when a note was left of the first.
    return std::ranges::any_of(std::array{"build", "build 2"}, [&](const char* name) {
      return itemExists(trash.folder() / name / "main.o");
    });
  };
  const auto check = [&] {
    EXPECT_NE(itemExists(build / "main.o"), isMoved());
    EXPECT_TRUE(itemExists(trash.folder() / "kept/sub/file"));
    ASSERT_FALSE(runner.store.hasUnreadableFile());

    runner.settleLeftoverTalliesAtLaunch();
    EXPECT_FALSE(state().pendingCleanAudit || state().pendingPurgeAudit);
    const auto tells = [&](CleanupAuditTrigger trigger) {
      return std::ranges::count(history(), trigger, &CleanupAuditEntry::trigger);
    };
    EXPECT_LE(tells(CleanupAuditTrigger::autoClean), 1);
    EXPECT_TRUE(!isMoved() || tells(CleanupAuditTrigger::autoClean)) << "moved behind the user's back";
    EXPECT_TRUE(itemExists(trash.folder() / "due/sub/file")
                || tells(CleanupAuditTrigger::autoCleanTrashPurge));

    // The next run goes on where this one ended.
    ASSERT_TRUE(runner.store.updateState([&](AutoCleanState& state) {
      state.lastRunStartedAt = home.now - day;
      return true;
    }));
    EXPECT_TRUE(run());
    EXPECT_TRUE(isMoved() && itemExists(trash.folder() / "kept/sub/file"));
    for (const TrashLedgerEntry& entry : state().ledger)
      EXPECT_EQ(entry.isLeftToUser, !Path(entry.trashPath).name().starts_with("build")) << entry.trashPath;
    prepare();
  };
  Fork process([&] {
    runWithoutOtherProcesses([&] {
      takeAwayCall(SYS_fsync, 0);  // Waiting for the disk would take most of the time.
      killAtEveryMoment([&] { run(); }, check);
    });
  });
  EXPECT_TRUE(process.succeeded());
}
