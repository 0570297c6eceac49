/*
 * Keeps short series of samples between 0 and 1 and decides when a new snapshot is worth showing
 * or recording. `append` sends its values through `clamped` and `trim`; `save` writes the whole
 * record as JSON under one key, and `load` checks its age and applies the same limits again. The
 * two questions at the end share `differs` and pass it different steps, the finer ones for the
 * display.
 */
#include "TidewellUI/Insights/SystemMetricHistory.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::string_view storageKey = "tidewell.systemMetricHistory.v1";

double clamped(double sample) {
  // NaN has to be caught first, because `std::clamp` would pass it through: comparisons with it
  // are false. Infinity becomes 1.
  return std::isnan(sample) ? 0 : std::clamp(sample, 0.0, 1.0);
}

void trim(std::vector<double>& samples) {
  // Drops from the front, where the oldest are: of 25 samples the first goes and 24 stay.
  if (samples.size() > SystemMetricHistory::maximumSampleCount)
    samples.erase(samples.begin(), samples.end() - SystemMetricHistory::maximumSampleCount);
}

void add(double sample, std::vector<double>& samples) {
  samples.push_back(clamped(sample));
  trim(samples);
}

double memoryShare(const SystemResourceSnapshot& snapshot) {
  // Avoids a division by zero. Otherwise 12 GiB used of 16 GiB gives 0.75.
  if (snapshot.physicalMemoryBytes == 0) return 0;
  return clamped(static_cast<double>(snapshot.usedMemoryBytes)
                 / static_cast<double>(snapshot.physicalMemoryBytes));
}

std::optional<double> pressureOf(std::string_view thermalState) {
  static const std::map<std::string_view, double> pressures = {
      {"Nominal", 0.22}, {"Fair", 0.48}, {"Serious", 0.76}, {"Critical", 1}};
  const auto found = pressures.find(thermalState);
  return found == pressures.end() ? std::nullopt : std::optional(found->second);
}

/// How much has to change before it's worth a word.
struct Steps {
  double share;  ///< Of the processors or the memory.
  std::uint64_t memoryBytes;
  double seconds;
};

bool differs(const SystemResourceSnapshot& now, const SystemResourceSnapshot& previous, const Steps& steps) {
  const auto load = [](const SystemResourceSnapshot& snapshot) {
    return std::isfinite(snapshot.normalizedCPULoad) ? snapshot.normalizedCPULoad : 0;
  };
  // The byte counts are unsigned, so the smaller is taken from the larger; a fall in use would
  // otherwise wrap to a huge difference.
  const auto [less, more] = std::minmax(now.usedMemoryBytes, previous.usedMemoryBytes);
  return now.thermalState != previous.thermalState || now.memoryPressure != previous.memoryPressure
         || std::abs(load(now) - load(previous)) >= steps.share || more - less >= steps.memoryBytes
         || std::abs(memoryShare(now) - memoryShare(previous)) >= steps.share
         || now.capturedAt - previous.capturedAt >= steps.seconds;
}

}  // namespace

void SystemMetricHistory::append(const SystemResourceSnapshot& snapshot, Date now) {
  add(snapshot.normalizedCPULoad, cpuLoad);
  add(memoryShare(snapshot), memoryUsage);
  if (const auto pressure = pressureOf(snapshot.thermalState)) {
    add(*pressure, thermalPressure);
  } else if (!thermalPressure.empty()) {
    // An unknown state repeats the last known value, so the series keeps pace with the others.
    // Before any known value it stays empty.
    add(thermalPressure.back(), thermalPressure);
  }
  lastUpdatedAt = now;
}

SystemMetricHistory SystemMetricHistory::load(Settings& settings, Date now) {
  constexpr double maximumAge = 900;
  const auto stored = settings.data(storageKey);
  if (!stored) return {};
  const auto json = Json::parse(stored->bytes);
  auto history = json ? fromJson<SystemMetricHistory>(*json) : std::unexpected(json.error());
  // An age of exactly 900 seconds still passes. A time in the future doesn't, as after the clock
  // was set back.
  const bool isCurrent = history && history->lastUpdatedAt && *history->lastUpdatedAt <= now
                         && now - *history->lastUpdatedAt <= maximumAge;
  if (!isCurrent) {
    settings.remove(storageKey);
    return {};
  }
  for (auto* samples : {&history->cpuLoad, &history->memoryUsage, &history->thermalPressure}) {
    // Stored numbers may lie outside 0 to 1, and there may be too many of them.
    std::ranges::transform(*samples, samples->begin(), clamped);
    trim(*samples);
  }
  return *std::move(history);
}

void SystemMetricHistory::save(Settings& settings) const {
  if (auto text = toJson(*this).write()) settings.set(storageKey, Data{*std::move(text)});
}

bool differsForHistory(const SystemResourceSnapshot& snapshot,
                       const std::optional<SystemResourceSnapshot>& previous) {
  // On a machine with 16 GiB, 256 MiB is about 1.6 percent, so the step in bytes is reached first;
  // below 5 GiB the share of 5 percent is.
  constexpr Steps steps = {.share = 0.05, .memoryBytes = 256 << 20, .seconds = 30};
  return !previous || differs(snapshot, *previous, steps);
}

bool differsForDisplay(const SystemResourceSnapshot& snapshot,
                       const std::optional<SystemResourceSnapshot>& previous) {
  constexpr Steps steps = {.share = 0.02, .memoryBytes = 128 << 20, .seconds = 15};
  return !previous || differs(snapshot, *previous, steps)
         || snapshot.processorCount != previous->processorCount
         || snapshot.activeProcessorCount != previous->activeProcessorCount
         || snapshot.physicalMemoryBytes != previous->physicalMemoryBytes;
}
