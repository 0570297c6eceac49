#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string_view>
#include <tuple>

#include "foundation/Date.h"
#include "foundation/Path.h"

/// For sorting by age: a file without a date comes after all others.
inline Date dateForOrder(const std::optional<Date>& modified) {
  return modified.value_or(Date{std::numeric_limits<double>::infinity()});
}

/// Sorts the largest files first, then the oldest, then by path.
inline auto fileOrderKey(std::int64_t sizeBytes, const std::optional<Date>& modified, const Path& url) {
  // Complemented, the largest number is the smallest; no number overflows.
  return std::tuple<std::int64_t, Date, std::string_view>(~sizeBytes, dateForOrder(modified), url.bytes());
}
