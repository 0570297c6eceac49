#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

// Sums that never wrap around, and numbers as text. A fixed number of decimals, as "%.6f" gives it,
// comes from fmt::format("{:.6f}"), which knows no locale and no largest number.

/// The sum of two byte counts; past either end of the range it stays at that end.
std::int64_t saturatingSum(std::int64_t left, std::int64_t right);

/// The sum, or nothing when it doesn't fit.
std::optional<std::int64_t> exactSum(std::int64_t left, std::int64_t right);

/// The sum of what `bytesOf`, a member or a function, gives for each element of `range`; once it's past
/// either end of the range of numbers, it stays at that end.
///
///     saturatingTotal(items, &TrashItem::sizeBytes)
template <class Range, class BytesOf>
std::int64_t saturatingTotal(Range&& range, BytesOf bytesOf) {
  std::int64_t total = 0;
  for (const auto& element : range) {
    const std::int64_t bytes = std::invoke(bytesOf, element);
    const auto sum = exactSum(total, bytes);
    if (!sum) return saturatingSum(total, bytes);
    total = *sum;
  }
  return total;
}

/// `left` less `right`, or nothing when that doesn't fit.
std::optional<std::int64_t> exactDifference(std::int64_t left, std::int64_t right);

/// How much of `whole` is `part`, from 0 to 1; nothing when there is no whole.
std::optional<double> shareOf(std::int64_t part, std::int64_t whole);

/// The shortest text that reads back as the same number, always with a digit after the point:
/// "0.5", "1700000000.0". Only numbers from 1e16 on or below 1e-5 have an exponent ("1.0e+300").
/// The number must be finite.
std::string decimalText(double number);
