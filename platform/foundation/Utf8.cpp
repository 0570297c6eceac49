#include "foundation/Utf8.h"

#include <cstring>

namespace {

constexpr Utf8Step invalidByte = {0xFFFD, 1, false};

/// How many bytes from `at` on are ASCII, read eight at a time.
size_t asciiLength(std::string_view text, size_t at) {
  size_t end = at;
  for (std::uint64_t eight; end + 8 <= text.size(); end += 8) {
    std::memcpy(&eight, text.data() + end, 8);
    if (eight & 0x8080808080808080) break;
  }
  while (end < text.size() && static_cast<unsigned char>(text[end]) < 0x80) ++end;
  return end - at;
}

}  // namespace

Utf8Step nextUtf8(std::string_view text, size_t at) {
  auto byte = [&](size_t offset) { return static_cast<unsigned char>(text[at + offset]); };
  const unsigned char first = byte(0);
  if (first < 0x80) return {first, 1, true};

  const std::uint8_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  if (first < 0xC2 || first > 0xF4 || at + length > text.size()) return invalidByte;
  char32_t codePoint = first & (0x7F >> length);
  for (std::uint8_t offset = 1; offset < length; ++offset) {
    if ((byte(offset) & 0xC0) != 0x80) return invalidByte;
    codePoint = codePoint << 6 | (byte(offset) & 0x3F);
  }
  const bool isOverlong = codePoint < (length == 3 ? 0x800u : length == 4 ? 0x10000u : 0u);
  const bool isSurrogate = codePoint >= 0xD800 && codePoint <= 0xDFFF;
  if (isOverlong || isSurrogate || codePoint > 0x10FFFF) return invalidByte;
  return {codePoint, length, true};
}

bool isValidUtf8(std::string_view text) {
  for (size_t at = asciiLength(text, 0); at < text.size(); at += asciiLength(text, at)) {
    const Utf8Step step = nextUtf8(text, at);
    if (!step.isValid) return false;
    at += step.length;
  }
  return true;
}

std::string validUtf8(std::string_view text) {
  if (isValidUtf8(text)) return std::string(text);
  std::string valid;
  for (size_t at = 0; at < text.size();) {
    const Utf8Step step = nextUtf8(text, at);
    appendUtf8(valid, step.codePoint);
    at += step.length;
  }
  return valid;
}

void appendUtf8(std::string& text, char32_t codePoint) {
  auto add = [&](char32_t byte) { text.push_back(static_cast<char>(byte)); };
  if (codePoint < 0x80) {
    add(codePoint);
  } else if (codePoint < 0x800) {
    add(0xC0 | codePoint >> 6);
    add(0x80 | (codePoint & 0x3F));
  } else if (codePoint < 0x10000) {
    add(0xE0 | codePoint >> 12);
    add(0x80 | (codePoint >> 6 & 0x3F));
    add(0x80 | (codePoint & 0x3F));
  } else {
    add(0xF0 | codePoint >> 18);
    add(0x80 | (codePoint >> 12 & 0x3F));
    add(0x80 | (codePoint >> 6 & 0x3F));
    add(0x80 | (codePoint & 0x3F));
  }
}
