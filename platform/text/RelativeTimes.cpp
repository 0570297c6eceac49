/*
 * Words times relative to now with ICU formatters that each thread keeps for each language. Counts
 * are negated on the way, because ICU takes the past as negative.
 */
#include "text/RelativeTimes.h"

#include <unicode/reldatefmt.h>

#include "text/Icu.h"

using icuSupport::require;

namespace {

// The reference points into this thread's cache and must not be handed to another thread.
const icu::RelativeDateTimeFormatter& formatter(std::string_view language) {
  return icuSupport::cached(std::string(language), [&] {
    UErrorCode status = U_ZERO_ERROR;
    auto made = std::make_unique<icu::RelativeDateTimeFormatter>(icuSupport::locale(language), status);
    require(status);
    return made;
  });
}

URelativeDateTimeUnit icuUnit(TimeUnit unit) {
  switch (unit) {
    case TimeUnit::minute:
      return UDAT_REL_UNIT_MINUTE;
    case TimeUnit::hour:
      return UDAT_REL_UNIT_HOUR;
    case TimeUnit::day:
      break;
  }
  return UDAT_REL_UNIT_DAY;
}

}  // namespace

// The count becomes a double before it is negated, since an integer zero can't carry a sign. A
// count of 3 goes in as -3.
std::string timeAgo(std::int64_t count, TimeUnit unit, std::string_view language) {
  UErrorCode status = U_ZERO_ERROR;
  icu::UnicodeString text;
  // A negative zero still says "ago".
  formatter(language).formatNumeric(-static_cast<double>(count), icuUnit(unit), text, status);
  require(status);
  return icuSupport::utf8(text);
}

std::string yesterdayText(std::string_view language) {
  UErrorCode status = U_ZERO_ERROR;
  icu::UnicodeString text;
  // Unlike formatNumeric, format prefers a word to the number where the language has one.
  formatter(language).format(-1, UDAT_REL_UNIT_DAY, text, status);
  require(status);
  return icuSupport::utf8(text);
}
