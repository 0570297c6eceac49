#pragma once

#include <functional>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

// What a page of a finished scan shows when there is nothing on the whole report to clean up. What has no
// action has no button.

/// Something was skipped because it couldn't be read.
struct SkippedItemsEmptyState {
  std::int64_t skippedCount = 0;
  TidewellCopy copy;
  std::function<void()> onReview = {};
  std::function<void()> onScanAgain;

  View body(ViewContext& context) const;
};

/// Everything was looked at.
struct NoCandidatesEmptyState {
  TidewellCopy copy;
  std::function<void()> onAdjustScope = {};
  std::function<void()> onAddFolder;
  bool canAddFolder = true;

  View body(ViewContext& context) const;
};
