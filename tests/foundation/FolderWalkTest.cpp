/*
 * Checks a folder walk against real files on disk: what it hands out, in which order, what it
 * reports as errors and where it stays out. Typically a case builds a small tree, sends it through
 * walk() and compares the paths found with those expected, without regard to order wherever
 * siblings occur. Cases that break off midway or steer the walk by level call FolderWalk::of
 * themselves. Those that change the user or mount something do so inside a Fork, so that the test
 * process keeps its own state.
 */
#include <fcntl.h>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/mount.h>
#include <sys/resource.h>
#include <unistd.h>

#include "foundation/Descriptor.h"
#include "foundation/FolderWalk.h"
#include "foundation/SilentFolders.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::UnorderedElementsAre;

namespace {

/// Reads on as `next` says and notes each entry's path below the folder.
std::vector<std::string> walk(const Path& folder, FolderWalkOptions options,
                              const std::function<void(FolderWalk::Entry&)>& look = {}) {
  std::vector<std::string> found;
  auto entries = FolderWalk::of(folder, std::move(options));
  EXPECT_TRUE(entries) << entries.error().message();
  if (!entries) return found;
  for (FolderWalk::Entry& entry : *entries) {
    // Noted before `look` runs, so an entry counts even if `look` then moves or deletes it. The
    // walk reads on only after `look` returns, which lets a case skip contents or change the disk
    // in between.
    found.emplace_back(*folder.relativeName(entry.path()));
    if (look) look(entry);
  }
  return found;
}

}  // namespace

/// Every promise holds whether folders are read ahead or not.
class FolderWalkTest : public testing::TestWithParam<int> {
 protected:
  // The callback captures `this`, so a walk must not outlive the test object. It goes on after
  // each error, so a case that allows none has to check errors_ itself.
  FolderWalkOptions options() {
    return {.threads = GetParam(), .onError = [this](const FileError& error) {
              errors_.push_back(error);
              return AfterError::goOn;
            }};
  }

  TestFolder folder_;
  std::vector<FileError> errors_;
};

// TEST_P cases run once with each value; the plain TEST cases below choose their own number of
// threads.
INSTANTIATE_TEST_SUITE_P(, FolderWalkTest, testing::Values(1, 4),
                         [](const auto& each) { return each.param == 1 ? "OneThread" : "ReadingAhead"; });

TEST_P(FolderWalkTest, LeavesOutWhatItsCallerDoesNotWant) {
  // Tool.APP counts as a package despite its capitals, while .app is a hidden folder with no name
  // before the dot: `unpacked` leaves out Tool.APP/b but still finds .app/c.
  for (const char* file : {".hidden/a", "Tool.APP/b", ".app/c", "plain/d", "plain/.e"}) folder_.write(file);
  FolderWalkOptions all = options(), visible = options(), unpacked = options(), shallow = options();
  visible.skipsHidden = unpacked.skipsPackageContents = shallow.isShallow = true;

  EXPECT_THAT(walk(folder_.path(), all),
              UnorderedElementsAre(".hidden", ".hidden/a", "Tool.APP", "Tool.APP/b", ".app", ".app/c",
                                   "plain", "plain/d", "plain/.e"));
  EXPECT_THAT(walk(folder_.path(), visible),
              UnorderedElementsAre("Tool.APP", "Tool.APP/b", "plain", "plain/d"));
  EXPECT_THAT(walk(folder_.path(), unpacked), UnorderedElementsAre(".hidden", ".hidden/a", "Tool.APP", ".app",
                                                                   ".app/c", "plain", "plain/d", "plain/.e"));
  EXPECT_THAT(walk(folder_.path(), shallow), UnorderedElementsAre(".hidden", "Tool.APP", ".app", "plain"));
  // The walked folder itself is neither hidden nor a package.
  EXPECT_THAT(walk(folder_ / ".hidden", visible), ElementsAre("a"));
  EXPECT_THAT(walk(folder_ / "Tool.APP", unpacked), ElementsAre("b"));
  // Skipping at each of the four top folders leaves just those four, the same as a shallow walk.
  EXPECT_THAT(walk(folder_.path(), all, [](auto& entry) { entry.skipDescendants(); }), testing::SizeIs(4));
}

