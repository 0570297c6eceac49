#pragma once

#include <compare>
#include <ctime>
#include <functional>
#include <string>

/// A moment, as seconds since 2001-01-01 00:00 UTC.
///
/// Recorded dates are compared exactly, so a date is never rounded: the same file gives the same
/// number on every read, and JSON keeps each bit of it.
struct Date {
  double seconds = 0;

  static constexpr double unixEpoch = -978307200;  ///< 1970-01-01 UTC on this scale.

  /// The wall clock's reading, which people and networks may set at any time.
  static Date now();
  static Date fromTimespec(const timespec& time);
  static constexpr Date fromUnixSeconds(double seconds) { return {seconds + unixEpoch}; }
  constexpr double unixSeconds() const { return seconds - unixEpoch; }

  constexpr Date operator+(double more) const { return {seconds + more}; }
  constexpr Date operator-(double less) const { return {seconds - less}; }
  /// Seconds from `earlier` to this date.
  constexpr double operator-(Date earlier) const { return seconds - earlier.seconds; }

  /// "2025-03-04T05:06:07.123Z": in UTC, to the nearest millisecond.
  std::string isoText() const;
  /// "20250304-050607", also in UTC, for the names of files.
  std::string fileStamp() const;

  constexpr auto operator<=>(const Date&) const = default;
};

template <>
struct std::hash<Date> {
  size_t operator()(Date date) const noexcept { return std::hash<double>{}(date.seconds); }
};
