#pragma once

#include "TidewellUI/Records/MacRecordsScreenText.h"
#include "views/Binding.h"
#include "views/View.h"

/// A record of the history. What it was about unfolds below it.
struct MacRecordsEntryRow {
  MacRecordsScreenText::Row row;
  Binding<bool> isExpanded;

  View body(ViewContext& context) const;
};
