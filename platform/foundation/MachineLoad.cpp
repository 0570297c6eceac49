#include "foundation/MachineLoad.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <unistd.h>

#include "foundation/SystemText.h"

std::optional<ProcessorTicks> ProcessorTicks::now() {
  return parse(systemText(Path("/proc/stat")));
}

std::optional<ProcessorTicks> ProcessorTicks::parse(std::string_view text) {
  // Later kernels add columns: guests, which the user's and the nice ones hold already.
  enum class Column { user, nice, system, idle, waitingForDisk, interrupts, softInterrupts, stolen, count };
  std::array<std::uint64_t, size_t(Column::count)> ticks = {};
  std::string_view line = valueAfter(text, "cpu ");
  for (size_t column = 0; column < ticks.size(); ++column) {
    const auto number = leadingNumber(nextWord(line));
    if (!number && column <= size_t(Column::idle)) return std::nullopt;
    ticks[column] = static_cast<std::uint64_t>(number.value_or(0));
  }
  const auto of = [&](Column column) { return ticks[size_t(column)]; };
  return ProcessorTicks{
      .user = of(Column::user),
      .system = of(Column::system) + of(Column::interrupts) + of(Column::softInterrupts) + of(Column::stolen),
      .idle = of(Column::idle) + of(Column::waitingForDisk),
      .nice = of(Column::nice)};
}

std::optional<double> loadAverage() {
  double lastMinute = 0;
  if (getloadavg(&lastMinute, 1) < 1) return std::nullopt;
  return lastMinute;
}

ProcessorCounts ProcessorCounts::now() {
  return {.configured = static_cast<int>(std::max(1L, sysconf(_SC_NPROCESSORS_CONF))),
          .active = static_cast<int>(std::max(1L, sysconf(_SC_NPROCESSORS_ONLN)))};
}

namespace {

std::optional<ThermalLevel> levelOf(std::string_view tripPoint) {
  if (tripPoint.starts_with("active")) return ThermalLevel::fair;
  if (tripPoint.starts_with("passive")) return ThermalLevel::serious;
  if (tripPoint.starts_with("hot") || tripPoint.starts_with("critical")) return ThermalLevel::critical;
  return std::nullopt;
}

std::optional<ThermalLevel> levelOfZone(const Path& zone) {
  const auto temperature = leadingNumber(systemText(zone / "temp"));
  if (!temperature) return std::nullopt;
  std::optional<ThermalLevel> level;
  for (int number = 0;; ++number) {
    const std::string name = "trip_point_" + std::to_string(number);
    const std::string type = systemText(zone / (name + "_type"));
    if (type.empty()) return level;
    // Unused trip points stand at zero or below.
    const auto tripsAt = leadingNumber(systemText(zone / (name + "_temp")));
    if (!tripsAt || *tripsAt <= 0) continue;
    level = std::max(level, std::optional(ThermalLevel::nominal));
    if (*temperature >= *tripsAt) level = std::max(level, levelOf(type));
  }
}

}  // namespace

std::optional<ThermalLevel> thermalLevel(const Path& zones) {
  const auto names = systemNames(zones);
  if (!names) return std::nullopt;
  std::optional<ThermalLevel> highest;
  for (const std::string_view name : *names)
    if (name.starts_with("thermal_zone")) highest = std::max(highest, levelOfZone(zones / name));
  return highest;
}
