/*
 * Checks the texts shown to people, namely sizes, categories and errors, together with the rule
 * for when a candidate needs a manual review.
 */
#include <gtest/gtest.h>
#include <limits>

#include "CleanerCore/Model/ByteSizeFormatter.h"
#include "CleanerCore/Model/CleaningError.h"
#include "CleanerCore/Safety/CleanupManualReviewPolicy.h"

TEST(ByteSizeFormatter, RoundsAsPrintfDoesAndKeepsTheUnit) {
  // Below 10 there are two decimals, from 10 on one, and zeros at the end are dropped. Ties go to
  // the even digit: 1152 is 1.125 KB and gives 1.12, 10496 is 10.25 KB and gives 10.2. The unit is
  // chosen before rounding, so 1048575 stays at 1024 KB, and beyond PB there is no larger unit.
  const std::pair<std::int64_t, std::string_view> sizes[] = {
      {-5, "0 bytes"},
      {1, "1 bytes"},
      {1023, "1023 bytes"},
      {1024, "1 KB"},
      {1029, "1 KB"},
      {1100, "1.07 KB"},
      {1152, "1.12 KB"},
      {1408, "1.38 KB"},
      {1536, "1.5 KB"},
      {10239, "10 KB"},
      {10250, "10 KB"},
      {10496, "10.2 KB"},
      {102400, "100 KB"},
      {1048575, "1024 KB"},
      {1048576, "1 MB"},
      {1610612736, "1.5 GB"},
      {std::int64_t(1) << 60, "1024 PB"},
      {std::numeric_limits<std::int64_t>::max(), "8192 PB"},
  };
  for (const auto& [bytes, text] : sizes) EXPECT_EQ(ByteSizeFormatter::format(bytes, "de"), text);
  // Korean has no space before the unit, and the language is recognised with a region and in any
  // letter case.
  EXPECT_EQ(ByteSizeFormatter::format(512, "ko"), "512byte");
  EXPECT_EQ(ByteSizeFormatter::format(1536, "KO-kr"), "1.5KB");
}

TEST(CleanupManualReviewPolicy, AsksWheneverSourceSafetyOrCategoryDoes) {
  const auto asks = [](CleanupCategory category, CleanupSafety safety, bool bySource = false) {
    return CleanupManualReviewPolicy::requiresManualReview(CleanupCandidate::make(
        {.category = category, .safety = safety, .requiresManualReviewBySource = bySource}));
  };
  using enum CleanupCategory;
  // Caution alone doesn't call for a review; the three cases after it each have one reason that
  // does.
  EXPECT_FALSE(asks(userCaches, CleanupSafety::caution));
  EXPECT_TRUE(asks(userCaches, CleanupSafety::safe, true));
  EXPECT_TRUE(asks(userCaches, CleanupSafety::manualReview));
  EXPECT_TRUE(asks(customFolder, CleanupSafety::safe));
  EXPECT_FALSE(asks(temporaryFiles, CleanupSafety::safe));
}

TEST(CleanupCategory, HasTextsOfItsOwn) {
  for (const auto category : allCases<CleanupCategory>()) {
    EXPECT_FALSE(displayName(category).empty());
    EXPECT_TRUE(explanation(category).ends_with('.'));
  }
  // Compares the length of the text, so an edit that changes it has to be made here as well.
  EXPECT_EQ(explanation(CleanupCategory::deviceBackups).size(), 124u);
}

TEST(CleaningError, EndsItsMessageWithThePathAsPeopleReadIt) {
  // The byte that is no valid UTF-8 stays in the path and is replaced just in the message.
  EXPECT_EQ((CleaningError{CleaningError::pathNotAllowed, Path("/tmp/x\xFF")}.message()),
            "Path is outside the active scan scope: /tmp/x\uFFFD");
  // This kind of error leaves out the path it was given.
  EXPECT_EQ((CleaningError{CleaningError::moveToTrashUnavailable, Path("/tmp/x")}.message()),
            "Move to Trash is only available on macOS");
}
