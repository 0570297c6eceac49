#include "text/DateTexts.h"

#include <algorithm>
#include <unicode/dtfmtsym.h>
#include <unicode/dtptngen.h>
#include <unicode/smpdtfmt.h>

#include "text/Icu.h"
#include "text/SystemZone.h"

using icuSupport::require;

namespace {

/// A formatter and the zone that it is set to.
struct Formatter {
  std::unique_ptr<icu::DateFormat> format;
  std::shared_ptr<const icu::TimeZone> zone = nullptr;
};

std::shared_ptr<const icu::TimeZone> namedZone(const std::string& name) {
  return icuSupport::cached(name, [&] {
    return std::make_unique<std::shared_ptr<const icu::TimeZone>>(
        icu::TimeZone::createTimeZone(icuSupport::utf16(name)));
  });
}

std::string write(Date date, Formatter& formatter, const std::string& zoneName) {
  auto zone = zoneName.empty() ? systemZone() : namedZone(zoneName);
  if (formatter.zone != zone) {
    formatter.format->setTimeZone(*zone);
    formatter.zone = std::move(zone);
  }
  icu::UnicodeString text;
  formatter.format->format(date.unixSeconds() * 1000, text);
  return icuSupport::utf8(text);
}

std::unique_ptr<Formatter> ofStyle(std::string_view language, icu::DateFormat::EStyle time) {
  auto format =
      icu::DateFormat::createDateTimeInstance(icu::DateFormat::kMedium, time, icuSupport::locale(language));
  require(format ? U_ZERO_ERROR : U_MISSING_RESOURCE_ERROR);
  return std::make_unique<Formatter>(std::unique_ptr<icu::DateFormat>(format));
}

}  // namespace

std::string DateTexts::medium(Date date) const {
  return write(
      date, icuSupport::cached(language_, [&] { return ofStyle(language_, icu::DateFormat::kNone); }), zone_);
}

std::string DateTexts::mediumWithTime(Date date) const {
  return write(date,
               icuSupport::cached(language_, [&] { return ofStyle(language_, icu::DateFormat::kShort); }),
               zone_);
}

std::string DateTexts::fields(Date date, std::string_view skeleton) const {
  Formatter& formatter = icuSupport::cached(language_ + ' ' + std::string(skeleton), [&] {
    UErrorCode status = U_ZERO_ERROR;
    const icu::Locale locale = icuSupport::locale(language_);
    std::unique_ptr<icu::DateFormat> format(
        icu::DateFormat::createInstanceForSkeleton(icuSupport::utf16(skeleton), locale, status));
    require(status);
    return std::make_unique<Formatter>(std::move(format));
  });
  return write(date, formatter, zone_);
}

int firstWeekday(std::string_view language) {
  UErrorCode status = U_ZERO_ERROR;
  std::unique_ptr<icu::Calendar> calendar(
      icu::Calendar::createInstance(icuSupport::locale(language), status));
  require(status);
  const int day = calendar->getFirstDayOfWeek(status);
  require(status);
  return day;
}

std::array<std::string, 7> weekdayTitles(std::string_view language) {
  UErrorCode status = U_ZERO_ERROR;
  const icu::DateFormatSymbols symbols(icuSupport::locale(language), status);
  require(status);
  int count = 0;
  // ICU counts weekdays from 1 and leaves the first place empty.
  const icu::UnicodeString* names =
      symbols.getWeekdays(count, icu::DateFormatSymbols::STANDALONE, icu::DateFormatSymbols::ABBREVIATED);
  std::array<std::string, 7> titles;
  std::transform(names + 1, names + count, titles.begin(), icuSupport::utf8);
  return titles;
}
