#pragma once

#include <compare>
#include <optional>
#include <string>
#include <string_view>

/// Bytes without a meaning of their own, such as a stored document or a bookmark.
struct Data {
  std::string bytes;

  std::string base64() const;
  static std::optional<Data> fromBase64(std::string_view text);
  /// Two lower-case hexadecimal digits for each byte.
  std::string hex() const;

  auto operator<=>(const Data&) const = default;
};
