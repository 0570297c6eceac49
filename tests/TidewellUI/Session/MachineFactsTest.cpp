/*
 * Checks the small facts on which the session bases its decisions: the space on the disk, whether
 * protected places can be opened, which edition is running and whether a scan may begin. Most
 * cases are plain values without a disk behind them; the capacity and access tests also use a real
 * home folder. Missing or impossible input leads to a cautious answer, such as zero, unknown or
 * no.
 */
#include <gmock/gmock.h>

#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "TidewellUI/Session/MacAccessPolicy.h"
#include "TidewellUI/Session/MacDistributionRuntime.h"
#include "testsupport/TestHome.h"

TEST(DiskCapacitySnapshot, HoldsOnlyFiguresThatCanBe) {
  // Free space of 120 is cut to the total of 100, -5 becomes 0, and the name loses the white space
  // around it.
  const auto snapshot = DiskCapacitySnapshot::make(
      {.totalBytes = 100, .freeBytes = 120, .immediatelyFreeBytes = -5, .volumeName = " \n Disk "});
  EXPECT_EQ(snapshot, (DiskCapacitySnapshot{100, 100, 0, "Disk"}));
  EXPECT_EQ(DiskCapacitySnapshot::make({.totalBytes = 100, .freeBytes = 70, .reservedBytes = 5}).usedBytes(),
            25);
  // 100 - 70 - 40 would be -10, so the used space stops at 0. With 5 reserved, above, it is 25.
  EXPECT_EQ(DiskCapacitySnapshot::make({.totalBytes = 100, .freeBytes = 70, .reservedBytes = 40}).usedBytes(),
            0);
  // Without a valid total the other figures mean nothing, so the free 5 bytes are dropped too.
  EXPECT_EQ(DiskCapacitySnapshot::make({.totalBytes = -1, .freeBytes = 5}),
            DiskCapacitySnapshot::unavailable());
}

TEST(DiskCapacitySnapshot, ReadsTheDiskOfTheHome) {
  const TestHome home;
  const auto snapshot = DiskCapacitySnapshot::read();
  EXPECT_GT(snapshot.totalBytes, 0);
  EXPECT_EQ(snapshot.immediatelyFreeBytes, snapshot.freeBytes);
}

TEST(MacFullDiskAccessProbe, GoesByWhatCanBeOpened) {
  using MacFullDiskAccessProbe::Target, MacFullDiskAccessProbe::TargetKind;
  const TestHome home;
  // The last target is an ordinary file that is to be opened as a folder: it exists, but opening
  // it fails.
  const Target file = {home.write("file"), TargetKind::file}, folder = {home.path(), TargetKind::directory},
               gone = {home / "gone", TargetKind::file}, closed = {file.url, TargetKind::directory};
  // Targets that don't exist say nothing. One that exists but won't open asks for a review, unless
  // another one opens, and a single success is enough.
  const std::pair<std::vector<Target>, MacFullDiskAccessStatus> cases[] = {
      {{}, MacFullDiskAccessStatus::unknown},
      {{gone}, MacFullDiskAccessStatus::unknown},
      {{gone, closed}, MacFullDiskAccessStatus::needsReview},
      {{closed, file}, MacFullDiskAccessStatus::probePassed},
      {{folder}, MacFullDiskAccessStatus::probePassed},
      {MacFullDiskAccessProbe::targets(home.path()), MacFullDiskAccessStatus::probePassed},
  };
  for (const auto& [targets, status] : cases) EXPECT_EQ(MacFullDiskAccessProbe::status(targets), status);
}

TEST(MacDistributionRuntime, KnowsTheMakersOwnEditionByChannelAndFreedom) {
  using MacDistributionRuntime::isDeveloperID;
  // White space and capitals don't matter in the channel, but a hyphen does. The first argument
  // must be known to be false; not knowing counts as no.
  EXPECT_TRUE(isDeveloperID(false, " DeveloperID\n"));
  EXPECT_FALSE(isDeveloperID(true, "developerid"));
  EXPECT_FALSE(isDeveloperID(std::nullopt, "developerid"));
  EXPECT_FALSE(isDeveloperID(false, "developer-id"));
  EXPECT_FALSE(isDeveloperID(false, std::nullopt));
}

TEST(MacAccessPolicy, LetsAScanBeginOnlyWithAccessAndTime) {
  EXPECT_TRUE((MacAccessPolicy{.supportsDirectDistributionScans = true}).canStartScan());
  EXPECT_TRUE((MacAccessPolicy{.hasHomeAccessBookmark = true}).canStartScan());
  EXPECT_FALSE(MacAccessPolicy().canStartScan());
  // An obstacle outweighs access that would otherwise be enough.
  EXPECT_FALSE(
      (MacAccessPolicy{.supportsDirectDistributionScans = true, .obstacle = "Checking…"}).canStartScan());
}
