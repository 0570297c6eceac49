/*
 * Joins items into one text with a list formatter that each thread keeps for each language.
 */
#include "text/Lists.h"

#include <unicode/listformatter.h>

#include "text/Icu.h"

using icuSupport::require;

std::string joinedWithAnd(const std::vector<std::string>& items, std::string_view language) {
  const icu::ListFormatter& formatter = icuSupport::cached(std::string(language), [&] {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::ListFormatter> made(
        icu::ListFormatter::createInstance(icuSupport::locale(language), status));
    require(status);
    return made;
  });
  // ICU reads the items as one contiguous array of its own strings, so all are converted before
  // the call. No items give an empty text.
  std::vector<icu::UnicodeString> texts;
  texts.reserve(items.size());
  for (const std::string& item : items) texts.push_back(icuSupport::utf16(item));
  UErrorCode status = U_ZERO_ERROR;
  icu::UnicodeString list;
  formatter.format(texts.data(), static_cast<int>(texts.size()), list, status);
  require(status);
  return icuSupport::utf8(list);
}
