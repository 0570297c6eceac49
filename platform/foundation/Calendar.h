#pragma once

#include <chrono>
#include <optional>

#include "foundation/Date.h"

/// Days as the user's clocks show them: in the system's time zone, also when that changes while the
/// program runs. From any thread.
///
/// A day is counted without a zone, so `std::chrono` does the rest:
///
///     const calendar::Day today = calendar::day(Date::now());
///     today + std::chrono::days(1);            // tomorrow
///     (today - calendar::day(date)).count();   // days ago, right also across a day of 23 hours
///     std::chrono::year_month_day(today);      // year, month and day of the month
///     std::chrono::weekday(today);
namespace calendar {

using Day = std::chrono::local_days;

/// What the clocks show at `date`, to the second.
std::chrono::local_seconds clockTime(Date date);

/// The day on which `date` falls.
Day day(Date date);

/// The first moment of `day` at which clocks read the given time or later; at 0:00, its start. So a time that
/// the clocks skip counts as the moment after the gap, and of a repeated one the first counts. Nothing when
/// the day has no such moment, or when the zone left out the whole day.
std::optional<Date> firstTime(Day day, int hour, int minute);

}  // namespace calendar
