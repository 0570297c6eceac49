#pragma once

#include "foundation/Enumeration.h"

/// How tight a disk is; a worse level is a greater one.
enum class SpaceLevel { roomy = 0, caution = 1, low = 2 };
constexpr auto numberedCases(SpaceLevel) {
  return std::array{SpaceLevel::roomy, SpaceLevel::caution, SpaceLevel::low};
}
