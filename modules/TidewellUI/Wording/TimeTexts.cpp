#include "TidewellUI/Wording/TimeTexts.h"

#include <algorithm>

#include "foundation/Calendar.h"
#include "text/DateTexts.h"
#include "text/RelativeTimes.h"

namespace {

constexpr double minute = 60, hour = 3600, day = 86'400;

int year(Date date) {
  return int(std::chrono::year_month_day(calendar::day(date)).year());
}

}  // namespace

std::string formattedNoticeDate(Date date, const TidewellCopy& copy) {
  return DateTexts(copy.locale()).fields(date, "MMMdjm");
}

std::string dateAndTimeText(Date date, Date now, const TidewellCopy& copy) {
  return DateTexts(copy.locale()).fields(date, year(date) == year(now) ? "MMMdjm" : "yMMMdjm");
}

std::string relativeAgeText(Date date, Date now, const TidewellCopy& copy) {
  const double elapsed = std::max(0.0, now - date);
  const auto [unit, seconds] = elapsed >= day    ? std::pair(TimeUnit::day, day)
                               : elapsed >= hour ? std::pair(TimeUnit::hour, hour)
                                                 : std::pair(TimeUnit::minute, minute);
  return timeAgo(std::max<std::int64_t>(1, elapsed / seconds), unit, copy.locale());
}

MacNowTimeAgo MacNowTimeAgo::of(Date date, Date now) {
  const double elapsed = now - date;
  if (elapsed < 0) return byDay(date, now);
  if (elapsed < minute) return {Kind::justNow};
  if (elapsed < hour) return {Kind::minutesAgo, static_cast<std::int64_t>(elapsed / minute)};
  const MacNowTimeAgo byDays = byDay(date, now);
  if (byDays.kind != Kind::timeToday) return byDays;
  return {Kind::hoursAgo, static_cast<std::int64_t>(elapsed / hour)};
}

MacNowTimeAgo MacNowTimeAgo::byDay(Date date, Date now) {
  if (calendar::day(date) == calendar::day(now)) return {Kind::timeToday};
  if (date > now) return {Kind::dateAndTime};
  const std::int64_t days = calendarDaysBetween(date, now);
  return days == 1 ? MacNowTimeAgo{Kind::yesterday} : MacNowTimeAgo{Kind::daysAgo, days};
}

std::int64_t calendarDaysBetween(Date earlier, Date later) {
  return std::max<std::int64_t>(1, (calendar::day(later) - calendar::day(earlier)).count());
}

std::string timeAgoText(MacNowTimeAgo timeAgo, Date date, Date now, const TidewellCopy& copy) {
  using enum MacNowTimeAgo::Kind;
  switch (timeAgo.kind) {
    case justNow:
      return copy.text("방금", "just now");
    case minutesAgo:
      return ::timeAgo(timeAgo.count, TimeUnit::minute, copy.locale());
    case hoursAgo:
      return ::timeAgo(timeAgo.count, TimeUnit::hour, copy.locale());
    case yesterday:
      return yesterdayText(copy.locale());
    case daysAgo:
      return ::timeAgo(timeAgo.count, TimeUnit::day, copy.locale());
    case timeToday:
      return DateTexts(copy.locale()).fields(date, "jm");
    case dateAndTime:
      return dateAndTimeText(date, now, copy);
  }
  return {};
}
