#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

/// How short of memory the machine is.
enum class MemoryPressure { normal = 1, warning = 2, critical = 4 };

/// The machine's memory, in bytes. A figure that can't be read is absent, whatever the others are.
struct MachineMemory {
  std::optional<std::int64_t> total;
  /// What programs can still get without others being pushed out.
  std::optional<std::int64_t> available;
  std::optional<std::int64_t> swapUsed;

  static MachineMemory now();
  /// Reads the text of "/proc/meminfo".
  static MachineMemory parse(std::string_view text);

  /// Warning when less than 10 % is available, critical below 5 %.
  std::optional<MemoryPressure> pressure() const;

  bool operator==(const MachineMemory&) const = default;
};
