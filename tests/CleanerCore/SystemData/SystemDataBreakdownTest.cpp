/*
 * Builds small file trees in a temporary home folder and in a second folder that serves as the
 * system's root, then checks how the scanner divides their space among its pieces. The first test
 * looks at the definitions alone, which say what roots a piece has and what it leaves to others.
 * The rest go through the fixture: write() gives the space a file really takes, and measure() runs
 * a new scanner over both folders. Tests that mount disks or give up root's rights do so in a
 * Fork, so the test process keeps its own mounts and user.
 */
#include <algorithm>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/inotify.h>
#include <unistd.h>

#include "CleanerCore/SystemData/SystemDataBreakdownScanner.h"
#include "CleanerCore/SystemData/SystemDataPieceDefinition.h"
#include "foundation/ChildProcess.h"
#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"
#include "foundation/Task.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using enum SystemDataPieceKind;
using enum SystemDataMeasurementScope;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::SizeIs;
using Measurement = SystemDataMeasurement;

namespace {

/// What a command prints that is run in the home folder.
std::int64_t numberFrom(const std::string& command) {
  // The shell starts in the home folder, so commands can use relative paths. strtoll stops at the
  // first character that is no digit, so a line such as "8192", a tab and "total" gives 8192. If
  // the shell can't be run the result is -1, which no sum of sizes equals.
  const auto shell =
      ChildProcess{.program = Path("/bin/sh"), .arguments = {"-c", command}, .folder = HostFolders().home()}
          .run();
  return shell ? std::strtoll(shell->output.c_str(), nullptr, 10) : -1;
}

class SystemDataBreakdownTest : public testing::Test {
 protected:
  /// Writes a file of some blocks below the home folder and gives the room it takes.
  std::int64_t write(std::string_view name, int blocks = 1) const {
    // The size comes from the file system and not from the length written, because the scanner
    // counts allocated space. Tests therefore compare with what this returns instead of
    // multiplying blocks by 4096.
    return FileStatus::of(home_.write(name, std::string(static_cast<size_t>(blocks) * 4096, 'x')))
        ->allocatedSize;
  }

  // The budget limits how many files are counted, not how many bytes: the default of 1000 is ample
  // for a test that writes one file of 700 blocks. Progress is ignored here.
  SystemDataBreakdown measure(SystemDataMeasurementScope scope = everything,
                              std::int64_t budget = 1000) const {
    return SystemDataBreakdownScanner(home_.path(), system_.path(), budget).breakdown(scope, [](auto&) {});
  }
  // Finds the piece by the number of its kind, which holds only while the breakdown has a piece
  // for each kind in the order of the enum. A scope that gives fewer pieces, such as
  // otherAppDataOnly, must be read from the list itself.
  SystemDataPiece measure(SystemDataPieceKind kind, SystemDataMeasurementScope scope = everything,
                          std::int64_t budget = 1000) const {
    return measure(scope, budget).pieces.at(static_cast<size_t>(kind));
  }

  const TestHome home_;
  // Takes the place of "/", so that proc/swaps, var/log and the like are what a test writes and
  // not what the machine has.
  const TestFolder system_;
};

}  // namespace

