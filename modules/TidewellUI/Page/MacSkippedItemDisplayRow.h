#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "CleanerCore/Model/SkippedItem.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// A line of a list of skipped items.
struct MacSkippedItemDisplayRow {
  std::string path;
  std::string reason;
  std::int64_t itemCount = 1;

  /// The first `limit` lines for `items`. A backup of a phone can hold thousands of files, so what lies in
  /// one folder of device files and was skipped for one reason shares a line, where the first of it stood.
  static std::vector<MacSkippedItemDisplayRow> rows(const std::vector<SkippedItem>& items, size_t limit,
                                                    const TidewellCopy& copy);

  bool operator==(const MacSkippedItemDisplayRow&) const = default;
};
