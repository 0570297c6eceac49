#pragma once

#include "foundation/MachineLoad.h"
#include "foundation/MachineMemory.h"
#include "foundation/Record.h"

/// How busy, full and warm the machine is at one moment.
struct SystemResourceSnapshot {
  Date capturedAt = {};
  std::uint64_t physicalMemoryBytes = 0;
  std::uint64_t usedMemoryBytes = 0;
  std::string memoryPressure = {};  ///< "High", "Moderate", "Normal" or "Unknown".
  double cpuLoadAverage = 0;        ///< Of the last minute.
  /// The share of all processors that was in use since anyone last took a snapshot, from 0 to 1.
  double normalizedCPULoad = 0;
  std::int64_t processorCount = 0;
  std::int64_t activeProcessorCount = 1;
  std::string thermalState = {};  ///< "Nominal", "Fair", "Serious", "Critical" or "Unknown".
  double uptime = 0;              ///< Seconds since the system started.
  std::string temperatureDetail = {};

  /// What the machine said. What it didn't say is absent.
  struct Readings {
    MachineMemory memory = {};
    std::optional<double> loadAverage = {};
    std::optional<double> processorUse = {};  ///< From a `CPUUsageSampler`.
    ProcessorCounts processors = {};
    std::optional<ThermalLevel> thermalLevel = {};
    double uptime = 0;
  };

  /// Never fails. From any thread.
  static SystemResourceSnapshot capture();
  static SystemResourceSnapshot of(const Readings& readings, Date now);

  std::uint64_t freeMemoryBytes() const {
    return physicalMemoryBytes > usedMemoryBytes ? physicalMemoryBytes - usedMemoryBytes : 0;
  }

  static constexpr auto fields() {
    return recordFields(field("capturedAt", &SystemResourceSnapshot::capturedAt),
                        field("physicalMemoryBytes", &SystemResourceSnapshot::physicalMemoryBytes),
                        field("usedMemoryBytes", &SystemResourceSnapshot::usedMemoryBytes),
                        field("memoryPressure", &SystemResourceSnapshot::memoryPressure),
                        field("cpuLoadAverage", &SystemResourceSnapshot::cpuLoadAverage),
                        field("normalizedCPULoad", &SystemResourceSnapshot::normalizedCPULoad),
                        field("processorCount", &SystemResourceSnapshot::processorCount),
                        field("activeProcessorCount", &SystemResourceSnapshot::activeProcessorCount),
                        field("thermalState", &SystemResourceSnapshot::thermalState),
                        field("uptime", &SystemResourceSnapshot::uptime),
                        field("temperatureDetail", &SystemResourceSnapshot::temperatureDetail));
  }
  bool operator==(const SystemResourceSnapshot&) const = default;
};