// Pieces must not overlap, or the same bytes would be added twice. Where a root of one piece lies
// inside a root of another, the outer piece has to name it among its excluded subpaths.
TEST(SystemDataPieceDefinition, MeasuresNothingTwice) {
  const TestFolder system;
  // The table has one partition and one file. The partition takes no room in a file system and
  // must not become a root. The kernel writes a space in a name as \040, so "/swap\040file" has to
  // be read as "swap file" and looked up below the system folder.
  system.write(
      "proc/swaps",
      "Filename\tType\t\tSize\tUsed\tPriority\n/dev/sda3 partition 9 0 -1\n/swap\\040file file 9 0 -2\n");
  const auto definitions = SystemDataPieceDefinition::definitions(Path("/h/a/"), system.path());
  const auto of = [&](SystemDataPieceKind kind) { return definitions.at(static_cast<size_t>(kind)); };
  ASSERT_THAT(definitions, SizeIs(12));
  EXPECT_THAT(of(userCaches).roots, ElementsAre(Path("/h/a/Library/Caches"), Path("/h/a/.cache")));
  // A superset is enough here, so further exclusions can be added without touching this test. The
  // ones listed belong to other pieces.
  EXPECT_THAT(of(userCaches).excludedSubpaths,
              IsSupersetOf({Path("/h/a/Library/Caches/Homebrew"), Path("/h/a/Library/Caches/pip"),
                            Path("/h/a/Library/Caches/pypoetry/virtualenvs"), Path("/h/a/.cache/go-build"),
                            Path("/h/a/.cache/JetBrains"), Path("/h/a/.cache/xournalpp/errorlogs")}));
  EXPECT_THAT(
      of(applicationSupport).excludedSubpaths,
      IsSupersetOf({Path("/h/a/Library/Application Support/MobileSync"), Path("/h/a/.local/share/Trash"),
                    Path("/h/a/.local/share/docker"), Path("/h/a/.local/share/pnpm/store")}));
  EXPECT_THAT(of(deviceSoftwareUpdates).roots, SizeIs(3));
  EXPECT_THAT(of(swapAndSleepImage).roots, ElementsAre(system / "swap file"));
  EXPECT_THAT(of(systemCachesAndLogs).roots, ElementsAre(system / "var/cache", system / "var/log"));

  // The first two roots of the images piece lie in places where other programs keep their data.
  // The order of the roots matters to the checks below: the container piece must exclude these two
  // and the third path, in that order, and the images piece must mark the same three as other
  // apps' data.
  const std::vector<Path> images = of(containerAndVMImages).roots;
  const Path boxes("/h/a/.var/app/org.gnome.Boxes/data/gnome-boxes");
  EXPECT_THAT(of(appContainers).excludedSubpaths, ElementsAre(images[0], images[1], boxes));
  EXPECT_THAT(of(containerAndVMImages).otherAppDataRoots, ElementsAre(images[0], images[1], boxes));
  EXPECT_EQ(of(appContainers).otherAppDataRoots, of(appContainers).roots);
  // Together with the two checks above, this says that the container piece and the images piece
  // are the only ones with roots that can be held back.
  EXPECT_EQ(std::ranges::count_if(definitions, [](auto& each) { return !each.otherAppDataRoots.empty(); }),
            2);
}

// The piece should have 3 + 2 + 2 + 1 = 8 blocks. The 9 blocks in the excluded folder go to
// developerCaches, and the 50 behind the symbolic link go nowhere, as links aren't followed.
TEST_F(SystemDataBreakdownTest, CountsEachFileOnceAndLeavesOthersPiecesAlone) {
  const std::int64_t first = write("Library/Caches/app/.hidden/file", 3),
                     second = write("Library/Caches/b", 2), third = write("Library/Caches/a", 2),
                     small = write("Library/Caches/tiny", 1),
                     brew = write("Library/Caches/Homebrew/bottle", 9);
  write("elsewhere/large", 50);
  const Path caches = home_ / "Library/Caches";
  // A second name for the 3-block file. Whichever name the scanner meets first gets the bytes, so
  // the check of the largest child below compares its size and not its name.
  fs::create_hard_link((caches / "app/.hidden/file").bytes(), (caches / "zlink").bytes());
  fs::create_directory_symlink((home_ / "elsewhere").bytes(), (caches / "link").bytes());
  fs::create_directory((caches / "empty").bytes());

  const SystemDataPiece piece = measure(userCaches);
  EXPECT_EQ(piece.measurement, (Measurement{Measurement::exact, first + second + third + small}));
  EXPECT_THAT(piece.rootMeasurements, ElementsAre(SystemDataChild{"~/Library/Caches", piece.measurement}));
  // Three children are listed at most: "tiny" drops out although it has a block. Of the two with
  // equal size, "a" comes before "b", so ties go by name.
  ASSERT_THAT(piece.largestChildren, SizeIs(3));
  EXPECT_EQ(piece.largestChildren[0].measurement, (Measurement{Measurement::exact, first}));
  EXPECT_EQ(piece.largestChildren[1], (SystemDataChild{"a", {Measurement::exact, third}}));
  EXPECT_EQ(piece.largestChildren[2].name, "b");

  const SystemDataPiece developer = measure(developerCaches);
  EXPECT_EQ(developer.measurement, (Measurement{Measurement::exact, brew}));
  EXPECT_THAT(developer.largestChildren, IsEmpty());
}

