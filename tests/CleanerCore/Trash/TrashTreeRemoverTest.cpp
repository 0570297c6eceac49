/*
 * Builds real folder trees on disk, lets TrashTreeRemover empty them and checks both the tally it
 * returns and what is left. The question whether to stop, which the remover asks as it works,
 * serves the tests as a hook: there they count what remains, rename folders halfway or note the
 * calling thread. Whatever changes the user or the mounts runs in a Fork, so the test process
 * keeps its own, and the parent then asks whether the child succeeded.
 */
#include <atomic>
#include <cerrno>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

#include "CleanerCore/Trash/TrashTreeRemover.h"
#include "foundation/Files.h"
#include "foundation/FolderWalk.h"
#include "foundation/HeldItem.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;

namespace {

TrashRemovalTally empty(const Path& folder, const std::function<bool()>& shouldStop = [] { return false; }) {
  return TrashTreeRemover(shouldStop).removeContents(HeldItem::at(folder).value());
}

// Counts direct children only and throws when the folder is missing, so an expected 0 also proves
// that the folder itself still exists.
std::ptrdiff_t countIn(const Path& folder) {
  return std::distance(fs::directory_iterator(folder.bytes()), fs::directory_iterator());
}

void writeMany(const TestFolder& folder, int count) {
  for (int index = 0; index < count; ++index) folder.write("item/" + std::to_string(index));
}

}  // namespace

TEST(TrashTreeRemover, EmptiesAFolderAndNothingThatLinksLeadTo) {
  const TestFolder folder;
  const Path outside = folder.write("outside/file").parent();
  // The byte FF never occurs in UTF-8, so names have to pass through as raw bytes.
  folder.write("item/a/b/\xFF");
  fs::create_directory_symlink(outside.bytes(), (folder / "item/a/link").bytes());
  fs::create_symlink("nowhere", (folder / "item/dangling").bytes());
  const auto tally = empty(folder / "item");
  EXPECT_FALSE(tally.firstFailure);
  EXPECT_TRUE(tally.removedAnyEntry);
  EXPECT_EQ(countIn(folder / "item"), 0);
  EXPECT_EQ(countIn(outside), 1);
  EXPECT_FALSE(empty(folder / "item").removedAnyEntry);
}

TEST(TrashTreeRemover, RemovesWhatSomebodyKeepsReadOnly) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can become someone else.";
  const TestFolder folder;
  const Path inner = folder.write("item/module@v1/file").parent();
  // Mode 0555 takes the write permission from the folders too, and without it not even their owner
  // can unlink what they hold. Each call returns 0 or -1, so the sum is 0 only if both worked.
  for (const Path& each : {folder / "item", inner, inner / "file"})
    ASSERT_EQ(chown(each.c_str(), 65534, 65534) + chmod(each.c_str(), 0555), 0);
  fs::permissions(folder.path().bytes(), fs::perms(0755));
  Fork user([&] {
    ASSERT_EQ(setresuid(65534, 65534, 65534), 0);
    EXPECT_FALSE(empty(folder / "item").firstFailure);
  });
  EXPECT_TRUE(user.succeeded());
  EXPECT_EQ(countIn(folder / "item"), 0);
}

TEST(TrashTreeRemover, AsksWhetherToStopEvery64Entries) {
  const TestFolder folder;
  const Path item = folder / "item";
  writeMany(folder, 200);
  std::vector<std::ptrdiff_t> left;
  const auto tally = empty(item, [&] {
    left.push_back(countIn(item));
    return left.back() <= 100;
  });
  // The first question comes before anything is gone, the next ones after 64 entries each: 200,
  // 200 - 64 = 136, 136 - 64 = 72. As 72 is not above 100, the third answer stops the removal.
  EXPECT_EQ(left, (std::vector<std::ptrdiff_t>{200, 136, 72}));
  EXPECT_EQ(countIn(item), 72);
  EXPECT_EQ(tally.firstFailure->text(), "stopped during removal");
  EXPECT_EQ(tally.interruption, TrashRemovalInterruption::stopped);
}

