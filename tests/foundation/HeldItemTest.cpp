#include <atomic>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

#include "foundation/Files.h"
#include "foundation/HeldItem.h"
#include "testsupport/ErrorOf.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;

namespace {

/// Has two items trade places again and again, as long as it lives.
class Swapper {
 public:
  Swapper(Path one, Path other)
      : thread_([this, one = std::move(one), other = std::move(other)] {
          while (!isOver_)
            if (renameat2(AT_FDCWD, one.c_str(), AT_FDCWD, other.c_str(), RENAME_EXCHANGE) == 0) ++count_;
        }) {}
  ~Swapper() {
    isOver_ = true;
    thread_.join();
  }
  void waitForSwap() const {
    for (const int before = count_; count_ == before;) std::this_thread::yield();
  }

 private:
  std::atomic<bool> isOver_ = false;
  std::atomic<int> count_ = 0;
  std::thread thread_;
};

}  // namespace

TEST(HeldItem, SaysWhichStepOfTheWayIsALink) {
  const auto check = [] {
    const TestFolder folder;
    const Path file = folder.write("real/inner/file");
    fs::create_directory_symlink("real", (folder / "link").bytes());
    fs::create_symlink("file", (folder / "real/inner/link").bytes());
    EXPECT_EQ(errorOf(HeldItem::at(folder / "link/inner/file")), (FileError{ELOOP, folder / "link"}));
    EXPECT_EQ(errorOf(HeldItem::at(folder / "missing/inner/file")), (FileError{ENOENT, folder / "missing"}));
    EXPECT_EQ(errorOf(HeldItem::at(file / "inner")), (FileError{ENOTDIR, file}));
    EXPECT_EQ(errorOf(HeldItem::at(folder / "real/missing")), (FileError{ENOENT, folder / "real/missing"}));
    EXPECT_TRUE(HeldPlace::at(folder / "real/missing"));
    EXPECT_TRUE(HeldItem::at(folder / "real/inner/link")->status()->isLink());
    for (const char* path : {"/", "", "relative/file"}) EXPECT_FALSE(HeldPlace::at(Path(path))) << path;
  };
  check();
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
  fs::create_directory_symlink("important", (folder / "build").bytes());
  ASSERT_TRUE(files::move(*held, *destination));
  EXPECT_EQ(contentOf(folder / "there"), "junk");
  EXPECT_EQ(contentOf(folder / "important/cache"), "precious");
}

TEST(HeldItem, IsMovedOrRemovedItselfOrNotAtAll) {
  for (const bool isRemoved : {false, true}) {
    int doneCount = 0, refusedCount = 0;
    while (doneCount < 25 || refusedCount < 25) {
      const TestFolder folder;
      const Path junk = folder.write("junk", "junk"), important = folder.write("important", "precious");
      const auto item = HeldItem::at(junk);
      const auto destination = HeldPlace::at(folder / "there");
      ASSERT_TRUE(item && destination);
      std::expected<void, FileError> done;
      {
        const Swapper swapper(junk, important);
        swapper.waitForSwap();
        done = isRemoved ? files::remove(*item) : files::move(*item, *destination);
      }
      const Path left = FileStatus::of(important) ? important : junk;
      if (done) {
        ++doneCount;
        EXPECT_EQ(contentOf(left), "precious");
        EXPECT_EQ(FileStatus::of(destination->path()).has_value(), !isRemoved);
      } else {
        ++refusedCount;
        EXPECT_EQ(done.error().code, ESTALE);
        EXPECT_EQ(contentOf(junk).size() + contentOf(important).size(), std::string("junkprecious").size());
      }
      ASSERT_FALSE(testing::Test::HasFailure());
    }
  }
}

TEST(HeldItem, IsPutBackWhenItCannotBeRemoved) {
  const TestFolder folder;
  folder.write("folder/file");
  EXPECT_EQ(files::remove(*HeldItem::at(folder / "folder")).error().code, ENOTEMPTY);
  EXPECT_EQ(contentOf(folder / "folder/file"), "content");
  fs::remove((folder / "folder/file").bytes());
  EXPECT_TRUE(files::remove(*HeldItem::at(folder / "folder")));
  EXPECT_TRUE(fs::is_empty(folder.path().bytes()));
}
