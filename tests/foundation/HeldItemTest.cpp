/*
 * Checks that an item, once held, stays the one that is moved or removed, whatever happens to its
 * path meanwhile. Simple cases change the disk between holding and acting; the racing ones let
 * interruptAtEveryMoment run a change during the action and then check what is left. An action may
 * be refused, but it must not touch another item or lose its content.
 */
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <optional>
#include <set>
#include <sys/syscall.h>
#include <unistd.h>

#include "foundation/Files.h"
#include "foundation/HeldItem.h"
#include "testsupport/ErrorOf.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;

TEST(HeldItem, SaysWhichStepOfTheWayIsALink) {
  const auto check = [] {
    const TestFolder folder;
    const Path file = folder.write("real/inner/file");
    fs::create_directory_symlink("real", (folder / "link").bytes());
    fs::create_symlink("file", (folder / "real/inner/link").bytes());
    // The error names the step that failed, not the whole path: here the link in the middle, below
    // the first missing folder or the file used as a folder.
    EXPECT_EQ(errorOf(HeldItem::at(folder / "link/inner/file")), (FileError{ELOOP, folder / "link"}));
    EXPECT_EQ(errorOf(HeldItem::at(folder / "missing/inner/file")), (FileError{ENOENT, folder / "missing"}));
    EXPECT_EQ(errorOf(HeldItem::at(file / "inner")), (FileError{ENOTDIR, file}));
    EXPECT_EQ(errorOf(HeldItem::at(folder / "real/missing")), (FileError{ENOENT, folder / "real/missing"}));
    // A place may be empty as long as its folder exists, unlike an item. A link as the last step
    // is held itself rather than followed, as the next line shows.
    EXPECT_TRUE(HeldPlace::at(folder / "real/missing"));
    EXPECT_TRUE(HeldItem::at(folder / "real/inner/link")->status()->isLink());
    for (const char* path : {"/", "", "relative/file"}) EXPECT_FALSE(HeldPlace::at(Path(path))) << path;
  };
  check();
  // Repeats all checks with openat2 answering ENOSYS, as on kernels without it, and expects the
  // same errors. The call is taken away in the child only.
  Fork olderSystem([&] {
    takeAwayCall(SYS_openat2, ENOSYS);
    check();
  });
  EXPECT_TRUE(olderSystem.succeeded());
}

TEST(HeldItem, IsMovedWithinItsFolderWhateverTakesTheFoldersPlace) {
  const TestFolder folder;
  const Path file = folder.write("build/cache", "junk");
  folder.write("important/cache", "precious");
  const auto held = HeldItem::at(file);
  const auto destination = HeldPlace::at(folder / "there");
  ASSERT_TRUE(held && destination);
  fs::rename((folder / "build").bytes(), (folder / "moved").bytes());
  // Now build/cache leads to the precious file, while the held one lies in moved/cache. Going by
  // the path again would move the wrong file.
  fs::create_directory_symlink("important", (folder / "build").bytes());
  ASSERT_TRUE(files::move(*held, *destination));
  EXPECT_EQ(contentOf(folder / "there"), "junk");
  EXPECT_EQ(contentOf(folder / "important/cache"), "precious");
}

TEST(HeldItem, IsMovedOrRemovedItselfOrNotAtAll) {
  const TestFolder folder;
  const Path junk = folder / "junk", important = folder / "important", there = folder / "there";
  const auto swap = [&] {
    // Exchanges both files in one step, so neither name is ever missing in between. It fails
    // harmlessly once junk is gone, so the result is ignored.
    static_cast<void>(renameat2(AT_FDCWD, junk.c_str(), AT_FDCWD, important.c_str(), RENAME_EXCHANGE));
  };
  std::optional<HeldItem> item;
  const auto startAgain = [&] {
    for (const auto& entry : fs::directory_iterator(folder.path().bytes())) fs::remove(entry);
    folder.write("important", "precious");
    item = HeldItem::at(folder.write("junk", "junk")).value();
  };
  startAgain();
  for (const bool isRemoved : {false, true}) {
    int doneCount = 0, refusedCount = 0;
    const auto moveOrRemove = [&] {
      const auto done = isRemoved ? files::remove(*item) : files::move(*item, HeldPlace::at(there).value());
      if (!done) EXPECT_EQ(done.error().code, ESTALE);
    };
    const auto check = [&] {
      std::multiset<std::string> left;
      for (const Path& each : {junk, important})
        if (itemExists(each)) left.insert(contentOf(each));
      // One file left means the action went through, and it must be the precious one. Two left
      // means it was refused, and both must have kept their content, under whichever name.
      const bool isDone = left.size() == 1;
      ++(isDone ? doneCount : refusedCount);
      EXPECT_EQ(left, isDone ? std::multiset<std::string>{"precious"}
                             : (std::multiset<std::string>{"junk", "precious"}));
      EXPECT_EQ(itemExists(there), isDone && !isRemoved);
      startAgain();
    };
    interruptAtEveryMoment(moveOrRemove, swap, check);
    // Both outcomes must occur, or the swaps did not fall on both sides of the decisive moment.
    EXPECT_GT(doneCount, 0);
    EXPECT_GT(refusedCount, 0);
  }
}

TEST(HeldItem, LosesNothingThatIsSavedAtTheSameMomentWhereItWasOrGoes) {
  const TestFolder folder;
  const Path from = folder / "from", to = folder / "to", draft = folder / "draft";
  std::optional<HeldItem> item;
  const auto startAgain = [&] {
    for (const auto& entry : fs::directory_iterator(folder.path().bytes())) fs::remove(entry);
    folder.write("draft", "new");
    item = HeldItem::at(folder.write("from", "old")).value();
  };
  for (const bool isOlderDisk : {false, true})
    for (const Path& saved : {from, to}) {
      startAgain();
      const auto move = [&] {
        // File systems that lack a renameat2 flag answer EINVAL, so this makes the move do without
        // the call.
        if (isOlderDisk) takeAwayCall(SYS_renameat2, EINVAL);
        static_cast<void>(files::move(*item, HeldPlace::at(to).value()));
      };
      const auto check = [&] {
        // Once the draft is gone it was saved, and its content must be found where it went:
        // neither carried off from the source nor overwritten at the destination.
        if (!itemExists(draft)) EXPECT_EQ(contentOf(saved), "new");
        // No temporary item with a dotted name may stay behind, even after a refused move.
        for (const auto& entry : fs::directory_iterator(folder.path().bytes()))
          EXPECT_FALSE(entry.path().filename().native().starts_with(".")) << entry.path();
        startAgain();
      };
      interruptAtEveryMoment(move, [&] { fs::rename(draft.bytes(), saved.bytes()); }, check);
    }
}

TEST(HeldItem, IsPutBackWhenItCannotBeRemoved) {
  const TestFolder folder;
  folder.write("folder/file");
  // The folder must be back under its own name with its file after the failed removal.
  EXPECT_EQ(files::remove(*HeldItem::at(folder / "folder")).error().code, ENOTEMPTY);
  EXPECT_EQ(contentOf(folder / "folder/file"), "content");
  fs::remove((folder / "folder/file").bytes());
  EXPECT_TRUE(files::remove(*HeldItem::at(folder / "folder")));
  EXPECT_TRUE(fs::is_empty(folder.path().bytes()));
}
