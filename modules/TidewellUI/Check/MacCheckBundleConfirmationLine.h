#pragma once

#include "TidewellUI/Check/MacCheckCandidates.h"
#include "TidewellUI/Wording/MacCheckBundle.h"

/// What the last question before a move says of one group.
struct MacCheckBundleConfirmationLine {
  MacCheckBundle bundle = {};
  std::int64_t bytes = 0;
  bool isLowerBound = false;
  bool includesChangedToday = false;
  /// Something that the user picked by hand, although nobody knows all of it or how old it is.
  bool includesUnreadOrUnknownAge = false;

  /// One for each group that something is moved of. None at all when something belongs to no group: then
  /// groups can't tell what is moved.
  static std::vector<MacCheckBundleConfirmationLine> lines(const MacCheckCandidates& moved,
                                                           const ScanReport& report);

  bool operator==(const MacCheckBundleConfirmationLine&) const = default;
};
