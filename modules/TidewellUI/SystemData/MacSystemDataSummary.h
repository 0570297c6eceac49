#pragma once

#include "TidewellUI/Page/MacCleanRingContent.h"
#include "TidewellUI/SystemData/MacSystemDataFacts.h"

/// What the card of the page shows: how much was measured, and who can reduce which part of it.
struct MacSystemDataSummary {
  struct LegendItem {
    MacSystemDataReducer reducer = {};
    std::string title;
    std::optional<std::string> totalText = {};

    bool operator==(const LegendItem&) const = default;
  };

  MacCleanRingCentre centre;
  MacCleanRingContent ring;
  std::vector<LegendItem> legend = {};  ///< For whom there are rows.

  /// While the first measurement goes on.
  static MacSystemDataSummary measuring(const std::string& status);
  /// Of pieces that have been measured, each with its row.
  static MacSystemDataSummary of(const MacSystemDataFacts& facts, const std::vector<MacSystemDataRow>& rows,
                                 const TidewellCopy& copy);

  bool operator==(const MacSystemDataSummary&) const = default;
};
