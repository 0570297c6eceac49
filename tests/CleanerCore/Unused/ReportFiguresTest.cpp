/*
 * Checks the small functions that derive figures from a scan, a selection or a report, and the
 * reason that belongs to a category. Each test fills in just the fields that its function depends
 * on and leaves the others at their defaults. None of them needs a real scan or real files.
 */
#include <gmock/gmock.h>

#include "CleanerCore/Unused/CleanupRecommendationReason.h"
#include "CleanerCore/Unused/ReportFigures.h"

using testing::ElementsAre;

TEST(ReportFigures, FollowFromAScan) {
  // 12.5 percent becomes 13, so halves go up; cutting off or rounding to the even number would
  // give 12.
  EXPECT_EQ(percentCompleted({.fractionCompleted = 0.125}), 13);
  EXPECT_TRUE(hasCompleteCoverage({.scannedRoots = {Path("/a")}, .hasCompletedScan = true}));
  // Neither a root without a completed scan nor a completed scan without a root is enough.
  EXPECT_FALSE(hasCompleteCoverage({.scannedRoots = {Path("/a")}}));
  EXPECT_FALSE(hasCompleteCoverage({.hasCompletedScan = true}));
}

TEST(ReportFigures, NameTheStrictestSafetyOfASelection) {
  using enum CleanupSafety;
  struct Case {
    CleanupSafetyBreakdown counts;
    std::optional<CleanupSafety> strictest;
    bool includesOthers;
  };
  // The counts stand for safe, caution and manualReview, in this order. The strictest is the last
  // one that isn't zero, however many safer items there are: {3, 1, 1} gives manualReview.
  for (const auto& [counts, strictest, includesOthers] : {Case{{0, 0, 0}, std::nullopt, false},
                                                          {{3, 0, 0}, safe, false},
                                                          {{3, 1, 0}, caution, true},
                                                          {{3, 1, 1}, manualReview, true}}) {
    const CleanupSelectionPreview selection = {.safetyBreakdown = counts};
    EXPECT_EQ(strictestSafety(selection), strictest);
    EXPECT_EQ(includesNonSafeItems(selection), includesOthers);
  }
}

TEST(ReportFigures, SumUpTheCopiesOfAllGroups) {
  const auto copy = [](const char* path, std::int64_t links) {
    return FileInsight::make({.url = Path(path), .sizeBytes = 10, .linkCount = links});
  };
  MacStorageInsightReport report = {
      .duplicateGroups = {{.files = {copy("/a", 1), copy("/b", 1), copy("/c", 2)}},
                          {.files = {copy("/d", 1)}},
                          {.files = {copy("/e", 1), copy("/f", 1)}}}};
  // The first file of each group counts as the one to keep and the rest as extra, in their order.
  // A group of one, such as that of /d, adds nothing.
  EXPECT_THAT(duplicateExtraFiles(report), ElementsAre(copy("/b", 1), copy("/c", 2), copy("/f", 1)));
  // Of the three extras only /c has more than one link, so 10 of their 30 bytes count.
  EXPECT_EQ(hardLinkedDuplicateExtraBytes(report), 10);
  EXPECT_TRUE(hasHardLinkedDuplicateExtras(report));

  const SystemResourceSnapshot snapshot = {.physicalMemoryBytes = 1};
  // Only the system snapshot is exchanged; what the scan found is carried over.
  EXPECT_EQ(replacingSystemSnapshot(report, snapshot).duplicateGroups, report.duplicateGroups);
  EXPECT_EQ(replacingSystemSnapshot(report, snapshot).systemSnapshot, snapshot);
}

TEST(CleanupRecommendationReason, IsOneForEachCategory) {
  EXPECT_EQ(rawValue(recommendationReason(CleanupCategory::groupContainerCaches)), "sharedContainerCache");
  EXPECT_EQ(rawValue(recommendationReason(CleanupCategory::customFolder)), "userSelectedFolder");
  EXPECT_EQ(rawValue(recommendationReason(CleanupCategory::deviceSoftwareUpdates)), "deviceSoftwareUpdate");
}
