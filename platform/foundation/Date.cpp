#include "foundation/Date.h"

#include <chrono>
#include <cmath>
#include <cstdint>
#include <fmt/format.h>

namespace {

/// A moment taken apart in UTC.
struct UtcFields {
  int year;
  unsigned month, day;
  std::int64_t hour, minute, second, millisecond;

  explicit UtcFields(double unixMilliseconds) {
    using namespace std::chrono;
    // Damaged files hold dates that no calendar knows.
    constexpr double farAway = 9e14;
    const sys_time<milliseconds> time(
        milliseconds(static_cast<std::int64_t>(std::fmax(-farAway, std::fmin(farAway, unixMilliseconds)))));
    const sys_days today = floor<days>(time);
    const year_month_day date(today);
    const hh_mm_ss clock(time - today);
    year = int(date.year());
    month = unsigned(date.month());
    day = unsigned(date.day());
    hour = clock.hours().count();
    minute = clock.minutes().count();
    second = clock.seconds().count();
    millisecond = clock.subseconds().count();
  }
};

}  // namespace

Date Date::fromTimespec(const timespec& time) {
  // The whole seconds are shifted first, as integers: the sum is then rounded only once.
  return {static_cast<double>(time.tv_sec + static_cast<time_t>(unixEpoch))
          + static_cast<double>(time.tv_nsec) / 1e9};
}

std::string Date::isoText() const {
  // Most whole milliseconds have no exact `double`: cutting would show many of them one too early.
  const UtcFields utc(std::round(unixSeconds() * 1000));
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:03}Z", utc.year, utc.month, utc.day, utc.hour,
                     utc.minute, utc.second, utc.millisecond);
}

std::string Date::fileStamp() const {
  const UtcFields utc(std::floor(unixSeconds()) * 1000);
  return fmt::format("{:04}{:02}{:02}-{:02}{:02}{:02}", utc.year, utc.month, utc.day, utc.hour, utc.minute,
                     utc.second);
}
