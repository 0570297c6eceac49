#include <filesystem>
#include <gtest/gtest.h>
#include <sys/mount.h>

#include "foundation/FileStatus.h"
#include "foundation/FileWatch.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

TEST(FileWatch, NoticesWhateverHappensToAFile) {
  const TestFolder folder;
  const Path file = folder.write("film", "film");
  const Date date = FileStatus::of(file)->modified;
  const auto isCalmAfter = [&](const auto& work) {
    FileWatch watch;
    EXPECT_TRUE(watch.add(*Descriptor::openToRead(file)));
    EXPECT_TRUE(watch.isCalm());
    work();
    return watch.isCalm();
  };
  EXPECT_TRUE(isCalmAfter([&] {
    folder.write("another");
    EXPECT_EQ(contentOf(file), "film");
  }));
  EXPECT_FALSE(isCalmAfter([&] { folder.write("film", "FILM"); }));
  EXPECT_FALSE(isCalmAfter([&] { setModified(file, date); }));
  EXPECT_FALSE(isCalmAfter([&] { std::filesystem::rename((folder / "another").bytes(), file.bytes()); }));
}

TEST(FileWatch, NoticesThatADiskWasTakenAway) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestFolder folder;
  const auto check = [&] {
    startPrivateMounts();
    const Path disk = folder.makeFolder("disk");
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
    FileWatch watch;
    ASSERT_TRUE(watch.add(*Descriptor::openToRead(folder.write("disk/film"))));
    ASSERT_EQ(umount(disk.c_str()), 0) << "a disk can be taken away while it's watched";
    EXPECT_FALSE(watch.isCalm());
  };
  EXPECT_TRUE(Fork(check).succeeded());
}
