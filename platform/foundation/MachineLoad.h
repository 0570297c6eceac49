#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "foundation/Path.h"

// How busy and how warm the machine is. How long it has been running tells `Clock::uptime`.

/// What all processors together have done since the start, in ticks that only ever grow.
struct ProcessorTicks {
  std::uint64_t user = 0;
  std::uint64_t system = 0;
  std::uint64_t idle = 0;
  std::uint64_t nice = 0;

  static std::optional<ProcessorTicks> now();
  /// Reads the text of "/proc/stat".
  static std::optional<ProcessorTicks> parse(std::string_view text);

  bool operator==(const ProcessorTicks&) const = default;
};

/// The average number of programs that wanted a processor during the last minute.
std::optional<double> loadAverage();

struct ProcessorCounts {
  int configured = 1;
  int active = 1;

  static ProcessorCounts now();
};

/// What the machine does against its heat.
enum class ThermalLevel {
  nominal,   ///< Nothing.
  fair,      ///< It cools actively.
  serious,   ///< It slows itself down.
  critical,  ///< It is about to switch itself off.
};

/// The highest level that any sensor stands for; nothing on machines that have none. `zones` is where
/// the kernel lists them.
std::optional<ThermalLevel> thermalLevel(const Path& zones = Path("/sys/class/thermal"));
