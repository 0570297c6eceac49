#pragma once

#include <optional>
#include <string_view>

/// Why a file or folder of a certain name deserves a close look: it can install or run software, or it's
/// called as cracked software is.
struct SecuritySignal {
  /// In English. Others tell the cases apart by the exact text.
  std::string_view detail;
  int priority = 1;  ///< From 1 to 5, the most important.

  /// Goes by the name alone, in any letter case.
  static std::optional<SecuritySignal> of(std::string_view name);
};
