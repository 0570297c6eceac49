#include "foundation/Uuid.h"

#include <cstring>
#include <stdexcept>
#include <sys/random.h>

#include "foundation/Ascii.h"

namespace {

constexpr bool hyphenStandsAt(size_t position) {
  return position == 8 || position == 13 || position == 18 || position == 23;
}

}  // namespace

Uuid Uuid::random() {
  Uuid id;
  if (getrandom(id.bytes_.data(), id.bytes_.size(), 0) != static_cast<ssize_t>(id.bytes_.size()))
    throw std::runtime_error("the system gives no random numbers");
  id.bytes_[6] = static_cast<std::uint8_t>((id.bytes_[6] & 0x0F) | 0x40);
  id.bytes_[8] = static_cast<std::uint8_t>((id.bytes_[8] & 0x3F) | 0x80);
  return id;
}

std::optional<Uuid> Uuid::parse(std::string_view text) {
  if (text.size() != 36) return std::nullopt;
  Uuid id;
  size_t digits = 0;
  for (size_t at = 0; at < text.size(); ++at) {
    const char c = text[at];
    if (hyphenStandsAt(at)) {
      if (c != '-') return std::nullopt;
      continue;
    }
    const auto value = hexDigit(c);
    if (!value) return std::nullopt;
    id.bytes_[digits / 2] = static_cast<std::uint8_t>(id.bytes_[digits / 2] << 4 | *value);
    ++digits;
  }
  return id;
}

std::string Uuid::text() const {
  std::string text;
  text.reserve(36);
  for (const std::uint8_t byte : bytes_) {
    if (hyphenStandsAt(text.size())) text += '-';
    text += {"0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
  }
  return text;
}

size_t std::hash<Uuid>::operator()(const Uuid& id) const noexcept {
  size_t start;
  std::memcpy(&start, id.bytes_.data(), sizeof start);
  return start;
}
