/*
 * Turns bytes into Base64 or hexadecimal text, and Base64 back into bytes, by way of 24-bit groups
 * that are three bytes on one side and four digits on the other.
 */
#include "foundation/Data.h"

#include <algorithm>
#include <cstdint>

namespace {
constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
}

// `count` bytes fill `count` + 1 digits, and "=" fills up the four. "Ma" makes the group 0x4D6100,
// whose digits 19, 22 and 4 give "TWE=".
std::string Data::base64() const {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (size_t at = 0; at < bytes.size(); at += 3) {
    const size_t count = std::min<size_t>(3, bytes.size() - at);
    std::uint32_t group = 0;
    for (size_t i = 0; i < 3; ++i)
      group = group << 8 | (i < count ? static_cast<unsigned char>(bytes[at + i]) : 0u);
    for (size_t i = 0; i < 4; ++i) text += i <= count ? alphabet[group >> (18 - 6 * i) & 63] : '=';
  }
  return text;
}

// Padding counts as zero bits, and the bytes it made are cut off at the end: "TWE=" yields three
// bytes, then two. An "=" further forward isn't in the alphabet, so it gives nothing. Empty text
// gives empty data.
std::optional<Data> Data::fromBase64(std::string_view text) {
  if (text.size() % 4 != 0) return std::nullopt;
  const size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  Data data;
  data.bytes.reserve(text.size() / 4 * 3);
  std::uint32_t group = 0;
  for (size_t at = 0; at < text.size(); ++at) {
    const bool isPadding = at >= text.size() - padding;
    const size_t value = isPadding ? 0 : alphabet.find(text[at]);
    if (value == std::string_view::npos) return std::nullopt;
    group = group << 6 | static_cast<std::uint32_t>(value);
    if (at % 4 != 3) continue;
    data.bytes += {static_cast<char>(group >> 16), static_cast<char>(group >> 8), static_cast<char>(group)};
    group = 0;
  }
  data.bytes.resize(data.bytes.size() - padding);
  return data;
}

std::string Data::hex() const {
  constexpr std::string_view digits = "0123456789abcdef";
  std::string text;
  text.reserve(bytes.size() * 2);
  // As a signed `char`, bytes from 0x80 on would make a negative index.
  for (unsigned char byte : bytes) text += {digits[byte >> 4], digits[byte & 15]};
  return text;
}
