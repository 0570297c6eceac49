#include <filesystem>
#include <gtest/gtest.h>
#include <sys/mount.h>

#include "AgentSpaceNotice/Probes/FreeSpaceReading.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"

TEST(FreeSpaceReading, DropsAFigureThatContradictsTheOther) {
  const FreeSpaceReading odd(5, 7, "Disk", true), even(7, 7, {}, {}), important(5, {}, {}, {});
  EXPECT_EQ(odd, FreeSpaceReading({}, 7, "Disk", true));
  EXPECT_EQ(odd.freeBytes(), 7);
  EXPECT_EQ(even.importantBytes, 7);
  EXPECT_EQ(important.freeBytes(), 5);
}

TEST(FreeSpaceReading, MeasuresTheVolumeThatALinkLeadsTo) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestFolder folder;
  const Path small = folder.makeFolder("small"), unlimited = folder.makeFolder("unlimited"),
             link = folder / "link";
  std::filesystem::create_directory_symlink("small", link.bytes());
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                ASSERT_EQ(mount("none", small.c_str(), "tmpfs", 0, "size=1m"), 0);
                ASSERT_EQ(mount("none", unlimited.c_str(), "tmpfs", 0, "size=0"), 0);
                EXPECT_EQ(FreeSpaceReading::ofVolumeAt(link), FreeSpaceReading({}, 1 << 20, "small", true));
                // It has no size, but it isn't full.
                EXPECT_EQ(FreeSpaceReading::ofVolumeAt(unlimited),
                          FreeSpaceReading({}, {}, "unlimited", true));
              }).succeeded());
  EXPECT_EQ(FreeSpaceReading::ofVolumeAt(folder / "missing"), FreeSpaceReading());
}
