#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

/// A universally unique identifier. Ordered as its upper-case text is.
class Uuid {
 public:
  /// All zero.
  constexpr Uuid() = default;
  static Uuid random();
  /// Reads 36 characters with hyphens, in either letter case; anything else gives nothing.
  static std::optional<Uuid> parse(std::string_view text);

  /// "C56A4180-65AA-42EC-A945-5FD21DEC0538".
  std::string text() const;

  constexpr auto operator<=>(const Uuid&) const = default;

 private:
  std::array<std::uint8_t, 16> bytes_ = {};
  friend struct std::hash<Uuid>;
};

template <>
struct std::hash<Uuid> {
  size_t operator()(const Uuid& id) const noexcept;
};
