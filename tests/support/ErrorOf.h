#pragma once

#include <optional>

/// What a `std::expected` failed with, or nothing when it succeeded, so that a test can compare either.
template <class Result>
std::optional<typename Result::error_type> errorOf(const Result& result) {
  if (result) return std::nullopt;
  return result.error();
}
