#include "CleanerCore/Model/ByteSizeFormatter.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "text/Texts.h"

namespace {

constexpr std::array<std::string_view, 5> largeUnits = {"KB", "MB", "GB", "TB", "PB"};

/// Three digits or more. A number that is rounded up keeps its unit: "1024 KB".
std::string numberText(double value) {
  const int decimals = value >= 100 ? 0 : value >= 10 ? 1 : 2;
  std::array<char, 16> digits;
  // Unlike printf it knows no locale.
  const auto end = std::to_chars(digits.begin(), digits.end(), value, std::chars_format::fixed, decimals).ptr;
  std::string text(digits.begin(), end);
  if (decimals > 0) {
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
  }
  return text;
}

}  // namespace

std::string ByteSizeFormatter::format(std::int64_t bytes, std::string_view language) {
  const bool isKorean = lowercased(language).starts_with("ko");
  const std::string_view blank = isKorean ? "" : " ";
  if (bytes < 1024)
    return std::to_string(std::max<std::int64_t>(bytes, 0)).append(blank).append(isKorean ? "byte" : "bytes");

  double value = static_cast<double>(bytes) / 1024;
  auto unit = largeUnits.begin();
  for (; value >= 1024 && unit + 1 != largeUnits.end(); ++unit) value /= 1024;
  return numberText(value).append(blank).append(*unit);
}