TEST_P(FolderWalkTest, LooksIntoNoFolderThatItsCallerRefuses) {
  for (const char* file : {"closed/a", "open/closed/b", "open/shut/c"}) folder_.write(file);
  FolderWalkOptions choosy = options();
  // Refusing a folder keeps out its contents, not the folder itself, so "closed" and "open/shut"
  // are still found. The first test compares the whole path and so does not touch open/closed; the
  // second goes by name at any level.
  choosy.enters = [&](const Path& folder, int level) {
    EXPECT_EQ(level, folder.parent() == folder_.path() ? 1 : 2);
    return folder != folder_ / "closed" && folder.name() != "shut";
  };
  EXPECT_THAT(walk(folder_.path(), choosy),
              UnorderedElementsAre("closed", "open", "open/closed", "open/closed/b", "open/shut"));
}

TEST_P(FolderWalkTest, TellsWhatLiesBesideAnItem) {
  for (const char* file : {".hidden", "a/inner", "b"}) folder_.write(file);
  FolderWalkOptions visible = options();
  visible.skipsHidden = true;
  std::map<std::string, std::set<std::string>> around;
  // Names around an entry include those the walk leaves out: .hidden is never handed out here, yet
  // it must appear beside both "a" and "b".
  walk(folder_.path(), visible, [&](FolderWalk::Entry& entry) {
    const FolderNames& names = entry.namesAround();
    around[std::string(entry.name())] = {names.begin(), names.end()};
  });
  const std::set<std::string> all = {".hidden", "a", "b"};
  EXPECT_THAT(around, ElementsAre(Pair("a", all), Pair("b", all), Pair("inner", ElementsAre("inner"))));
}

TEST_P(FolderWalkTest, LeavesAnItemWithoutLosingTheNext) {
  // As 5 and 31 share no factor, the 100 files of each numbered folder spread over all 31
  // subfolders, which makes 131 entries below it. The folder "large" holds 2500 files directly.
  constexpr int large = 2500, nested = 100 + 31;
  for (int file = 0; file < large; ++file) folder_.write("large/" + std::to_string(file));
  for (int file = 0; file < 500; ++file)
    folder_.write(std::to_string(file % 5) + "/" + std::to_string(file % 31) + "/" + std::to_string(file));
  // These stop before the contents, just inside them, partway, and past their end. With 1500, a
  // numbered folder runs out at 131 while "large" is left with 1000 files unread; 5000 exhausts
  // both.
  for (const int taken : {0, 1, 40, 1500, 5000}) {
    auto entries = FolderWalk::of(folder_.path(), options());
    ASSERT_TRUE(entries);
    std::vector<std::string> items;
    while (const FolderWalk::Entry* item = entries->next()) {
      ASSERT_EQ(item->level(), 1);
      const Path path = item->path();
      items.emplace_back(path.name());
      int count = 0;
      while (count < taken) {
        // Gives null once nothing is left below level 1, without using up the next item at that
        // level. The outer loop relies on this to find all six items.
        const FolderWalk::Entry* inside = entries->nextBelow(1);
        if (!inside) break;
        EXPECT_TRUE(path.strictlyHolds(inside->path()));
        ++count;
      }
      EXPECT_EQ(count, std::min(taken, path.name() == "large" ? large : nested));
      // Gives up whatever is unread below the item. Afterwards nextBelow(1) must yield nothing,
      // and the next call of next() must yield a sibling at level 1 rather than a leftover from
      // inside.
      entries->returnTo(1);
      EXPECT_FALSE(entries->nextBelow(1));
    }
    EXPECT_THAT(items, UnorderedElementsAre("0", "1", "2", "3", "4", "large"));
  }
}

