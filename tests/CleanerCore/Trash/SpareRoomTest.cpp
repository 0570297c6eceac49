/*
 * Checks a reserve of disk space that is given up in two halves when a full disk would take no
 * more notes. One test fills a small disk to its last file, the other kills the program while it
 * sets the reserve up or gives it away. Both mount their disks in a child process.
 */
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/mount.h>

#include "CleanerCore/Trash/SpareRoom.h"
#include "foundation/Files.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"

TEST(SpareRoom, HoldsNotesOnADiskThatTakesNoMoreFiles) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  const TestFolder disk;
  const auto check = [&] {
    startPrivateMounts();
    mountDisk(disk.path(), 60);
    int files = 0;
    const auto writeAll = [&](const std::string& content) {
      // The number goes on from call to call, so a name is never used twice and the loop ends only
      // when the disk refuses a file.
      const int before = files;
      while (files::writeNew(disk / std::to_string(files), content)) ++files;
      return files - before;
    };
    const SpareRoom room = {disk / "own"};
    room.keep();
    EXPECT_FALSE(room.useIfNeeded());
    // Empty files use up the disk's places for files. The reserve has to make room for these too,
    // and not just for bytes.
    writeAll("");
    for (int half = 0; half < 2; ++half) {
      // Each use frees one half, which must be enough for 16 notes. Writing until the disk is full
      // again makes the next use necessary, and after two nothing is left.
      EXPECT_TRUE(room.useIfNeeded());
      EXPECT_GE(writeAll("note"), 16);
    }
    EXPECT_FALSE(room.isLeft());
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(SpareRoom, IsWholeAgainWheneverTheProgramWasKilled) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestFolder disk;
  const auto check = [&] {
    startPrivateMounts();
    ASSERT_EQ(mount("none", disk.path().c_str(), "tmpfs", 0, "size=24m"), 0);
    const Path own = disk / "own";
    const SpareRoom room = {own};
    room.keep();
    const auto size = [&] {
      std::uintmax_t bytes = 0;
      // Names with a leading dot are passed over, so only finished parts of the reserve count
      // towards its size.
      for (const auto& item : std::filesystem::recursive_directory_iterator(own.bytes()))
        if (item.is_regular_file() && !item.path().filename().native().starts_with('.'))
          bytes += item.file_size();
      return bytes;
    };
    const auto whole = size();
    EXPECT_EQ(whole, 1 << 20);
    const auto loseHalf = [&] { std::filesystem::remove_all((own / "spare-room-2").bytes()); };
    loseHalf();
    // After each kill, keep() must bring the reserve back to its 1 << 20 = 1048576 bytes. Then a
    // half is removed again, as the next round would otherwise have nothing to do.
    killAtEveryMoment([&] { room.keep(); },
                      [&] {
                        room.keep();
                        EXPECT_EQ(size(), whole);
                        loseHalf();
                      });
    // The rounds above end with a half missing, so the reserve is made whole before the film takes
    // up 12 of the disk's 24 MiB.
    room.keep();
    ASSERT_TRUE(files::writeNew(disk / "film", std::string(12 << 20, 'x')));
    killAtEveryMoment([&] { EXPECT_TRUE(room.useIfNeeded(1'000'000)); },
                      [&] {
                        room.takeBack();
                        EXPECT_EQ(size(), whole);
                      });
  };
  EXPECT_TRUE(Fork(check).succeeded());
}