// Tells apart the answers other than a plain exact number: atLeast when a root was passed over,
// unknown when nothing can be said, and absent when there is nothing to measure.
TEST_F(SystemDataBreakdownTest, MeasuresWhatTheSystemKeeps) {
  system_.write("proc/swaps", "Filename Type Size Used Priority\n/swapfile file 9 0 -2\n");
  const Path swap = system_.write("swapfile", std::string(8192, 'x'));
  system_.write("var/log/messages");
  // The link leads to var/log, the piece's other root. Following it would count the log twice, so
  // the root is passed over and counted in symlinkedRootCount, and the piece can promise no more
  // than a lower bound.
  fs::create_directory_symlink("log", (system_ / "var/cache").bytes());
  const SystemDataPiece piece = measure(swapAndSleepImage);
  EXPECT_EQ(piece.measurement, (Measurement{Measurement::exact, FileStatus::of(swap)->allocatedSize}));
  // A root outside the home folder is named by its full path, while one inside it is shortened to
  // begin with "~".
  EXPECT_EQ(piece.rootMeasurements.at(0).name, swap.bytes());

  const SystemDataPiece logs = measure(systemCachesAndLogs);
  EXPECT_EQ(logs.measurement.kind, Measurement::atLeast);
  EXPECT_EQ(logs.symlinkedRootCount, 1);
  EXPECT_THAT(logs.rootMeasurements, SizeIs(1));
  EXPECT_EQ(measure(operatingSystem).measurement, Measurement{Measurement::unknown});
  EXPECT_EQ(measure(userLogs).measurement, Measurement{Measurement::absent});
}

// Reading a right total isn't enough here, since a folder could be opened and its contents
// dropped. The kernel is asked instead whether one of the closed folders was opened at all.
TEST_F(SystemDataBreakdownTest, NeverLooksIntoWhatIsProtectedOrHeldBack) {
  const Path support = home_ / "Library/Application Support";
  const std::int64_t seen = write("Library/Application Support/App/data");
  std::vector<Path> closed = {support / "CloudDocs", support / "App/Old.photoslibrary",
                              support / "MobileSync", home_ / "Library/Containers",
                              home_ / "Library/Containers/com.docker.docker"};
  for (const Path& folder : closed)
    write(home_.path().relativeName(folder)->data() + std::string("/in/file"));

  // Without IN_NONBLOCK the read below would wait forever in the good case, in which there is no
  // event. The watches are set after the files are written, as writing them would cause events of
  // its own.
  const Descriptor watch(inotify_init1(IN_NONBLOCK | IN_CLOEXEC));
  ASSERT_TRUE(watch);
  for (const Path& folder : closed) ASSERT_GE(inotify_add_watch(watch.get(), folder.c_str(), IN_OPEN), 0);
  // This scope leaves other apps' data for later, so Library/Containers has to stay shut along
  // with the protected folders.
  const auto pieces = measure(withoutOtherAppData).pieces;
  char event[4096];
  // With an empty queue a non-blocking read fails and gives -1. A single opening would give the
  // size of an event instead.
  EXPECT_EQ(read(watch.get(), event, sizeof event), -1) << "a closed folder was opened";

  const SystemDataPiece& piece = pieces.at(static_cast<size_t>(applicationSupport));
  EXPECT_EQ(piece.measurement, (Measurement{Measurement::atLeast, seen}));
  EXPECT_TRUE(piece.skippedProtectedContent);
  EXPECT_EQ(piece.largestChildren, (std::vector<SystemDataChild>{{"App", {Measurement::exact, seen}}}));
  const SystemDataPiece& containers = pieces.at(static_cast<size_t>(appContainers));
  // Roots that were held back make the piece notMeasuredYet and not zero or absent, so a caller
  // can tell that a later scan with otherAppDataOnly may still find something.
  EXPECT_EQ(containers.measurement, Measurement{Measurement::notMeasuredYet});
  EXPECT_EQ(containers.deferredOtherAppDataRootCount, 4);
}

