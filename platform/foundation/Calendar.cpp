#include "foundation/Calendar.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace {

using Seconds = std::int64_t;  ///< Since 1970, in UTC or as local clocks count them.
constexpr Seconds hour = 3600;

/// How far local clocks are ahead of UTC. Asks for the zone anew, which `localtime_r` alone does not.
Seconds zoneOffset(Seconds utc) {
  tzset();
  const time_t time = utc;
  tm local = {};
  localtime_r(&time, &local);
  return local.tm_gmtoff;
}

Seconds wholeSeconds(Date date) {
  // Damaged files hold dates that no calendar knows; these ends lie some 30,000 years away.
  constexpr double farAway = 1e12;
  return static_cast<Seconds>(std::floor(std::fmax(-farAway, std::fmin(farAway, date.unixSeconds()))));
}

/// The first second in `(from, to]` that has the offset of `to`, when they differ.
Seconds offsetChange(Seconds from, Seconds to) {
  const Seconds newOffset = zoneOffset(to);
  while (to - from > 1) {
    const Seconds middle = from + (to - from) / 2;
    (zoneOffset(middle) == newOffset ? to : from) = middle;
  }
  return to;
}

}  // namespace

std::chrono::local_seconds calendar::clockTime(Date date) {
  const Seconds utc = wholeSeconds(date);
  return std::chrono::local_seconds(std::chrono::seconds(utc + zoneOffset(utc)));
}

calendar::Day calendar::day(Date date) {
  return std::chrono::floor<std::chrono::days>(clockTime(date));
}

std::optional<Date> calendar::firstTime(Day day, int hours, int minutes) {
  const Seconds clock =
      std::chrono::local_seconds(day).time_since_epoch().count() + hours * hour + minutes * 60;
  // No zone is further than this from UTC, and none changes twice in such a span.
  const Seconds before = clock - 16 * hour, after = clock + 16 * hour;
  const Seconds oldOffset = zoneOffset(before), newOffset = zoneOffset(after);
  Seconds utc = clock - oldOffset;
  if (oldOffset != newOffset) {
    const Seconds change = offsetChange(before, after);
    if (utc >= change) utc = std::max(change, clock - newOffset);
  }
  const Date date = Date::fromUnixSeconds(static_cast<double>(utc));
  if (calendar::day(date) != day) return std::nullopt;
  return date;
}
