#include "TidewellUI/MenuBar/TidewellMenuBarReminder.h"

std::vector<TidewellMenuBarReminder> TidewellMenuBarReminderPolicy::reminders(
    const TidewellMenuBarStatusSnapshot& snapshot) const {
  const bool isLow = snapshot.diskTotalBytes > 0 && snapshot.diskFreeFraction() <= lowDiskFreeFraction;
  if (!isLow) return {};
  return {{TidewellMenuBarReminder::Kind::lowDiskSpace, TidewellMenuBarReminder::Severity::warning}};
}

bool TidewellMenuBarReminderPolicy::shouldDeliver(std::optional<Date> lastDeliveredAt, Date now) const {
  return !lastDeliveredAt || now - *lastDeliveredAt >= minimumInterval;
}
