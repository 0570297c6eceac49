/*
 * Writes dates through ICU formatters that each thread makes once and keeps. A Date is first
 * turned into what the clocks show, and the formatters run in GMT so that they don't shift it
 * again. Texts for given fields share one path, whose cache key holds all that shapes the
 * formatter, while the two medium forms have formatters of their own. Two further functions take
 * the first weekday and the weekday titles from ICU's calendar data.
 */
#include "text/DateTexts.h"

#include <algorithm>
#include <unicode/dtfmtsym.h>
#include <unicode/smpdtfmt.h>

#include "text/Icu.h"

using icuSupport::require;

namespace {

// Takes ownership of `made`. ICU's factories can return null, which becomes an exception here
// before the format is used.
std::unique_ptr<icu::DateFormat> inUtc(icu::DateFormat* made) {
  std::unique_ptr<icu::DateFormat> format(made);
  require(format ? U_ZERO_ERROR : U_MISSING_RESOURCE_ERROR);
  format->setTimeZone(*icu::TimeZone::getGMT());
  return format;
}

/// Traditional Chinese calls the time "early morning" in this form alone, and "AM" in all others.
void sayHalvesOfTheDay(icu::SimpleDateFormat& format) {
  icu::UnicodeString pattern;
  format.applyPattern(format.toPattern(pattern).findAndReplace("B", "a"));
}

/// ICU keeps the first time zone that it reads and knows nothing of `calendar`. So it gets what the
/// clocks show, as if that were UTC.
std::string write(std::chrono::local_seconds clock, const icu::DateFormat& format) {
  icu::UnicodeString text;
  // ICU counts in milliseconds: a clock at 16:05 on 1970-01-01 is 57900 seconds and goes in as
  // 57900000.
  format.format(static_cast<double>(clock.time_since_epoch().count()) * 1000, text);
  return icuSupport::utf8(text);
}

std::string writeFields(std::chrono::local_seconds clock, std::string_view skeleton,
                        const std::string& language, UDisplayContext context = UDISPCTX_CAPITALIZATION_NONE) {
  // One cache serves all calls of this function, so language, skeleton and context must all be in
  // the key. Without the context, a heading could get the formatter of running text.
  const std::string name = language + ' ' + std::string(skeleton) + ' ' + std::to_string(context);
  return write(clock, icuSupport::cached(name, [&] {
                 UErrorCode status = U_ZERO_ERROR;
                 auto format = inUtc(icu::DateFormat::createInstanceForSkeleton(
                     icuSupport::utf16(skeleton), icuSupport::locale(language), status));
                 require(status);
                 format->setContext(context, status);
                 require(status);
                 return format;
               }));
}

}  // namespace

std::string DateTexts::medium(Date date) const {
  // The language is enough as a key: `cached` keeps a separate map for each type of `make`, and
  // each lambda has its own type. So this entry can't be mixed up with that of mediumWithTime().
  return write(calendar::clockTime(date), icuSupport::cached(language_, [&] {
                 return inUtc(icu::DateFormat::createDateInstance(icu::DateFormat::kMedium,
                                                                  icuSupport::locale(language_)));
               }));
}

std::string DateTexts::mediumWithTime(Date date) const {
  return write(calendar::clockTime(date), icuSupport::cached(language_, [&] {
                 auto format = inUtc(icu::DateFormat::createDateTimeInstance(
                     icu::DateFormat::kMedium, icu::DateFormat::kShort, icuSupport::locale(language_)));
                 sayHalvesOfTheDay(static_cast<icu::SimpleDateFormat&>(*format));
                 return format;
               }));
}

std::string DateTexts::fields(Date date, std::string_view skeleton) const {
  return writeFields(calendar::clockTime(date), skeleton, language_);
}

std::string DateTexts::fields(std::chrono::local_seconds clock, std::string_view skeleton) const {
  return writeFields(clock, skeleton, language_);
}

std::string DateTexts::heading(std::chrono::local_seconds clock, std::string_view skeleton) const {
  return writeFields(clock, skeleton, language_, UDISPCTX_CAPITALIZATION_FOR_BEGINNING_OF_SENTENCE);
}

std::chrono::weekday firstWeekday(std::string_view language) {
  UErrorCode status = U_ZERO_ERROR;
  std::unique_ptr<icu::Calendar> calendar(
      icu::Calendar::createInstance(icuSupport::locale(language), status));
  require(status);
  const auto day = calendar->getFirstDayOfWeek(status);
  require(status);
  // ICU numbers Sunday as 1 and std::chrono as 0, so Monday goes from 2 to 1.
  return std::chrono::weekday(static_cast<unsigned>(day - UCAL_SUNDAY));
}

std::array<std::string, 7> weekdayTitles(std::string_view language) {
  UErrorCode status = U_ZERO_ERROR;
  const icu::DateFormatSymbols symbols(icuSupport::locale(language), status);
  require(status);
  int count = 0;
  const icu::UnicodeString* names =
      symbols.getWeekdays(count, icu::DateFormatSymbols::STANDALONE, icu::DateFormatSymbols::ABBREVIATED);
  std::array<std::string, 7> titles;
  // ICU's array is indexed by its own day numbers, 1 to 7, and its entry 0 names no day. The added
  // 1 makes Saturday the last one copied.
  std::transform(names + UCAL_SUNDAY, names + UCAL_SATURDAY + 1, titles.begin(), icuSupport::utf8);
  return titles;
}
