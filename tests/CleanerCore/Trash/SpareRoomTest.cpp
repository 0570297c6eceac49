#include <gtest/gtest.h>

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
      const int before = files;
      while (files::writeNew(disk / std::to_string(files), content)) ++files;
      return files - before;
    };
    const SpareRoom room = {disk / "own"};
    room.keep();
    EXPECT_FALSE(room.useIfNeeded());
    writeAll("");
    for (int half = 0; half < 2; ++half) {
      EXPECT_TRUE(room.useIfNeeded());
      EXPECT_GE(writeAll("note"), 16);
    }
    EXPECT_FALSE(room.isLeft());
  };
  EXPECT_TRUE(Fork(check).succeeded());
}
