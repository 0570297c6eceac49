#pragma once

#include "CleanerCore/Insights/SystemResourceSnapshot.h"
#include "foundation/Settings.h"

/// How busy, full and warm the machine was a short while ago: samples from 0 to 1, the oldest first.
struct SystemMetricHistory {
  static constexpr size_t maximumSampleCount = 24;  ///< Of each kind.

  std::vector<double> cpuLoad = {};
  std::vector<double> memoryUsage = {};
  std::vector<double> thermalPressure = {};  ///< Shorter where the machine doesn't say how warm it is.
  std::optional<Date> lastUpdatedAt = {};

  void append(const SystemResourceSnapshot& snapshot, Date now);

  /// That of a program which ended up to a quarter of an hour ago. What's older or unreadable is removed.
  static SystemMetricHistory load(Settings& settings, Date now);
  void save(Settings& settings) const;

  static constexpr auto fields() {
    return recordFields(fieldOrDefault("cpuLoad", &SystemMetricHistory::cpuLoad),
                        fieldOrDefault("memoryUsage", &SystemMetricHistory::memoryUsage),
                        fieldOrDefault("thermalPressure", &SystemMetricHistory::thermalPressure),
                        field("lastUpdatedAt", &SystemMetricHistory::lastUpdatedAt));
  }
  bool operator==(const SystemMetricHistory&) const = default;
};

// Whether a snapshot tells enough that `previous` didn't.

bool differsForHistory(const SystemResourceSnapshot& snapshot,
                       const std::optional<SystemResourceSnapshot>& previous);
bool differsForDisplay(const SystemResourceSnapshot& snapshot,
                       const std::optional<SystemResourceSnapshot>& previous);