TEST_F(SystemDataBreakdownTest, MeasuresOtherAppsDataWhenItMay) {
  const std::int64_t disk = write("Library/Containers/com.docker.docker/vm/data.img", 4);
  const std::int64_t parallels = write("Parallels/disk", 2);
  const std::int64_t app = write("Library/Containers/com.example.app/file");
  // The images piece has roots of both sorts. Without other apps' data it can count just the 2
  // blocks in Parallels, and says atLeast because the 4-block image was held back.
  const auto held = measure(containerAndVMImages, withoutOtherAppData);
  EXPECT_EQ(held.measurement, (Measurement{Measurement::atLeast, parallels}));
  // The second pass gives the two pieces that have such roots and measures them whole: the images
  // piece has 4 + 2 = 6 blocks and not just the 4 that were missing. Its result can thus replace
  // the earlier piece instead of being added to it.
  const auto pieces = measure(otherAppDataOnly).pieces;
  ASSERT_THAT(pieces, SizeIs(2));
  EXPECT_EQ(pieces[0].kind, appContainers);
  EXPECT_EQ(pieces[0].measurement, (Measurement{Measurement::exact, app}));
  EXPECT_EQ(pieces[1].measurement, (Measurement{Measurement::exact, disk + parallels}));
}

TEST_F(SystemDataBreakdownTest, MeasuresWhatProgramsOfThisDesktopKeep) {
  // The sizes differ so that a file sorted into the wrong piece changes a sum. Caches should get 2
  // + 8 = 10 blocks, and application support 6 + 3 + 9 + 11 = 29, the 11 being the token with its
  // pictures.
  const std::int64_t pages = write(".cache/mozilla/x", 2), chats = write(".cache/lm-studio/x", 3),
                     site = write(".cache/epiphany/WebKitCache/x", 8),
                     offline = write(".cache/epiphany/CacheStorage/x", 9),
                     login = write(".cache/unheard-of/token") + write(".cache/unheard-of/pictures/x", 10),
                     build = write(".cache/go-build/x", 4), app = write(".var/app/org.example.App/data/x", 5),
                     game = write(".local/share/game/x", 6), disk = write("VirtualBox VMs/Debian/x.vdi", 7);
  // The first belongs to the Trash and is excluded from application support. The second is
  // protected, which is why that piece says atLeast below although its other files were counted.
  for (const char* elsewhere : {".local/share/Trash/files/x", ".local/share/keyrings/x"}) write(elsewhere);
  using enum Measurement::Kind;
  // Only what a check offers counts as caches.
  EXPECT_EQ(measure(userCaches).measurement, (Measurement{exact, pages + site}));
  EXPECT_EQ(measure(developerCaches).measurement, (Measurement{exact, build}));
  EXPECT_EQ(measure(appContainers).measurement, (Measurement{exact, app}));
  const SystemDataPiece support = measure(applicationSupport);
  EXPECT_EQ(support.measurement, (Measurement{atLeast, game + chats + offline + login}));
  // In order these have 11, 9 and 6 blocks, so the 3 of lm-studio don't make the list. A folder
  // that is shared out among pieces gives a child with a longer name, as epiphany/CacheStorage
  // shows.
  EXPECT_THAT(support.largestChildren, ElementsAre(SystemDataChild{"unheard-of", {exact, login}},
                                                   SystemDataChild{"epiphany/CacheStorage", {exact, offline}},
                                                   SystemDataChild{"game", {exact, game}}));
  EXPECT_EQ(measure(containerAndVMImages).measurement, (Measurement{exact, disk}));
}