TEST(TrashTreeRemover, EndsWhenAFolderOnTheWayIsMovedOrReplaced) {
  for (const bool isReplaced : {false, true}) {
    const TestFolder folder;
    for (int index = 0; index < 100; ++index) folder.write("item/inner/" + std::to_string(index));
    Path inner;
    const auto tally = empty(folder / "item", [&] {
      // It has another name by now, which only somebody who looks for it finds.
      inner = Path(fs::directory_iterator((folder / "item").bytes())->path());
      // After 64 of the 100 files 36 are left, so the folder moves away while it is being emptied,
      // and all 36 must survive in the new place.
      if (countIn(inner) == 36) {
        fs::rename(inner.bytes(), (folder / "moved").bytes());
        if (isReplaced) folder.write("item/" + std::string(inner.name()) + "/important");
      }
      return false;
    });
    EXPECT_EQ(tally.interruption, TrashRemovalInterruption::movedDuringRemoval);
    EXPECT_EQ(tally.firstFailure->text(), "moved during removal");
    EXPECT_EQ(countIn(folder / "moved"), 36);
    // The replacement was written under the temporary name, yet it has to be found as inner: the
    // old name is given back even to a folder that took the place of the first.
    EXPECT_EQ(fs::exists((folder / "item/inner/important").bytes()), isReplaced);
  }
}

TEST(TrashTreeRemover, KnowsAFolderAgainThatItsDriveNumbersAnew) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  const TestFolder folder;
  const auto check = [&] {
    startPrivateMounts();
    if (!mountRenumberedFolder(folder.path())) return;
    const auto tally = empty(folder / "item");
    EXPECT_TRUE(tally.removedAnyEntry);
    EXPECT_EQ(tally.firstFailure, std::nullopt);
    EXPECT_FALSE(itemExists(folder / "item/file"));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(TrashTreeRemover, GivesFoldersTheirNamesBackWhenItStops) {
  const TestFolder folder;
  folder.write("item/outer/inner/file");
  int questions = 0;
  // Stopping at the third question leaves the file in place, and it is found by its full old path
  // only if outer and inner both carry their own names again.
  EXPECT_TRUE(empty(folder / "item", [&] { return ++questions == 3; }).interruption);
  EXPECT_EQ(contentOf(folder / "item/outer/inner/file"), "content");
}

TEST(TrashTreeRemover, LeavesWhatIsMountedInside) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  const TestFolder folder;
  Fork process([&] {
    startPrivateMounts();
    const Path original = folder.write("original/file").parent(), point = folder.makeFolder("item/a/mnt");
    folder.write("item/a/junk");
    // A bind mount within one file system keeps the device number, so comparing device numbers
    // alone would not reveal this border.
    ASSERT_EQ(mount(original.c_str(), point.c_str(), nullptr, MS_BIND, nullptr), 0);
    for (const Path& item : {folder / "item", point}) {
      const auto tally = empty(item);
      EXPECT_EQ(tally.firstFailure->text(), "entry is on another volume");
    }
    EXPECT_EQ(countIn(original), 1);
    EXPECT_EQ(countIn(folder / "item/a"), 1);
  });
  EXPECT_TRUE(process.succeeded());
}

TEST(TrashTreeRemover, KeepsTheFoldersAroundWhatItCannotRemoveAndNamesTheFirstReason) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  const TestFolder folder;
  for (const char* name : {"item/locked/one", "item/locked/two", "item/free/file"}) folder.write(name);
  // The empty name stands for the test folder itself. locked and its two files stay with root, so
  // the other user can empty free but not locked.
  for (const char* name : {"", "item", "item/free", "item/free/file"})
    ASSERT_EQ(chown((folder / name).c_str(), 65534, 65534), 0);
  Fork user([&] {
    ASSERT_EQ(setresuid(65534, 65534, 65534), 0);
    const auto tally = empty(folder / "item");
    // 13 is EACCES, the answer to unlinking in a folder one may not write to.
    EXPECT_EQ(tally.firstFailure->text(), "entry removal failed (NSPOSIXErrorDomain 13)");
    EXPECT_TRUE(tally.removedAnyEntry);
  });
  EXPECT_TRUE(user.succeeded());
  EXPECT_EQ(countIn(folder / "item"), 1);
}

TEST(TrashTreeRemover, StartsNoThreadsForALittle) {
  const TestFolder folder;
  for (int index = 0; index < 200; ++index) folder.write("item/" + std::to_string(index) + "/file");
  const auto here = std::this_thread::get_id();
  std::atomic<bool> isAlone = true;
  empty(folder / "item", [&] {
    if (std::this_thread::get_id() != here) isAlone = false;
    return false;
  });
  EXPECT_TRUE(isAlone);
}

