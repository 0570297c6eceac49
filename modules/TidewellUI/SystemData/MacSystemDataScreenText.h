#pragma once

#include <set>

#include "TidewellUI/SystemData/MacSystemDataSummary.h"

struct MacSystemDataRowGroup {
  MacSystemDataReducer reducer = {};
  std::vector<MacSystemDataRow> rows = {};

  bool operator==(const MacSystemDataRowGroup&) const = default;
};

/// All that the page says of the facts.
struct MacSystemDataScreenText {
  std::optional<std::string> status = {};  ///< Nothing while the card's value says it.
  MacSystemDataSummary summary;
  std::vector<MacSystemDataRowGroup> groups = {};  ///< By who can reduce them; none is empty.
  std::optional<std::string> unreadableLine = {};
  std::vector<std::string> readingGuideLines = {};

  static MacSystemDataScreenText of(const MacSystemDataFacts& facts, const TidewellCopy& copy);

  // What is read out when a measurement has ended.

  static std::optional<std::string> phaseAnnouncement(MacSystemDataModel::Phase before,
                                                      MacSystemDataModel::Phase now,
                                                      const TidewellCopy& copy);
  /// The sizes that are known now.
  std::string announcement(const std::set<SystemDataPieceKind>& kinds) const;

  bool operator==(const MacSystemDataScreenText&) const = default;
};
