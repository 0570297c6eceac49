#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "TidewellUI/Wording/MacCheckBundleRow.h"
#include "TidewellUI/Wording/MacSystemDataReducerSlice.h"

/// How full the disk is, as parts of the whole.
struct MacCleanRingUsage {
  std::optional<double> used = {};
  std::optional<double> freed = {};  ///< Shown beside what is used.

  bool operator==(const MacCleanRingUsage&) const = default;
};

/// The share of one group in what a check found, from `start` to `end` of the whole. What is chosen ends at
/// `checkedEnd`.
struct MacCleanRingSlice {
  MacCheckBundle id = {};
  double start = 0;
  double end = 0;
  double checkedEnd = 0;

  /// One for each group that has a size, without gaps between them.
  static std::vector<MacCleanRingSlice> slices(const std::vector<MacCheckBundleRow>& rows);

  bool operator==(const MacCleanRingSlice&) const = default;
};

/// There is nothing to measure yet.
enum class MacCleanRingPlaceholder { scanning, trashPlaceholder };

/// What the bar of the clean card shows.
using MacCleanRingContent = std::variant<MacCleanRingUsage, std::vector<MacCleanRingSlice>,
                                         std::vector<MacSystemDataReducerSlice>, MacCleanRingPlaceholder>;

inline bool isScanning(const MacCleanRingContent& content) {
  return content == MacCleanRingContent(MacCleanRingPlaceholder::scanning);
}

/// The large value of the clean card with a line above and one below.
struct MacCleanRingCentre {
  std::optional<std::string> top = {};
  std::string value = {};
  /// The part of the value that is written large, if not all of it: the number in "At least 2 GB".
  std::optional<std::string> emphasis = {};
  std::optional<std::string> bottom = {};
  /// What is read out instead of all three.
  std::string accessibilityLabel = {};

  bool operator==(const MacCleanRingCentre&) const = default;
};
