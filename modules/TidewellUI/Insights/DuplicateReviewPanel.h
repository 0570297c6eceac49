#pragma once

#include "TidewellUI/Insights/InsightFileRowView.h"

/// How much of the extra copies of a group is chosen.
enum class DuplicateGroupSelectionState {
  unavailable,  ///< None of them may be.
  none,
  partial,
  all
};

/// A group of equal files with what is chosen of it.
struct DuplicateReviewGroupPresentation {
  std::int64_t extraCount = 0, selectableCount = 0, selectedCount = 0;
  std::int64_t extraBytes = 0, selectableBytes = 0;  ///< What deleting them frees.
  DuplicateGroupSelectionState selectionState = {};

  static DuplicateReviewGroupPresentation of(const DuplicateFileGroup& group, const InsightReview& review,
                                             const std::set<std::string>& selectedIDs);
  bool operator==(const DuplicateReviewGroupPresentation&) const = default;
};

/// The groups of equal files that a scan found. Of each, the copy to keep stands first and can't be chosen.
struct DuplicateReviewPanel {
  std::shared_ptr<const InsightReview> review;
  std::shared_ptr<const std::set<std::string>> selectedIDs;
  InsightFileActions actions;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
