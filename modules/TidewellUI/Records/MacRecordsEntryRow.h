#pragma once

#include <functional>

#include "TidewellUI/Records/MacRecordsScreenText.h"
#include "views/View.h"

/// A record of the history. What it was about unfolds below it.
struct MacRecordsEntryRow {
  MacRecordsScreenText::Row row;
  bool isExpanded = false;
  std::function<void(bool)> onExpand;

  View body(ViewContext& context) const;
  bool showsSameAs(const MacRecordsEntryRow& other) const {
    return isExpanded == other.isExpanded && row == other.row;
  }
};
