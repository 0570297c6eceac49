#pragma once

#include <functional>

#include "TidewellUI/Wording/MacInsightFileSection.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Fills the page of a section as long as nobody has looked for its files.
struct InsightReadyCard {
  MacInsightFileSection section;
  TidewellCopy copy;
  std::function<void()> onScan;
  /// Goes on, and no scan can begin meanwhile.
  std::optional<std::string> obstacle = {};

  View body(ViewContext& context) const;
};