TEST_P(FolderWalkTest, NeverFollowsALink) {
  const TestFolder outside;
  outside.write("secret");
  folder_.write("folder/file");
  fs::create_directory_symlink(outside.path().bytes(), (folder_ / "out").bytes());
  // Relative to "folder", this link leads back to the walked folder, so following it would go
  // round in a circle. The link to itself and the dangling one cannot be resolved at all, yet they
  // are listed without an error.
  fs::create_directory_symlink("..", (folder_ / "folder/up").bytes());
  fs::create_symlink("itself", (folder_ / "itself").bytes());
  fs::create_symlink("nothing", (folder_ / "dangling").bytes());
  EXPECT_THAT(walk(folder_.path(), options()),
              UnorderedElementsAre("folder", "folder/file", "folder/up", "out", "itself", "dangling"));
  EXPECT_THAT(errors_, IsEmpty());
  EXPECT_FALSE(FolderWalk::of(folder_ / "out"));
  // To the system, a trailing slash asks for the folder behind a link, so this spelling has to be
  // refused as well.
  EXPECT_FALSE(FolderWalk::of(folder_ / "out/"));
}

TEST_P(FolderWalkTest, KeepsNamesThatAreNoText) {
  // The byte ff occurs nowhere in UTF-8 and c3 begins a sequence that is not finished. Finding the
  // item again by its path shows that the bytes came through unchanged.
  const std::string name = "line\nbreak \xff\xc3";
  folder_.write(name + "/" + name);
  EXPECT_THAT(walk(folder_.path(), options(), [](auto& entry) { EXPECT_TRUE(itemExists(entry.path())); }),
              ElementsAre(name, name + "/" + name));
}

TEST_P(FolderWalkTest, KeepsOneOrderWhateverIsReadAhead) {
  for (int file = 0; file < 600; ++file)
    folder_.write(std::to_string(file % 7) + "/" + std::to_string(file % 31) + "/" + std::to_string(file));
  // So many that they are read in parts.
  for (int file = 0; file < 2500; ++file) folder_.makeFolder("3/many/" + std::to_string(file));
  for (int file = 0; file < 2500; file += 50) folder_.write("3/many/" + std::to_string(file) + "/inner");
  // Skipping must not mix up what was read ahead of it.
  const auto skipSome = [](FolderWalk::Entry& entry) {
    // Inode numbers stay the same between the two walks, so both skip the same folders.
    if (entry.status().inode % 3 == 0) entry.skipDescendants();
  };
  // Vectors compare element by element, so this demands the same order, not just the same entries.
  EXPECT_EQ(walk(folder_.path(), options()), walk(folder_.path(), {}));
  EXPECT_EQ(walk(folder_.path(), options(), skipSome), walk(folder_.path(), {}, skipSome));

  std::vector<std::string> above;
  walk(folder_.path(), options(), [&](auto& entry) {
    // Cuts the way back to the parents of this entry. After /3/many/7, an entry "8" at level 3
    // keeps "3" and "many" and gives /3/many/8. An entry handed out under the wrong folder would
    // not match its own path.
    above.resize(static_cast<size_t>(entry.level()) - 1);
    above.emplace_back(entry.name());
    std::string way;
    for (const auto& name : above) way += "/" + name;
    EXPECT_EQ(entry.path().bytes(), folder_.path().bytes() + way) << "contents must follow their folder";
  });
}

