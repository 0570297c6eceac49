#include <gmock/gmock.h>
#include <sys/mount.h>

#include "CleanerCore/Insights/KeptCopies.h"
#include "CleanerCore/Insights/MacStorageInsightScanner.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;
using testing::IsEmpty;

TEST(KeptCopies, ReadTheOneThatStaysOnceInEachCleanupWhereTheDiskShowsNoChanges) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestHome home;
  const auto check = [&] {
    startPrivateMounts();
    ASSERT_EQ(mount("none", home.makeFolder("Documents").c_str(), "ramfs", 0, nullptr), 0);
    const Path kept = home.write("Documents/kept", "film");
    std::vector<Path> extras;
    for (const char* name : {"Documents/kept 1", "Documents/kept 2", "Documents/kept 3"})
      extras.push_back(home.write(name, "film"));
    const auto report =
        MacStorageInsightScanner(home.path(), {.minimumDuplicateFileBytes = 3, .minimumReviewFileAge = 0})
            .scan();
    ASSERT_EQ(report.duplicateGroups.size(), 1U);
    ASSERT_EQ(report.duplicateGroups[0].keeper()->url, kept);

    CopyReadings readings;
    std::vector<Path> read;
    const auto mayGo = [&](KeptCopies& copies, const Path& extra) {
      read.clear();
      return !copies.reasonToStay(extra);
    };
    const auto note = [&](const Path& file) { read.push_back(file); };
    KeptCopies cleanup(report, readings, note);
    EXPECT_TRUE(mayGo(cleanup, extras[0]));
    EXPECT_THAT(read, ElementsAre(extras[0], kept));
    EXPECT_TRUE(mayGo(cleanup, extras[1]));
    EXPECT_THAT(read, ElementsAre(extras[1]));
    KeptCopies nextCleanup(report, readings, note);
    EXPECT_TRUE(mayGo(nextCleanup, extras[1]));
    EXPECT_THAT(read, ElementsAre(extras[1], kept)) << "a program may have put its date back since";

    home.write("Documents/kept", "FILM");
    EXPECT_FALSE(mayGo(cleanup, extras[2]));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}
