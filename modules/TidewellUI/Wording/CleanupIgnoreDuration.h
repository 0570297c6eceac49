#pragma once

#include "foundation/Enumeration.h"

/// For how long a candidate is hidden from review.
enum class CleanupIgnoreDuration { oneDay, oneWeek, untilShownAgain };
constexpr auto enumNames(CleanupIgnoreDuration) {
  return caseNames("oneDay", "oneWeek", "untilShownAgain");
}
