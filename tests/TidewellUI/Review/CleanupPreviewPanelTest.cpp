#include <gmock/gmock.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Review/CleanupPreviewPanel.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::HasSubstr;

namespace {

std::string readOut(const CleanupSelectionPreview& preview, AppLanguage language = AppLanguage::english) {
  ViewDriver driver(CleanupPreviewPanel{preview, {language}} | tidewellLook({.language = language}),
                    {700, 900});
  driver.press(TidewellCopy{language}.text("열기", "Open details"));
  return driver.readOut();
}

using enum CleanupCategory;
constexpr std::int64_t MB = 1 << 20, GB = 1 << 30;
const CleanupSelectionPreview selection = {
    .count = 7,
    .bytes = 2 * GB,
    .safetyBreakdown = {.safeCount = 4, .cautionCount = 1, .manualReviewCount = 2},
    .categorySummaries = {{userCaches, 3, GB},
                          {userLogs, 1, 900 * MB},
                          {customFolder, 1, 90 * MB},
                          {packageManagerCaches, 1, 6 * MB},
                          {developerToolCaches, 1, 4 * MB}}};

}  // namespace

TEST(CleanupPreviewPanel, PromisesNoSpaceBeforeTheTrashIsEmptied) {
  const std::string words = readOut(selection);
  EXPECT_THAT(words, HasSubstr("before moving 7 items (2 GB) to Trash."));
  EXPECT_THAT(words,
              HasSubstr("Planned Trash move, 2 GB, Recovered now, 0 bytes, After Trash is emptied, 2 GB"));
  EXPECT_THAT(words, HasSubstr("Confidence summary: 4 Safe, 1 Caution, 2 Manual Review"));
}

TEST(CleanupPreviewPanel, NamesTheLargestCategoriesAndAddsUpTheRest) {
  EXPECT_THAT(readOut(selection), HasSubstr("2 more categories · 2 items · 10 MB"));
  EXPECT_THAT(readOut(selection, AppLanguage::korean), HasSubstr("외 2개 카테고리 · 2개 · 10MB"));
  CleanupSelectionPreview four = selection;
  four.categorySummaries.pop_back();
  EXPECT_THAT(readOut(four), HasSubstr("1 more category · 1 item · 6 MB"));
}

TEST(CleanupPreviewPanel, SaysThatNothingIsSelected) {
  const std::string words = readOut({});
  EXPECT_THAT(words, HasSubstr("No selected items. Select items to see the review summary before cleanup."));
  EXPECT_THAT(words, HasSubstr("No confidence summary until items are selected."));
  EXPECT_THAT(words, HasSubstr("Category preview appears after selection."));
}
