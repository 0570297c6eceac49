/*
 * Judges one candidate by its path and by the manual review policy, and turns the two answers into
 * a recommendation and a list of checks. The third check is the same on every card: it is still to
 * come.
 */
#include "CleanerCore/Safety/CleanupProofCard.h"

#include "CleanerCore/Safety/CleanupManualReviewPolicy.h"
#include "CleanerCore/Safety/ProtectedUserData.h"

CleanupProofCard CleanupProofCard::of(const CleanupCandidate& candidate) {
  using Recommendation = CleanupProofRecommendationState;
  using enum CleanupProofCheckKind;
  using enum CleanupProofCheckState;
  const bool isProtected = isProtectedUserDataPath(candidate.url);
  const bool isToBeReviewed = CleanupManualReviewPolicy::requiresManualReview(candidate);

  // Protection outranks review: a candidate with both gets blockedByPolicy, though its second
  // check still says needsReview.
  return {.policyVersion = "cleanup-proof-v1",
          .recommendationState = isProtected      ? Recommendation::blockedByPolicy
                                 : isToBeReviewed ? Recommendation::manualReviewRequired
                                                  : Recommendation::reviewReady,
          .checks = {{directNoTouchPath, isProtected ? blocked : passed},
                     {manualReviewPolicy, isToBeReviewed ? needsReview : passed},
                     {cleanupTimeRevalidation, required}},
          .requiresCleanupTimeRevalidation = true};
}
