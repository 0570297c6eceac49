#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// One step through a text: a code point, or a single byte that belongs to none.
struct Utf8Step {
  char32_t codePoint;  ///< U+FFFD for a byte that is no UTF-8.
  std::uint8_t length;
  bool isValid;
};

/// The code point that starts at `at`, which must lie inside the text. Overlong forms, surrogates,
/// values above U+10FFFF and cut sequences are not valid.
Utf8Step nextUtf8(std::string_view text, size_t at = 0);

bool isValidUtf8(std::string_view text);
/// The text with each invalid byte replaced by U+FFFD.
std::string validUtf8(std::string_view text);
void appendUtf8(std::string& text, char32_t codePoint);
