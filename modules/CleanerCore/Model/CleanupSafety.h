#pragma once

#include "foundation/Enumeration.h"

/// How safe it is to remove something, the safest first.
enum class CleanupSafety { safe, caution, manualReview };
constexpr auto enumNames(CleanupSafety) {
  return caseNames("safe", "caution", "manualReview");
}

/// In English; the interface translates it.
constexpr std::string_view displayName(CleanupSafety safety) {
  return std::array<std::string_view, 3>{"Safe", "Caution", "Manual Review"}[static_cast<size_t>(safety)];
}
