#pragma once

#include <vector>

#include "CleanerCore/Model/CleanupCandidate.h"

/// How many things there are of each safety.
struct CleanupSafetyBreakdown {
  std::int64_t safeCount = 0;
  std::int64_t cautionCount = 0;
  std::int64_t manualReviewCount = 0;

  static CleanupSafetyBreakdown of(const std::vector<const CleanupCandidate*>& candidates);

  bool operator==(const CleanupSafetyBreakdown&) const = default;
};

struct CleanupPreviewCategorySummary {
  CleanupCategory category = {};
  std::int64_t count = 0;
  std::int64_t bytes = 0;

  bool operator==(const CleanupPreviewCategorySummary&) const = default;
};

/// What a selection amounts to, before anything is moved. A default one is that of no selection.
struct CleanupSelectionPreview {
  std::int64_t count = 0;
  std::int64_t bytes = 0;
  CleanupSafetyBreakdown safetyBreakdown = {};
  /// One for each category that occurs, the largest first.
  std::vector<CleanupPreviewCategorySummary> categorySummaries = {};

  static CleanupSelectionPreview of(const std::vector<const CleanupCandidate*>& candidates);

  bool operator==(const CleanupSelectionPreview&) const = default;
};
