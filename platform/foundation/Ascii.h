#pragma once

#include <optional>
#include <string>
#include <string_view>

// Letters of file formats and system names, which follow no language. `text/Texts.h` has the same for texts
// that people read.

/// The text with ASCII letters in lower case, and every other byte as it is.
inline std::string asciiLowercased(std::string_view text) {
  std::string result(text);
  for (char& byte : result)
    if (byte >= 'A' && byte <= 'Z') byte += 'a' - 'A';
  return result;
}

/// The value of a hexadecimal digit, in either letter case.
constexpr std::optional<int> hexDigit(char digit) {
  if (digit >= '0' && digit <= '9') return digit - '0';
  if (digit >= 'A' && digit <= 'F') return digit - 'A' + 10;
  if (digit >= 'a' && digit <= 'f') return digit - 'a' + 10;
  return std::nullopt;
}
