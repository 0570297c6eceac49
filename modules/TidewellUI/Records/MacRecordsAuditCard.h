#pragma once

#include "TidewellUI/Records/MacRecordsScreenText.h"
#include "views/Binding.h"
#include "views/View.h"

/// Whether somebody has changed the history. What such a check can't see unfolds below.
struct MacRecordsAuditCard {
  MacRecordsScreenText::Audit audit;
  Binding<bool> isExpanded;

  View body(ViewContext& context) const;
};

/// What a check catches and what it misses, in two columns or, where there is no room, below each other.
struct MacRecordsLimitTable {
  std::vector<MacRecordsScreenText::LimitRow> rows;

  View body(ViewContext& context) const;
};
