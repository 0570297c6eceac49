#pragma once

#include <vector>

#include "TidewellUI/MenuBar/TidewellMenuBarStatusSnapshot.h"
#include "foundation/Enumeration.h"

/// Something that the user should look at, though no window is open.
struct TidewellMenuBarReminder {
  enum class Kind { lowDiskSpace };
  enum class Severity { notice, warning, critical };

  Kind kind = {};
  Severity severity = {};

  bool operator==(const TidewellMenuBarReminder&) const = default;
};
constexpr auto enumNames(TidewellMenuBarReminder::Kind) {
  return caseNames("lowDiskSpace");
}

/// When there is something to remind of, and how often that is said.
struct TidewellMenuBarReminderPolicy {
  double lowDiskFreeFraction = 0.1;  ///< Of the disk; so little or less is low.
  double minimumInterval = 6 * 3600;

  std::vector<TidewellMenuBarReminder> reminders(const TidewellMenuBarStatusSnapshot& snapshot) const;
  bool shouldDeliver(std::optional<Date> lastDeliveredAt, Date now) const;
};
