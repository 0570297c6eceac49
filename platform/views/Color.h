#pragma once

#include <cstdint>

/// A colour in sRGB; every part runs from 0 to 1. As a view it fills the room it is offered.
struct Color {
  double red = 0;
  double green = 0;
  double blue = 0;
  double opacity = 1;

  /// From 0xRRGGBB, opaque.
  static constexpr Color hex(std::uint32_t rgb) {
    return {((rgb >> 16) & 0xFF) / 255.0, ((rgb >> 8) & 0xFF) / 255.0, (rgb & 0xFF) / 255.0, 1};
  }
  static constexpr Color clear() { return {0, 0, 0, 0}; }
  static constexpr Color black() { return {0, 0, 0, 1}; }
  static constexpr Color white() { return {1, 1, 1, 1}; }

  /// The same colour, that much more transparent.
  constexpr Color withOpacity(double factor) const { return {red, green, blue, opacity * factor}; }

  bool operator==(const Color&) const = default;
};
