#include "CleanerCore/Insights/SystemResourceSnapshot.h"

#include <algorithm>

#include "CleanerCore/Insights/CPUUsageSampler.h"
#include "foundation/Clock.h"

namespace {

constexpr const char* temperatureDetailText =
    "Raw sensor temperatures require private/privileged SMC access. Tidewell reports the public thermal "
    "pressure state instead.";

constexpr double highMemoryShare = 0.85;
constexpr double moderateMemoryShare = 0.70;

/// No number at all counts as 0, too.
double notNegative(double number) {
  return number > 0 ? number : 0;
}

std::optional<std::int64_t> usedMemory(const MachineMemory& memory) {
  if (!memory.total || !memory.available) return std::nullopt;
  return std::clamp<std::int64_t>(*memory.total - *memory.available, 0, *memory.total);
}

const char* pressureText(const MachineMemory& memory) {
  const auto used = usedMemory(memory);
  if (!used || *memory.total <= 0) return "Unknown";
  const double share = static_cast<double>(*used) / static_cast<double>(*memory.total);
  if (share >= highMemoryShare) return "High";
  return share >= moderateMemoryShare ? "Moderate" : "Normal";
}

const char* thermalText(std::optional<ThermalLevel> level) {
  if (!level) return "Unknown";
  switch (*level) {
    case ThermalLevel::nominal:
      return "Nominal";
    case ThermalLevel::fair:
      return "Fair";
    case ThermalLevel::serious:
      return "Serious";
    case ThermalLevel::critical:
      return "Critical";
  }
  return "Unknown";
}

}  // namespace

SystemResourceSnapshot SystemResourceSnapshot::capture() {
  static CPUUsageSampler sampler;
  const auto ticks = ProcessorTicks::now();
  const Readings readings = {.memory = MachineMemory::now(),
                             .loadAverage = ::loadAverage(),
                             .processorUse = ticks ? sampler.sample(*ticks) : std::nullopt,
                             .processors = ProcessorCounts::now(),
                             .thermalLevel = ::thermalLevel(),
                             .uptime = static_cast<double>(Clock::uptime()) / 1e9};
  return of(readings, Date::now());
}

SystemResourceSnapshot SystemResourceSnapshot::of(const Readings& readings, Date now) {
  const double load = notNegative(readings.loadAverage.value_or(0));
  const int activeProcessors = std::max(readings.processors.active, 1);
  return {.capturedAt = now,
          .physicalMemoryBytes =
              static_cast<std::uint64_t>(std::max<std::int64_t>(readings.memory.total.value_or(0), 0)),
          .usedMemoryBytes = static_cast<std::uint64_t>(usedMemory(readings.memory).value_or(0)),
          .memoryPressure = pressureText(readings.memory),
          .cpuLoadAverage = load,
          .normalizedCPULoad = readings.processorUse.value_or(std::min(load / activeProcessors, 1.0)),
          .processorCount = readings.processors.configured,
          .activeProcessorCount = activeProcessors,
          .thermalState = thermalText(readings.thermalLevel),
          .uptime = readings.uptime,
          .temperatureDetail = temperatureDetailText};
}
