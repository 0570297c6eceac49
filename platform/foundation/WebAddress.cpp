#include "foundation/WebAddress.h"

#include <algorithm>

#include "foundation/Ascii.h"

namespace {

constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

/// What stands before the first ":", when that can be a scheme.
std::string schemeOf(std::string_view text) {
  const std::string_view start = text.substr(0, text.find_first_of(":/?#"));
  if (start.size() == text.size() || text[start.size()] != ':') return "";
  if (start.find_first_of(letters) != 0) return "";
  return asciiLowercased(start);
}

}  // namespace

std::optional<WebAddress> WebAddress::parse(std::string_view text) {
  const auto cannotStandInAddress = [](char character) { return character >= 0 && character <= ' '; };
  if (std::ranges::any_of(text, cannotStandInAddress) || !percentDecoded(text)) return std::nullopt;

  WebAddress address = {.scheme = schemeOf(text), .query = {}};
  text = text.substr(0, text.find('#'));
  const size_t mark = text.find('?');
  if (mark == text.npos) return address;
  for (size_t start = mark + 1; start <= text.size();) {
    const size_t end = std::min(text.find('&', start), text.size());
    const std::string_view item = text.substr(start, end - start);
    const size_t equals = item.find('=');
    address.query.push_back({percentDecoded(item.substr(0, equals)).value_or(""),
                             equals == item.npos ? std::nullopt : percentDecoded(item.substr(equals + 1))});
    start = end + 1;
  }
  return address;
}

std::optional<std::string> percentDecoded(std::string_view text) {
  std::string decoded;
  decoded.reserve(text.size());
  for (size_t at = 0; at < text.size(); ++at) {
    if (text[at] != '%') {
      decoded += text[at];
      continue;
    }
    if (at + 2 >= text.size()) return std::nullopt;
    const auto high = hexDigit(text[at + 1]), low = hexDigit(text[at + 2]);
    if (!high || !low) return std::nullopt;
    decoded += static_cast<char>(*high * 16 + *low);
    at += 2;
  }
  return decoded;
}
