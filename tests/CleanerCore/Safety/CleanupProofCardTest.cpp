/*
 * Checks the card that sums up why a candidate may or may not be cleaned: the results of its
 * checks and the recommendation drawn from them. It also has to survive being written as JSON and
 * read again.
 */
#include <gtest/gtest.h>

#include "CleanerCore/Safety/CleanupProofCard.h"

TEST(CleanupProofCard, BlocksProtectedDataEvenWhenItAlsoNeedsReview) {
  using enum CleanupProofRecommendationState;
  using State = CleanupProofCheckState;
  struct Case {
    CleanupCategory category;
    std::string path;
    CleanupProofRecommendationState recommendation;
    State protection;
    State review;
  };
  // Safety is safe throughout, so a needed review stems from the category. The last case is both
  // blocked and in need of review, and the block wins.
  const Case cases[] = {
      {CleanupCategory::userCaches, "/h/x", reviewReady, State::passed, State::passed},
      {CleanupCategory::customFolder, "/h/x", manualReviewRequired, State::passed, State::needsReview},
      {CleanupCategory::userCaches, "/h/Library/Mail", blockedByPolicy, State::blocked, State::passed},
      {CleanupCategory::deviceBackups, "/h/x.backup", blockedByPolicy, State::blocked, State::needsReview},
  };
  for (const auto& each : cases) {
    const auto card = CleanupProofCard::of(CleanupCandidate::make(
        {.url = Path(each.path), .category = each.category, .safety = CleanupSafety::safe}));
    EXPECT_EQ(card.recommendationState, each.recommendation) << each.path;
    // The order of the checks is compared too. The last one is required in each case, even for
    // blocked items.
    const std::vector<CleanupProofCheck> checks = {
        {CleanupProofCheckKind::directNoTouchPath, each.protection},
        {CleanupProofCheckKind::manualReviewPolicy, each.review},
        {CleanupProofCheckKind::cleanupTimeRevalidation, State::required}};
    EXPECT_EQ(card.checks, checks) << each.path;
    EXPECT_EQ(fromJson<CleanupProofCard>(toJson(card)), card);
  }
}
