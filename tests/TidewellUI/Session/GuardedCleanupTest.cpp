#include <gmock/gmock.h>

#include "TidewellUI/Session/GuardedCleanup.h"
#include "foundation/Files.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;

TEST(GuardedCleanup, MovesTheLargestFirstWhereTheDiskIsFull) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  const TestHome home;
  const Path records = home.makeFolder("records");
  const auto check = [&] {
    startPrivateMounts();
    mountDisk(records, 4);
    std::vector<std::string> moved;
    auto runtime = TidewellRuntimeDependencies::live();
    runtime.cleanup = [&](const auto& candidates, const auto&, CleaningMode, const auto&) {
      moved.clear();
      for (const CleanupCandidate& each : candidates) moved.push_back(each.displayName);
      return CleanResult();
    };
    const GuardedCleanup cleanup = {
        .runtime = runtime,
        .recorder = {CleanupAuditStore(records / "history.json"), {}, CleanupAuditSource::cleanupDashboard},
        .moves = std::make_shared<const RestorableMoves>()};
    const std::vector candidates = {CleanupCandidate::make({.url = Path("/log"), .sizeBytes = 5}),
                                    CleanupCandidate::make({.url = Path("/cache"), .sizeBytes = 9})};
    cleanup.clean(candidates, {}, CleaningMode::moveToTrash);
    EXPECT_THAT(moved, ElementsAre("log", "cache"));
    int number = 0;
    while (files::writeNew(records / std::to_string(number), std::string(50'000, 'x'))) ++number;
    cleanup.clean(candidates, {}, CleaningMode::moveToTrash);
    EXPECT_THAT(moved, ElementsAre("cache", "log"));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}
