#pragma once

#include <functional>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

// What fills a page of finds when there are none on the whole report. What has no action has no button. The
// obstacle goes on, and no scan can begin meanwhile.

/// There was no scan yet.
struct ReadyToScanEmptyState {
  TidewellCopy copy;
  std::function<void()> onScan;
  std::optional<std::string> obstacle = {};

  View body(ViewContext& context) const;
};

/// There can't be one before the user has chosen the home folder. The scan then begins by itself.
struct HomeFolderEmptyState {
  TidewellCopy copy;
  std::function<void()> onChoose;
  std::optional<std::string> obstacle = {};

  View body(ViewContext& context) const;
};

/// Something was skipped because it couldn't be read.
struct SkippedItemsEmptyState {
  std::int64_t skippedCount = 0;
  TidewellCopy copy;
  std::function<void()> onReview = {};
  std::function<void()> onScanAgain;
  std::optional<std::string> obstacle = {};

  View body(ViewContext& context) const;
};

/// Everything was looked at.
struct NoCandidatesEmptyState {
  TidewellCopy copy;
  std::function<void()> onAdjustScope = {};
  std::function<void()> onAddFolder;
  std::optional<std::string> obstacle = {};

  View body(ViewContext& context) const;
};
