#pragma once

#include <vector>

#include "CleanerCore/Model/CleanupCandidate.h"

/// What the checks of a proof card say together.
enum class CleanupProofRecommendationState {
  reviewReady,
  manualReviewRequired,
  blockedByPolicy,  ///< It's protected user data.
};
constexpr auto enumNames(CleanupProofRecommendationState) {
  return caseNames("reviewReady", "manualReviewRequired", "blockedByPolicy");
}

enum class CleanupProofCheckKind {
  directNoTouchPath,        ///< Is the item itself a protected place?
  manualReviewPolicy,       ///< Does the user have to look at it?
  cleanupTimeRevalidation,  ///< All is checked once more when it's cleaned up.
};
constexpr auto enumNames(CleanupProofCheckKind) {
  return caseNames("directNoTouchPath", "manualReviewPolicy", "cleanupTimeRevalidation");
}

enum class CleanupProofCheckState {
  passed,
  needsReview,
  blocked,
  required,  ///< Still to come.
};
constexpr auto enumNames(CleanupProofCheckState) {
  return caseNames("passed", "needsReview", "blocked", "required");
}

struct CleanupProofCheck {
  CleanupProofCheckKind kind = {};
  CleanupProofCheckState state = {};

  static constexpr auto fields() {
    return recordFields(field("kind", &CleanupProofCheck::kind), field("state", &CleanupProofCheck::state));
  }
  bool operator==(const CleanupProofCheck&) const = default;
};

/// Tells the user which checks stand behind offering a candidate, and what they found. Cleaning it up
/// checks everything anew and never asks this card.
struct CleanupProofCard {
  std::string policyVersion = {};
  CleanupProofRecommendationState recommendationState = {};
  std::vector<CleanupProofCheck> checks = {};  ///< One of each kind, in the order of the kinds.
  bool requiresCleanupTimeRevalidation = false;

  static CleanupProofCard of(const CleanupCandidate& candidate);

  static constexpr auto fields() {
    return recordFields(
        field("policyVersion", &CleanupProofCard::policyVersion),
        field("recommendationState", &CleanupProofCard::recommendationState),
        field("checks", &CleanupProofCard::checks),
        field("requiresCleanupTimeRevalidation", &CleanupProofCard::requiresCleanupTimeRevalidation));
  }
  bool operator==(const CleanupProofCard&) const = default;
};
