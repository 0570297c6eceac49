#include "foundation/Numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

std::int64_t saturatingSum(std::int64_t left, std::int64_t right) {
  if (auto sum = exactSum(left, right)) return *sum;
  return left < 0 ? std::numeric_limits<std::int64_t>::min() : std::numeric_limits<std::int64_t>::max();
}

std::optional<std::int64_t> exactSum(std::int64_t left, std::int64_t right) {
  std::int64_t sum;
  if (__builtin_add_overflow(left, right, &sum)) return std::nullopt;
  return sum;
}

std::optional<std::int64_t> exactDifference(std::int64_t left, std::int64_t right) {
  std::int64_t difference;
  if (__builtin_sub_overflow(left, right, &difference)) return std::nullopt;
  return difference;
}

std::optional<double> shareOf(std::int64_t part, std::int64_t whole) {
  if (whole <= 0) return std::nullopt;
  return std::clamp(static_cast<double>(part) / static_cast<double>(whole), 0.0, 1.0);
}

std::string decimalText(double number) {
  const double size = std::abs(number);
  const bool isPlain = size == 0 || (size >= 1e-5 && size < 1e16);
  char buffer[32];
  const char* end = std::to_chars(buffer, std::end(buffer), number,
                                  isPlain ? std::chars_format::fixed : std::chars_format::scientific)
                        .ptr;
  std::string text(buffer, static_cast<size_t>(end - buffer));
  if (text.find('.') == std::string::npos) text.insert(std::min(text.find('e'), text.size()), ".0");
  return text;
}
