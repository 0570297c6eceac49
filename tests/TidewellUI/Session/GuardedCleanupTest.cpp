/*
 * Runs cleanups and restores against small disks that are really mounted, to see what happens when
 * one is full or vanishes in the middle of the work. Each test does its work in a forked process
 * with private mounts, and the parent only looks at whether that process succeeded. The first
 * replaces the cleanup function to record the order of the candidates. The second keeps the live
 * functions and follows 400 folders to the Trash and back, with the ledger and the restorable
 * moves as the two memories of them.
 */
#include <gmock/gmock.h>
#include <thread>

#include "TidewellUI/Session/GuardedCleanup.h"
#include "foundation/Files.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;
using testing::IsEmpty;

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
      // The list starts anew with every call, so it holds the order of the latest cleanup alone.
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
    // The history lies on this disk too, so once a file of 50,000 bytes no longer fits, there is
    // hardly room for its records either. The order then turns from 5, 9 as given to 9, 5.
    int number = 0;
    while (files::writeNew(records / std::to_string(number), std::string(50'000, 'x'))) ++number;
    cleanup.clean(candidates, {}, CleaningMode::moveToTrash);
    EXPECT_THAT(moved, ElementsAre("cache", "log"));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(GuardedCleanup, GoesOnListingWhatADiskForgotThatWasPulledOut) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  const TestHome home;
  Fork process([&] {
    startPrivateMounts();
    const Path disk = home.makeFolder("disk");
    mountDisk(disk, 20);
    // The ledger lies in the home and not on the mounted disk, so it can still be read whatever
    // the disk loses.
    const ManualTrashLedgerStore ledger(home.path());
    GuardedCleanup cleanup = {
        .runtime = TidewellRuntimeDependencies::live(),
        .recorder = {CleanupAuditStore(home / "history.json"), ManualTrashLedgerRecorder(ledger),
                     CleanupAuditSource::cleanupDashboard},
        .moves = std::make_shared<const RestorableMoves>()};
    std::vector<CleanupCandidate> candidates;
    for (int number = 0; number < 400; ++number) {
      const Path item = home.makeFolder("disk/projects/" + std::to_string(number));
      candidates.push_back(
          CleanupCandidate::make({.url = item, .resourceIdentity = FileResourceIdentity::of(item)}));
    }
    const CleanupScope scope({ScanLocation::make({.rootURL = disk / "projects"})});
    cleanup.moves = cleanup.clean(candidates, scope, CleaningMode::moveToTrash).moves;
    ASSERT_EQ(cleanup.moves->restorableCount(), 400);

    // The disk goes as soon as folder 300 is back, while the restore may still be busy with
    // others.
    std::jthread somebody([&] {
      while (!itemExists(candidates[300].url)) std::this_thread::yield();
      pullOut(disk);
    });
    const auto undone = cleanup.restore(MacTrashBatch::itemsOf(cleanup.moves->latest()));
    // The disk must be out completely before it is plugged in again below.
    somebody.join();
    // This look happens while the disk is away. It must not drop the items that can't be seen,
    // because the second restore works from what it returns.
    const RestorableMoves lookedAt = undone.moves->lookedAt({});
    plugInAgain(disk);

    const auto entries = ledger.load().value();
    std::set<std::string> listed;
    for (const ManualTrashLedgerEntry& entry : entries) listed.insert(entry.originalPath);
    // A folder may be back and listed at once, but never neither, or nobody could find it any
    // more.
    for (const CleanupCandidate& each : candidates)
      EXPECT_TRUE(itemExists(each.url) || listed.contains(each.url.bytes())) << each.url.bytes();
    cleanup.moves = std::make_shared<const RestorableMoves>(lookedAt.lookedAt({}));
    const auto again = cleanup.restore(MacTrashBatch::itemsOf(cleanup.moves->latest()));
    for (const FailedRestoreItem& failed : again.result.failedItems) ADD_FAILURE() << failed.reason;
    for (const CleanupCandidate& each : candidates) EXPECT_TRUE(itemExists(each.url)) << each.url.bytes();
  });
  EXPECT_TRUE(process.succeeded());
}
