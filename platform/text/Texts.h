#pragma once

#include <compare>
#include <string>
#include <string_view>
#include <vector>

/// Work on whole texts by the rules of Unicode, the same in every language.
///
/// Texts are UTF-8. Bytes that are none stay as they are, so that two different file names never
/// become one.

/// The text without white space and line breaks at both ends.
std::string_view trimmed(std::string_view text);

/// The characters as a reader counts them: a letter with its accents, a flag or an emoji with its
/// modifiers is one.
std::vector<std::string_view> splitIntoCharacters(std::string_view text);

/// In lower case, with "ς" where a "Σ" ended a word.
std::string lowercased(std::string_view text);

/// A form that is equal for texts which differ in letter case only ("Straße" and "STRASSE"). For
/// comparing, not for showing.
std::string caseFolded(std::string_view text);

/// With 0 to 9 for the digits of every script, such as the wide ones of Japanese input. For reading numbers.
std::string withPlainDigits(std::string_view text);

/// With each accented letter as one code point where there is one. Texts that look the same, however
/// they were typed, are equal in this form, so it makes good keys.
std::string composed(std::string_view text);

/// The order of the code points of the composed texts; equal when the texts look the same.
std::weak_ordering compareComposed(std::string_view left, std::string_view right);
