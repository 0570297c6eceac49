/*
 * Checks what is concluded from a finished cleanup: which items can still be restored, how much
 * storage it affected, and whether the removed items came back in a later scan. The helpers build
 * audit entries and scan reports with small numbers as dates, so that only their order in time
 * matters. Most judgements about reappearance start from one shared cleanup at 10 that removed 600
 * bytes at /a and 400 at /b.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "CleanerCore/Unused/CleanupReappearanceObservation.h"
#include "CleanerCore/Unused/CleanupRestoreCenterSnapshot.h"
#include "CleanerCore/Unused/CleanupStorageImpactReport.h"
#include "CleanerCore/Unused/RestoreCenter.h"

using testing::ElementsAre;
using enum CleanupReappearanceObservation::Assessment;

namespace {

CleanedItem cleaned(std::string path, std::int64_t size) {
  return {.candidate = CleanupCandidate::make({.url = Path(std::move(path)), .sizeBytes = size})};
}

// Takes cleaned items but keeps only their candidates, so the same helper describes what was
// removed and what a scan found again.
ScanReport scanAt(double date, std::vector<CleanedItem> found) {
  ScanReport report = {.scannedAt = {date}};
  for (auto& item : found) report.candidates.push_back(std::move(item.candidate));
  return report;
}

/// A cleanup at 10 that removed 1000 bytes.
const CleanupAuditEntry cleanup = {
    .occurredAt = {10}, .succeededItemCount = 2, .cleanedItems = {cleaned("/a", 600), cleaned("/b", 400)}};

CleanupAuditEntry restoreAt(double date, CleanupAuditSource source, std::vector<std::string> paths = {}) {
  return {.occurredAt = {date},
          .operation = CleanupAuditOperation::restore,
          .source = source,
          .succeededItemCount = 1,
          .samplePaths = std::move(paths)};
}

auto assess(const std::vector<CleanupAuditEntry>& entries, const ScanReport& report) {
  return CleanupReappearanceObservation::of(entries, report).assessment;
}

}  // namespace

TEST(CleanupRestoreCenterSnapshot, OffersOnlyWhatCanBeRecognisedInTheTrash) {
  // Restoring takes both a place in the trash and an identity to recognise the item by. Each of
  // the first two items lacks one of them, so only the third is authorized.
  const CleanedItem deleted = {.restoreSourceIdentity = FileResourceIdentity()};
  const CleanedItem unknown = {.destinationURL = Path("/t/x")};
  const CleanedItem moved = {.destinationURL = Path("/t/y"), .restoreSourceIdentity = FileResourceIdentity()};
  const std::vector items = {deleted, unknown, moved};

  const auto live = CleanupRestoreCenterSnapshot::of(CleanResult{.cleanedItems = items});
  EXPECT_EQ(live.recentItems, items);
  EXPECT_THAT(live.trashMovedItems, ElementsAre(unknown, moved));
  EXPECT_THAT(live.restoreAuthorizedItems, ElementsAre(moved));
  EXPECT_TRUE(live.allowsRestoreAttempts);

  // A snapshot from the history still names the authorized items but allows no attempt to restore
  // them, and it raises a negative failure count to 0.
  const auto recorded =
      CleanupRestoreCenterSnapshot::of(CleanupAuditEntry{.failedItemCount = -1, .cleanedItems = items});
  EXPECT_THAT(recorded.restoreAuthorizedItems, ElementsAre(moved));
  EXPECT_FALSE(recorded.allowsRestoreAttempts);
  EXPECT_EQ(recorded.failedItemCount, 0);

  EXPECT_TRUE(CleanupRestoreCenterSnapshot::of(std::nullopt).isEmpty());
  EXPECT_FALSE(CleanupRestoreCenterSnapshot::of(CleanResult{.failedItems = {{}}}).isEmpty());
}

TEST(CleanupStorageImpactReport, MeasuresByWhatWasExpected) {
  CleanupAuditEntry entry = {.mode = CleaningMode::moveToTrash, .requestedBytes = 1000, .affectedBytes = 250};
  const auto report = CleanupStorageImpactReport::of(entry).value();
  EXPECT_EQ(report.movedToTrashBytes(), 250);
  EXPECT_EQ(report.permanentlyDeletedBytes(), 0);
  EXPECT_EQ(report.unaffectedBytes(), 750);
  EXPECT_EQ(report.affectedFraction(), 0.25);

  // More was affected than requested, 1500 of 1000 bytes, so the fraction is held at 1 and the
  // unaffected rest at 0 instead of -500.
  entry.affectedBytes = 1500;
  EXPECT_EQ(CleanupStorageImpactReport::of(entry)->affectedFraction(), 1);
  EXPECT_EQ(CleanupStorageImpactReport::of(entry)->unaffectedBytes(), 0);
  entry.requestedBytes = -1;
  EXPECT_EQ(CleanupStorageImpactReport::of(entry)->affectedFraction(), std::nullopt);
  entry.operation = CleanupAuditOperation::restore;
  EXPECT_EQ(CleanupStorageImpactReport::of(entry), std::nullopt);
}

TEST(CleanupReappearanceObservation, JudgesTheLatestCompletedCleanupByALaterScan) {
  auto cancelled = cleanup;
  cancelled.occurredAt = {11};
  cancelled.wasCancelled = true;
  EXPECT_EQ(assess({cancelled}, scanAt(20, {})), noRecentCleanup);

  auto unrecorded = cleanup;
  unrecorded.occurredAt = {12};
  unrecorded.cleanedItems = {};
  // The entry at 12 counts as the latest although it is listed second, and its lack of items
  // decides before the scan at 1 is found to be too early.
  EXPECT_EQ(assess({cleanup, unrecorded}, scanAt(1, {})), noRecordedCleanedItems);

  // A scan at the very time of the cleanup is not a later one.
  EXPECT_EQ(assess({cleanup}, scanAt(10, {cleaned("/a", 600)})), awaitingFollowupScan);
  // The cancelled cleanup at 11 is passed over for the one at 10. Of its 1000 bytes, 500 are half
  // and already substantial, while 499 are partial.
  EXPECT_EQ(assess({cancelled, cleanup}, scanAt(20, {cleaned("/a", 500)})), substantialReappearance);
  EXPECT_EQ(assess({cleanup}, scanAt(20, {cleaned("/a", 499)})), partialReappearance);

  // Nothing was removed at /c, but its 7 bytes are in the same category and are reported there.
  const auto elsewhere = CleanupReappearanceObservation::of({cleanup}, scanAt(20, {cleaned("/c", 7)}));
  EXPECT_EQ(elsewhere.assessment, noSamePathReappearance);
  EXPECT_EQ(elsewhere.categoryReappearedBytes, 7);
  EXPECT_EQ(elsewhere.recordedCleanedBytes, 1000);
}

TEST(CleanupReappearanceObservation, BlamesNoAppForWhatARestoreMayHaveBroughtBack) {
  using enum CleanupAuditSource;
  // Without the restore, 600 of 1000 bytes back at /a would be substantial, so any other answer
  // comes from the restore alone.
  const auto with = [](const CleanupAuditEntry& restore) {
    return assess({restore, cleanup}, scanAt(20, {cleaned("/a", 600)}));
  };
  EXPECT_EQ(with(restoreAt(11, cleanupDashboard, {"/other"})), ambiguousAfterRestore);
  EXPECT_EQ(with(restoreAt(11, macInsights)), ambiguousAfterRestore);
  // Paths are compared in their normal form: /x/../a is /a, which was cleaned.
  EXPECT_EQ(with(restoreAt(11, macInsights, {"/x/../a"})), ambiguousAfterRestore);
  EXPECT_EQ(with(restoreAt(11, macInsights, {"/other"})), substantialReappearance);
  // A restore at 10 is not later than the cleanup and explains nothing.
  EXPECT_EQ(with(restoreAt(10, cleanupDashboard)), substantialReappearance);
}

TEST(RestoreCenter, LooksIntoTheHistoryForAMoveThatWasNotUndone) {
  const auto recorded = [](CleanupAuditOperation operation, double when) {
    CleanupAuditEntry entry = {
        .occurredAt = {when}, .operation = operation, .mode = CleaningMode::moveToTrash};
    if (operation == CleanupAuditOperation::clean) entry.succeededItemCount = 1;
    return entry;
  };
  const auto older = recorded(CleanupAuditOperation::clean, 1),
             undone = recorded(CleanupAuditOperation::restore, 2),
             newer = recorded(CleanupAuditOperation::clean, 3);
  // The restore at 2 undoes only the cleanup before it, so the one at 3 is still offered. Without
  // that one nothing is left to offer.
  EXPECT_EQ(restoreCenterSnapshot({}, {newer, undone, older}).recordedAt, Date{3});
  EXPECT_EQ(restoreCenterSnapshot({}, {undone, older}).recordedAt, std::nullopt);
  const CleanResult latest = {.cleanedItems = {cleaned("/a", 1)}};
  EXPECT_EQ(restoreCenterSnapshot(latest, {newer}), CleanupRestoreCenterSnapshot::of(latest));
}
