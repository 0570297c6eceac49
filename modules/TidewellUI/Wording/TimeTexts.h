#pragma once

#include <cstdint>
#include <string>

#include "TidewellUI/Wording/TidewellCopy.h"

// Ages and dates come out in the words of the language and aren't translated again. A sentence takes them as
// values. A day without its time comes from `text/DateTexts.h`.

/// "Dec 3, 4:05 PM", for what is never a year away.
std::string formattedNoticeDate(Date date, const TidewellCopy& copy);
/// The same, with the year when it isn't that of `now`.
std::string dateAndTimeText(Date date, Date now, const TidewellCopy& copy);

/// How long before `now` something happened, by the time that went by: "3 days ago". It takes no less than
/// a minute.
std::string relativeAgeText(Date date, Date now, const TidewellCopy& copy);

/// How long ago, or when, something was, as people count: in days of the calendar.
struct MacNowTimeAgo {
  enum class Kind { justNow, minutesAgo, hoursAgo, yesterday, daysAgo, timeToday, dateAndTime };

  Kind kind = {};
  std::int64_t count = 0;  ///< Of minutes, hours or days.

  static MacNowTimeAgo of(Date date, Date now);
  /// Without minutes and hours: what was today has its time.
  static MacNowTimeAgo byDay(Date date, Date now);
  bool operator==(const MacNowTimeAgo&) const = default;
};
/// Days of the calendar from one moment to the other, at least 1.
std::int64_t calendarDaysBetween(Date earlier, Date later);
/// "just now", "5 minutes ago", "yesterday", "4:05 PM"; `date` is the moment that `timeAgo` tells of.
std::string timeAgoText(MacNowTimeAgo timeAgo, Date date, Date now, const TidewellCopy& copy);
