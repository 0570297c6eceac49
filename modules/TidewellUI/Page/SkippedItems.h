#pragma once

#include "TidewellUI/Page/MacSkippedItemDisplayRow.h"
#include "views/View.h"

/// How many items a scan left alone for safety, and what kinds of them. Shows nothing when there are none.
struct SkippedItemsSafetySummaryView {
  SkippedItemSafetySummary summary;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};

/// The first skipped items with their reasons, and how many more there are.
struct SkippedItemsDetailList {
  std::vector<SkippedItem> items;
  TidewellCopy copy;
  size_t limit = 6;

  View body(ViewContext& context) const;
  /// There can be thousands of items, and the page around them changes with every tick.
  bool showsSameAs(const SkippedItemsDetailList& other) const;
};
