#pragma once

#include <string>
#include <string_view>

#include "TidewellUI/Language/AppLanguage.h"

/// Texts for people are written in Korean and English; the other languages are looked up by the
/// English text, and so is what people of those two read where this desktop has another word for a thing:
///
///     translateCopy("3 of 5 items shown", AppLanguage::french)
///
/// Write the sentence whole, with its names and numbers in place. A text that the catalog doesn't hold
/// comes back in English. Any thread may ask, and no text makes the search slow.

/// The text of the language, from the two forms that are written in the code.
std::string copyText(std::string_view korean, std::string_view english, AppLanguage language);

/// What the catalog has for an English text, else the text itself.
std::string translateCopy(std::string_view english, AppLanguage language);