// Compares the scanner with the system's own tools on a home folder that spans two disks and has
// hard links across pieces and a sparse file.
TEST_F(SystemDataBreakdownTest, SaysWhatDuAndDfSay) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  const Path caches = home_.makeFolder(".cache");
  const auto check = [&] {
    startPrivateMounts();
    // The disk has to be mounted before anything is written to .cache, since a mount hides what
    // the folder held before.
    mountDisk(caches, 20);
    write(".cache/uv/library", 700);
    write(".cache/firefox/page", 90);
    write(".local/share/editor/data", 50);
    write(".config/editor/index", 40);
    fs::create_directories((home_ / ".cache/firefox/more").bytes());
    // One file of 700 blocks with names in two different pieces. A scan that kept track of files
    // for each piece alone would add it twice.
    fs::create_hard_link((caches / "uv/library").bytes(), (caches / "firefox/more/library").bytes());
    write(".local/share/pnpm/store/package", 300);
    fs::create_directories((home_ / ".local/share/pnpm/global").bytes());
    fs::create_hard_link((home_ / ".local/share/pnpm/store/package").bytes(),
                         (home_ / ".local/share/pnpm/global/package").bytes());
    // The file claims 1 GiB but has hardly any blocks. Counting lengths instead of allocated space
    // would put the sum far beyond what du says.
    fs::resize_file(home_.write(".cache/firefox/sparse").bytes(), 1 << 30);

    const SystemDataBreakdown breakdown = measure();
    std::int64_t sum = 0;
    for (const SystemDataPiece& piece : breakdown.pieces) sum += piece.measurement.bytes;
    // A single du gets all names at once, because it counts a file with several names once only
    // within one run. The names are separated by null bytes, so spaces in them do no harm, and the
    // last line has the total in bytes.
    const std::string files =
        "find .cache .config .local -type f -print0 | du -cB1 --files0-from=- | tail -n1";
    EXPECT_EQ(sum, numberFrom(files)) << "each file counts once";
    const SystemDataPiece& support = breakdown.pieces.at(static_cast<size_t>(applicationSupport));
    // 50 blocks of data and 40 of settings. The 300 blocks that pnpm/global shares with the store
    // are counted for the store, so here they just set hasFilesCountedElsewhere, and the piece
    // stays exact.
    EXPECT_EQ(support.measurement, (Measurement{Measurement::exact, 90 * 4096}));
    EXPECT_TRUE(support.hasFilesCountedElsewhere);
    EXPECT_FALSE(breakdown.pieces.front().hasFilesCountedElsewhere);

    // The home folder and .cache lie on different disks, and df adds up the sizes of both in its
    // last line.
    EXPECT_EQ(breakdown.disks.totalBytes, numberFrom("df -B1 --total --output=size . .cache | tail -n1"));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(SystemDataBreakdownTest, CountsAsLogsOnlyWhatACheckOffers) {
  // The two logs make 3 blocks. The pictures lie in the same program's folder but count as caches,
  // so the folder is split between two pieces and the child is called "shotwell/thumbs".
  const std::int64_t log = write(".cache/shotwell/a.log", 2), more = write(".cache/shotwell/b.log"),
                     pictures = write(".cache/shotwell/thumbs/1.png", 9);
  write(".cache/simple-scan/autosaves/page", 5);
  const SystemDataPiece logs = measure(userLogs);
  EXPECT_EQ(logs.measurement, (Measurement{Measurement::exact, log + more}));
  EXPECT_EQ(logs.largestChildren.at(0).name, "a.log");
  EXPECT_EQ(measure(userCaches).largestChildren.at(0),
            (SystemDataChild{"shotwell/thumbs", {Measurement::exact, pictures}}));
}

TEST_F(SystemDataBreakdownTest, LeavesOutWhatPebbloItselfRemembers) {
  const std::int64_t data = write(".local/share/editor/data");
  // The program's own files are left out silently: the piece stays exact and
  // skippedProtectedContent stays false, so its own bookkeeping doesn't make the result look
  // incomplete. In .config they are single files among those of others, and the lock has to be
  // known as well.
  for (const char* own : {".local/share/Tidewell/history.json", ".config/com.veltmark.Tidewell.json",
                          ".config/com.veltmark.Tidewell.json.lock"})
    write(own);
  const SystemDataPiece support = measure(applicationSupport);
  EXPECT_EQ(support.measurement, (Measurement{Measurement::exact, data}));
  EXPECT_FALSE(support.skippedProtectedContent);
}

TEST_F(SystemDataBreakdownTest, KnowsOfWhatOnlyTheAdministratorMayMeasure) {
  fs::create_directories((system_ / "var/lib/docker").bytes());
  // Mode 0 shuts the folder even to its owner, unless that is root. The system folder above it is
  // opened, so that another user can get as far as the closed one and the test fails for no other
  // reason.
  fs::permissions((system_ / "var/lib/docker").bytes(), fs::perms(0));
  fs::permissions(system_.path().bytes(), fs::perms(0755));
  const auto check = [&] {
    // Root may read in spite of the mode, so the child takes on another user first. For anyone
    // else the mode is enough.
    ASSERT_TRUE(geteuid() != 0 || seteuid(65534) == 0) << "nothing is closed to root";
    EXPECT_EQ(measure(containerAndVMImages).measurement, Measurement{Measurement::unknown});
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

// Covers a closed folder at three depths: within a child, as a child, and as a root.
TEST_F(SystemDataBreakdownTest, TellsThatItCouldNotReadEverything) {
  write("Library/Caches/open/file");
  write("Library/Caches/open/closed/file");
  write("Library/Caches/shut/file");
  write("Library/Logs/file");
  for (const char* folder : {"Library/Caches/open/closed", "Library/Caches/shut", "Library/Logs"})
    fs::permissions((home_ / folder).bytes(), fs::perms(0));
  // After the switch to another user these have to let that user through. The empty name stands
  // for the home folder itself.
  for (const char* folder : {"", "Library", "Library/Caches", "Library/Caches/open"})
    fs::permissions((home_ / folder).bytes(), fs::perms(0755));
  const auto check = [&] {
    ASSERT_TRUE(geteuid() != 0 || seteuid(65534) == 0) << "nothing is closed to root";
    const SystemDataPiece caches = measure(userCaches);
    EXPECT_EQ(caches.measurement.kind, Measurement::atLeast);
    // The closed child "shut" isn't listed, since nothing is known of its size. "open" is listed
    // with a lower bound because of the closed folder in it.
    ASSERT_THAT(caches.largestChildren, SizeIs(1));
    EXPECT_EQ(caches.largestChildren[0].name, "open");
    EXPECT_EQ(caches.largestChildren[0].measurement.kind, Measurement::atLeast);
    const SystemDataPiece logs = measure(userLogs);
    // Here the only root there is can't be read, so there isn't even a lower bound. That differs
    // from absent, which a missing folder gives.
    EXPECT_EQ(logs.measurement, Measurement{Measurement::unknown});
    EXPECT_EQ(logs.unreadableRootCount, 1);
  };
  EXPECT_TRUE(Fork(check).succeeded());
  // An ordinary user can't empty a folder of mode 0, so they are opened again before the home
  // folder goes away.
  for (const char* folder : {"Library/Caches/open/closed", "Library/Caches/shut", "Library/Logs"})
    fs::permissions((home_ / folder).bytes(), fs::perms(0755));
}

TEST_F(SystemDataBreakdownTest, StopsAtItsBudgetAndSaysSo) {
  home_.makeFolder("Library/Developer/Xcode/iOS DeviceSupport");
  const std::int64_t one = write(".npm/_cacache/1");
  for (const char* file : {".npm/_cacache/2", ".npm/_cacache/3", ".gradle/caches/4"}) write(file);
  // The empty first root costs nothing and is exact with 0 bytes. The next has three files, of
  // which two use up the budget, and the root after it is then not listed at all. The files are
  // equally large, so it doesn't matter which two come first.
  const SystemDataPiece exhausted = measure(developerCaches, everything, 2);
  EXPECT_EQ(exhausted.measurement, (Measurement{Measurement::atLeast, 2 * one}));
  EXPECT_THAT(
      exhausted.rootMeasurements,
      ElementsAre(SystemDataChild{"~/Library/Developer/Xcode/iOS DeviceSupport", {Measurement::exact}},
                  SystemDataChild{"~/.npm/_cacache", {Measurement::atLeast, 2 * one}}));
  // Four files fit a budget of 4 precisely and the result is exact: the budget counts as exceeded
  // only when there is one more file. Below zero nothing is counted, yet the answer is atLeast 0
  // and not absent.
  EXPECT_EQ(measure(developerCaches, everything, 4).measurement, (Measurement{Measurement::exact, 4 * one}));
  EXPECT_EQ(measure(developerCaches, everything, -1).measurement, (Measurement{Measurement::atLeast, 0}));
}

TEST_F(SystemDataBreakdownTest, GivesWhatWasReadyWhenItIsCancelled) {
  const SystemDataBreakdownScanner scanner(home_.path(), system_.path());
  std::vector<std::int64_t> told;
  const auto work = Task::detached(TaskPriority::utility, [&] {
    return scanner.breakdown(everything, [&](const SystemDataMeasurementProgress& progress) {
      told.push_back(progress.completedCount);
      EXPECT_EQ(progress.totalCount, 12);
      // The cancellation comes from within the report on the fourth piece. That piece is already
      // finished and is kept, and the scanner stops before the fifth.
      if (progress.piece.kind == developerCaches) Task::cancelCurrent();
    });
  });
  // wait() has to come before told is read, because the task fills that list while it runs.
  EXPECT_THAT(work.wait().pieces, SizeIs(4));
  EXPECT_THAT(told, ElementsAre(1, 2, 3, 4));
}