TEST(TrashTreeRemover, TellsAgainAndAgainHowMuchHasGone) {
  const TestFolder folder;
  writeMany(folder, 1500);
  for (int index = 0; index < 500; ++index)
    folder.write("item/folder " + std::to_string(index % 50) + "/" + std::to_string(index));
  std::atomic<std::int64_t> removed = 0, most = 0;
  // The second callback gets amounts to add up, not a running total. Folders count as well as
  // files: 1500 + 500 + 50 = 2050.
  TrashTreeRemover([] { return false; },
                   [&](std::int64_t count) {
                     removed += count;
                     if (count > most) most = count;
                   })
      .removeContents(HeldItem::at(folder / "item").value());
  EXPECT_EQ(removed, 1500 + 500 + 50);
  EXPECT_LE(most, 2 * 64);
}

TEST(TrashTreeRemover, RemovesWhatIsTooDeepForOneOfSeveralThreads) {
  const TestFolder folder;
  writeMany(folder, 1000);  // Few would be no work for several.
  std::string deep = "item/deep";
  for (int level = 0; level < 200; ++level) deep += "/" + std::to_string(level % 10);
  folder.write(deep + "/file");
  for (const char* name : {"item/deep/side/file", "item/beside/file"}) folder.write(name);
  EXPECT_FALSE(empty(folder / "item").firstFailure);
  EXPECT_EQ(countIn(folder / "item"), 0);
}

TEST(TrashTreeRemover, LeavesTheRestOnAllThreadsWhenTheItemIsMovedOut) {
  const TestFolder folder;
  constexpr int count = 4000;
  for (int index = 0; index < count; ++index)
    folder.write("item/" + std::to_string(index % 40) + "/" + std::to_string(index));
  std::atomic<int> questions = 0;
  const auto tally = empty(folder / "item", [&] {
    // The counter is atomic, so exactly one thread sees 20 and renames the item.
    if (++questions == 20) fs::rename((folder / "item").bytes(), (folder / "rescued").bytes());
    return false;
  });
  EXPECT_EQ(tally.interruption, TrashRemovalInterruption::movedDuringRemoval);
  EXPECT_EQ(tally.firstFailure->text(), "moved during removal");
  int left = 0;
  for (const auto& entry : fs::recursive_directory_iterator((folder / "rescued").bytes())) {
    // The files and folders made here have names of digits only, so a leading dot can only belong
    // to a temporary name left behind.
    EXPECT_NE(entry.path().filename().native().front(), '.') << "every folder has its name again";
    left += entry.is_regular_file();
  }
  // Each question lets at most 64 entries go: the bound allows for the first 20 questions and one
  // more batch for each thread still at work during the rename.
  EXPECT_GE(left, count - 64 * (20 + FolderWalk::mostThreads));
}

TEST(TrashTreeRemover, HasALimitToItsDepth) {
  const TestFolder folder;
  const Path item = folder.makeFolder("item");
  // Made from the inside out: such a path is longer than the system takes.
  for (int level = 0; level < 600; ++level) {
    // Each round wraps the item in one more folder, using short paths only. 600 levels of 18
    // characters and a slash come to 11400 bytes, far over the 4096 that Linux takes.
    fs::create_directory((folder / "outer").bytes());
    fs::rename(item.bytes(), (folder / "outer/a long enough name").bytes());
    fs::rename((folder / "outer").bytes(), item.bytes());
  }
  EXPECT_EQ(empty(item).firstFailure->text(), "folder is nested too deeply");
  // What lies deeper can be removed from further down.
  for (int level = 0; level < 200; ++level) {
    const Path next = folder / std::to_string(level);
    // Takes off the outermost level: the inner folder moves out, the shell, which has to be empty
    // for fs::remove, goes, and the inner folder becomes the item. After 200 rounds at most 400
    // levels are left, which is within the limit.
    fs::rename((item / "a long enough name").bytes(), next.bytes());
    fs::remove(item.bytes());
    fs::rename(next.bytes(), item.bytes());
  }
  EXPECT_FALSE(empty(item).firstFailure);
}
