#include "TidewellUI/MenuBar/TidewellMenuBarReminder.h"

std::vector<TidewellMenuBarReminder> TidewellMenuBarReminderPolicy::reminders(
    const TidewellMenuBarStatusSnapshot& snapshot) const {
  const bool isLow = snapshot.diskTotalBytes > 0 && snapshot.diskFreeFraction() <= lowDiskFreeFraction;
  if (!isLow) return {};
  return {{TidewellMenuBarReminder::Kind::lowDiskSpace, TidewellMenuBarReminder::Severity::warning}};
}

bool TidewellMenuBarReminderPolicy::shouldDeliver(std::optional<Date> lastDeliveredAt, Date now) const {
  // A date that lies ahead is from a clock that was wrong. Until then nobody would be reminded.
  return !lastDeliveredAt || *lastDeliveredAt > now || now - *lastDeliveredAt >= minimumInterval;
}
