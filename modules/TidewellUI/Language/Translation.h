#pragma once

#include <cstdint>
#include <fmt/core.h>
#include <string>
#include <string_view>

#include "TidewellUI/Language/AppLanguage.h"

/// Texts for people are written in Korean and English; the other languages are looked up by the English
/// text. What the catalog doesn't hold comes back in English. Any thread may ask.

/// The text of the language, from the two forms that are written in the code.
std::string copyText(std::string_view korean, std::string_view english, AppLanguage language);

/// The same for a sentence with "{}" for each value. It's looked up as it is written, whatever the values
/// are.
std::string copySentence(fmt::string_view korean, fmt::string_view english, fmt::format_args values,
                         AppLanguage language);

/// Which of two English texts says it for this count: the one for a single thing, or for any other number.
fmt::string_view formForCount(std::int64_t count, fmt::string_view one, fmt::string_view other,
                              AppLanguage language);

/// What the catalog has for an English text that comes from elsewhere, with names and numbers in it already:
///
///     translateCopy("Refusing to clean critical path: /boot", AppLanguage::french)
///
/// No text makes the search slow.
std::string translateCopy(std::string_view english, AppLanguage language);
