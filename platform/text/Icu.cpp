/*
 * Wraps ICU's error codes, locales and strings for the sources that use them.
 */
#include "text/Icu.h"

#include <stdexcept>

namespace icuSupport {

void require(UErrorCode status) {
  // Only failures throw; ICU's warnings, such as one about a fallback locale, pass.
  if (U_FAILURE(status)) throw std::runtime_error(std::string("ICU: ") + u_errorName(status));
}

icu::Locale locale(std::string_view language) {
  UErrorCode status = U_ZERO_ERROR;
  icu::Locale locale =
      icu::Locale::forLanguageTag({language.data(), static_cast<int>(language.size())}, status);
  // A malformed language tag gives the root locale instead of an error.
  return U_SUCCESS(status) ? locale : icu::Locale::getRoot();
}

icu::UnicodeString utf16(std::string_view text) {
  return icu::UnicodeString::fromUTF8({text.data(), static_cast<int>(text.size())});
}

std::string utf8(const icu::UnicodeString& text) {
  std::string result;
  text.toUTF8String(result);
  return result;
}

}  // namespace icuSupport