TEST_P(FolderWalkTest, ReportsAFolderItCannotListAfterHandingItOut) {
  for (const char* file : {"closed/a", "open/b"}) folder_.write(file);
  // The walk may run as another user below, who must be able to list the test folder itself; only
  // "closed" may fail.
  fs::permissions(folder_.path().bytes(), fs::perms(0755));
  fs::permissions((folder_ / "closed").bytes(), fs::perms(0));
  const auto check = [&] {
    ASSERT_TRUE(geteuid() != 0 || seteuid(65534) == 0) << "nothing is closed to root";
    std::vector<std::string> found;
    FolderWalkOptions reporting = {.threads = GetParam(), .onError = [&](const FileError& error) {
                                     // Reading ahead may meet the error early, but it must be told
                                     // right after the folder was handed out, before any other
                                     // entry.
                                     EXPECT_EQ(found.back(), "closed");
                                     EXPECT_EQ(error, (FileError{EACCES, folder_ / "closed"}));
                                     found.push_back("error");
                                     return AfterError::goOn;
                                   }};
    const auto note = [&](FolderWalk::Entry& entry) { found.emplace_back(entry.name()); };
    walk(folder_.path(), reporting, note);
    EXPECT_THAT(found, UnorderedElementsAre("closed", "error", "open", "b"));

    found.clear();
    // Once the callback answers stop, no entry may follow, so "stop" stays last.
    reporting.onError = [&](const FileError&) { return found.push_back("stop"), AfterError::stop; };
    walk(folder_.path(), reporting, note);
    EXPECT_EQ(found.back(), "stop");
    EXPECT_EQ(FolderWalk::of(folder_ / "closed").error(), (FileError{EACCES, folder_ / "closed"}));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_P(FolderWalkTest, LeavesOutWhatVanishesMeanwhile) {
  for (int file = 0; file < 50; ++file) folder_.write("folder " + std::to_string(file) + "/file");
  const auto found = walk(folder_.path(), options(), [&](auto& entry) {
    // Deletes each folder just after it was handed out. Its file may still turn up if it was read
    // ahead, hence at least 50 entries rather than an exact count. Either way the loss is no
    // error.
    if (entry.level() == 1) fs::remove_all(entry.path().bytes());
  });
  EXPECT_THAT(errors_, IsEmpty());
  EXPECT_GE(found.size(), 50U);
}

TEST(FolderWalk, IsNotLedAstrayByWhatTakesAFoldersPlace) {
  const TestFolder folder, outside;
  outside.write("secret");
  for (const char* file : {"link/a", "other/b"}) folder.write(file);
  std::vector<int> errors;
  const auto found = walk(
      folder.path(),
      {.onError = [&](const FileError& error) { return errors.push_back(error.code), AfterError::goOn; }},
      [&](auto& entry) {
        const std::string path = entry.path().bytes();
        // Moved rather than deleted, the old folder keeps its inode number, so the new one cannot
        // get the same. Renaming works only if both test folders lie on one volume.
        fs::rename(path, outside.path().bytes() + "/" + std::string(entry.name()));
        if (entry.name() == "link") {
          fs::create_directory_symlink(outside.path().bytes(), path);
        } else {
          fs::create_directory(path);
        }
      });
  EXPECT_THAT(found, UnorderedElementsAre("link", "other"));
  // ENOTDIR comes from the link, which is not followed, and ESTALE from the new folder, which is a
  // real one but not the one handed out.
  EXPECT_THAT(errors, UnorderedElementsAre(ENOTDIR, ESTALE));
}

TEST_P(FolderWalkTest, StaysOnItsVolumeUnlessToldOtherwise) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  folder_.write("source/precious");
  const Path bound = folder_.makeFolder("tree/bound"), disk = folder_.makeFolder("tree/disk");
  const auto check = [&] {
    startPrivateMounts();
    // A bind mount shows the same file system again, with the same device number, so comparing
    // device numbers alone would miss it. The tmpfs below has a number of its own.
    ASSERT_EQ(mount((folder_ / "source").c_str(), bound.c_str(), nullptr, MS_BIND, nullptr), 0);
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
    fs::create_directory((disk / "file").bytes());
    const auto isElsewhere = [](auto& entry) { EXPECT_TRUE(entry.isOnOtherVolume()); };
    EXPECT_THAT(walk(folder_ / "tree", options(), isElsewhere), UnorderedElementsAre("bound", "disk"));
    EXPECT_THAT(walk(folder_ / "tree", {.entersOtherVolumes = true, .threads = GetParam()}, isElsewhere),
                UnorderedElementsAre("bound", "bound/precious", "disk", "disk/file"));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_P(FolderWalkTest, DoesNotWaitForWhatIsMountedInside) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  folder_.write("tree/folder/file");
  const Path silent = folder_.makeFolder("tree/folder/inside/silent");
  const auto check = [&] {
    startPrivateMounts();
    if (!mountSilentFolder(silent)) return;
    // The mount point must be listed and recognised as another volume without waiting for it to
    // answer. A walk that tried to look inside could hang here.
    EXPECT_THAT(walk(folder_ / "tree", options(),
                     [&](auto& entry) { EXPECT_EQ(entry.isOnOtherVolume(), entry.path() == silent); }),
                UnorderedElementsAre("folder", "folder/file", "folder/inside", "folder/inside/silent"));
    EXPECT_TRUE(doesAnswer(silent.parent()));
    EXPECT_FALSE(doesAnswer(silent / "below"));
    EXPECT_EQ(silentFolders(), std::vector{silent});
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_P(FolderWalkTest, TakesTheFilesOfALayeredVolumeForItsOwn) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  folder_.write("disk/folder/file");
  const Path memory = folder_.makeFolder("memory"), both = folder_.makeFolder("both");
  const auto check = [&] {
    startPrivateMounts();
    ASSERT_EQ(mount("none", memory.c_str(), "tmpfs", 0, nullptr), 0);
    // The first layer lies on top, so the empty tmpfs covers the disk, and the file comes from the
    // lower one. With layers on different file systems, overlay files may report another device
    // number than their folders, which must not make them count as elsewhere.
    const std::string layers = "lowerdir=" + memory.bytes() + ':' + (folder_ / "disk").bytes();
    if (mount("overlay", both.c_str(), "overlay", 0, layers.c_str()) != 0) return;  // Not everywhere.
    EXPECT_THAT(walk(both, options(), [](auto& entry) { EXPECT_FALSE(entry.isOnOtherVolume()); }),
                UnorderedElementsAre("folder", "folder/file"));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(FolderWalk, GoesDeeperThanPathsAndDescriptorsReach) {
  const TestFolder tree;
  constexpr int depth = 5000, levelsPerNeighbour = 500;
  const char *name = "a folder with a long name", *neighbour = "neighbour";
  Descriptor folder = *Descriptor::open(tree.path(), O_RDONLY);
  for (int level = 0; level < depth; ++level) {
    // Goes down by descriptor because the path soon exceeds what a system call accepts: each level
    // adds 26 bytes, 25 for the name and one for the slash.
    ASSERT_EQ(mkdirat(folder.get(), name, 0700), 0);
    ASSERT_TRUE(level % levelsPerNeighbour != 0 || mkdirat(folder.get(), neighbour, 0700) == 0);
    folder = Descriptor(openat(folder.get(), name, O_RDONLY | O_CLOEXEC));
  }

  rlimit usual;
  getrlimit(RLIMIT_NOFILE, &usual);
  // Far fewer descriptors than levels, so the walk cannot keep one open for each. The hard limit
  // stays as it was, or the usual soft limit could not be restored afterwards.
  const rlimit few = {150, usual.rlim_max};
  setrlimit(RLIMIT_NOFILE, &few);
  for (const int threads : {1, 4}) {
    int count = 0;
    size_t longest = 0;
    const auto fail = [](const FileError& error) {
      ADD_FAILURE() << error.message();
      return AfterError::stop;
    };
    auto entries = FolderWalk::of(tree.path(), {.threads = threads, .onError = fail});
    for (auto& entry : *entries) {
      ++count;
      if (entry.level() == depth) longest = std::max(longest, entry.path().bytes().size());
    }
    // Neighbours are made at levels 0, 500 and so on up to 4500, ten in all, which gives 5010
    // entries.
    EXPECT_EQ(count, depth + depth / levelsPerNeighbour);
    EXPECT_GT(longest, size_t{depth} * 26);

    // One that ends at the bottom must not come back up one call inside the other.
    entries = FolderWalk::of(tree.path(), {.threads = threads});
    while (entries->next()->level() < depth) continue;
  }
  setrlimit(RLIMIT_NOFILE, &usual);

  // The paths are too long for the test folder to remove them.
  for (int level = 0; level < depth; ++level) {
    // Climbs from the deepest folder, removing on each level the folder just left. Where there is
    // no neighbour, its removal fails and is ignored.
    folder = Descriptor(openat(folder.get(), "..", O_RDONLY | O_CLOEXEC));
    unlinkat(folder.get(), name, AT_REMOVEDIR);
    unlinkat(folder.get(), neighbour, AT_REMOVEDIR);
  }
}

TEST_P(FolderWalkTest, EndsWhereverItsCallerStops) {
  for (int file = 0; file < 500; ++file)
    folder_.write(std::to_string(file % 50) + "/" + std::to_string(file));
  // The tree has 550 entries, so every count stops short of the end and the walk is destroyed
  // while there is more to read, even before its first entry.
  for (const int count : {0, 1, 2, 100, 400}) {
    auto entries = FolderWalk::of(folder_.path(), options());
    ASSERT_TRUE(entries);
    for (int taken = 0; taken < count; ++taken) ASSERT_TRUE(entries->next());
  }
}
