/*
 * Checks that a filter gives up the conditions no candidate of a report can meet, and that sizes
 * are summed by category.
 */
#include <gmock/gmock.h>

#include "CleanerCore/Unused/CandidateFilter.h"

using testing::ElementsAre;

TEST(CandidateFilter, AsksForNothingThatTheReportHasNot) {
  const auto candidate = [](CleanupCategory category, std::int64_t bytes) {
    return CleanupCandidate{.category = category, .sizeBytes = bytes, .safety = CleanupSafety::safe};
  };
  const ScanReport report = {.candidates = {candidate(CleanupCategory::userLogs, 2),
                                            candidate(CleanupCategory::userCaches, 3),
                                            candidate(CleanupCategory::userLogs, 2)}};
  const CandidateFilter filter = {"text", CleanupCategory::buildArchives, CleanupSafety::safe};
  // No candidate is in buildArchives, so that condition goes, while safe stays because the
  // candidates are safe. An empty report clears even the text.
  EXPECT_EQ(filter.pruned(report), (CandidateFilter{"text", std::nullopt, CleanupSafety::safe}));
  EXPECT_EQ(filter.pruned({}), CandidateFilter());
  // The two userLogs candidates become one summary of 2 + 2 = 4 bytes.
  EXPECT_THAT(CleanupCategorySummary::of(report),
              ElementsAre(CleanupCategorySummary{CleanupCategory::userLogs, 4},
                          CleanupCategorySummary{CleanupCategory::userCaches, 3}));
}
