#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "foundation/RunningProcess.h"

/// The process table as the search for a session's processes reads it.
struct ProcessSource {
  std::int32_t currentProcessID = 0;
  std::function<std::optional<RunningProcess>(std::int32_t)> entry;
  /// Nothing when the table can't be read.
  std::function<std::optional<std::vector<RunningProcess>>()> allEntries;
  /// The bytes of memory that are the process's own.
  std::function<std::optional<std::int64_t>(std::int32_t)> footprint;

  /// The machine's own table.
  static ProcessSource live();
  /// Knows this process's number and nothing else.
  static ProcessSource unavailable();
};
