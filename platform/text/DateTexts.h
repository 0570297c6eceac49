#pragma once

#include <array>
#include <chrono>
#include <string>
#include <string_view>

#include "foundation/Calendar.h"

/// Writes dates as people of one language write them, in the time zone that the system has at that
/// moment. Cheap to make, and quick enough for every row of a long list.
///
///     DateTexts dates("en");
///     dates.medium(date);              // "Dec 3, 2026"
///     dates.fields(date, "MMMdjm");    // "Dec 3, 4:05 PM"
///     dates.fields(day, "MMMMEEEEd");  // "Thursday, December 3"
///
/// English times have U+202F, a narrow blank, before "AM" and "PM".
class DateTexts {
 public:
  explicit DateTexts(std::string_view language) : language_(language) {}

  /// The day: "Dec 3, 2026", "2026. 12. 3.".
  std::string medium(Date date) const;
  /// The day and the time to the minute: "Dec 3, 2026, 4:05 PM".
  std::string mediumWithTime(Date date) const;

  /// Just the fields that `skeleton` names, in the order and with the words of the language:
  /// "y" year, "MMMM" and "MMM" full and short month, "d" day, "EEEE" full weekday, "jm" time.
  std::string fields(Date date, std::string_view skeleton) const;
  /// Of a day, or of what clocks show: `calendar::Day() + std::chrono::hours(12)`.
  std::string fields(std::chrono::local_seconds clock, std::string_view skeleton) const;
  /// The same where it stands alone, as a heading: "Mai 2026" in French, not "mai 2026".
  std::string heading(std::chrono::local_seconds clock, std::string_view skeleton) const;

 private:
  std::string language_;
};

/// The day that begins a week in the calendars of the language.
std::chrono::weekday firstWeekday(std::string_view language);

/// Short titles for the columns of a calendar ("Sun", "일"), from Sunday on.
std::array<std::string, 7> weekdayTitles(std::string_view language);
