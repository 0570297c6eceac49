#pragma once

#include <cstdint>
#include <optional>

#include "AgentSpaceNotice/Probes/MemoryPressureLevel.h"

/// One look at the machine's memory. What could not be read is absent.
struct MemoryReading {
  std::optional<MemoryPressureLevel> level = {};
  std::optional<std::int64_t> swapUsedBytes = {};
  std::optional<std::int64_t> physicalBytes = {};

  static MemoryReading current();

  bool operator==(const MemoryReading&) const = default;
};
