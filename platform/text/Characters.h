#pragma once

#include <string>

/// What Unicode says about single code points, the same in every language.

/// The White_Space property: blanks, tabs and line breaks of every kind. U+00A0 counts, U+200B doesn't.
bool isWhiteSpace(char32_t codePoint);

bool isLetter(char32_t codePoint);
/// Letters of scripts without letter case are not lower-case.
bool isLowercase(char32_t codePoint);
/// Marks combine with the letter before them: accents, vowel signs, variation selectors.
bool isMark(char32_t codePoint);
/// Digits, and also other numbers such as "½" and "Ⅷ".
bool isNumber(char32_t codePoint);
bool isControl(char32_t codePoint);
/// Invisible characters that steer how others show, such as a joiner or a change of direction.
bool isFormat(char32_t codePoint);
/// U+2028 and U+2029.
bool isLineOrParagraphSeparator(char32_t codePoint);

/// The lower-case form of a code point taken alone, which can be several: "σ" for "Σ" wherever it
/// stood, "i̇" for "İ".
std::string lowercased(char32_t codePoint);
