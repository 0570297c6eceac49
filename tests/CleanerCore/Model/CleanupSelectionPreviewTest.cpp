/*
 * Checks the summary of a selection: its count and bytes, how many items have each safety level,
 * and a line for each category. The selection is a list of pointers, and an empty one gives the
 * same as a default preview.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "CleanerCore/Model/CleanupSelectionPreview.h"

using testing::ElementsAre;

TEST(CleanupSelectionPreview, SumsUpByCategoryAndSafety) {
  using enum CleanupCategory;
  using enum CleanupSafety;
  const std::vector<CleanupCandidate> candidates = {
      {.category = userLogs, .sizeBytes = 3, .safety = safe},
      {.category = temporaryFiles, .sizeBytes = 0, .safety = safe},
      {.category = userCaches, .sizeBytes = 1, .safety = caution},
      {.category = userCaches, .sizeBytes = 2, .safety = safe},
      {.category = xcodeDeviceSupport, .sizeBytes = 9, .safety = safe},
  };
  std::vector<const CleanupCandidate*> selected;
  // The pointers lead into candidates, which must stay alive and unmoved while they are used.
  for (const CleanupCandidate& candidate : candidates) selected.push_back(&candidate);
  const auto preview = CleanupSelectionPreview::of(selected);
  EXPECT_EQ(preview.count, 5);
  EXPECT_EQ(preview.bytes, 15);
  EXPECT_EQ(preview.safetyBreakdown, (CleanupSafetyBreakdown{4, 1, 0}));
  using Summary = CleanupPreviewCategorySummary;
  // The largest category comes first. Caches (1 + 2) and logs tie at 3 bytes, and caches lead
  // although a log was selected first.
  EXPECT_THAT(preview.categorySummaries,
              ElementsAre(Summary{xcodeDeviceSupport, 1, 9}, Summary{userCaches, 2, 3},
                          Summary{userLogs, 1, 3}, Summary{temporaryFiles, 1, 0}));

  EXPECT_EQ(CleanupSelectionPreview::of({}), CleanupSelectionPreview());
}
