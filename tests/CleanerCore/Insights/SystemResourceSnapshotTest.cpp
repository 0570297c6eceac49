/*
 * Checks how processor use is worked out from counters, and how a snapshot turns optional readings
 * into a load figure and words for memory pressure and heat. The sampler remembers its last
 * sample, so the order of calls in its test matters. The snapshot tests pass in fixed readings,
 * except for the last, which captures real ones and sends them through JSON.
 */
#include <gtest/gtest.h>

#include "CleanerCore/Insights/CPUUsageSampler.h"
#include "CleanerCore/Insights/SystemResourceSnapshot.h"

TEST(CPUUsageSampler, MeasuresSinceTheLastSample) {
  CPUUsageSampler sampler;
  EXPECT_EQ(sampler.sample({.user = 100, .idle = 100}), std::nullopt);
  // Busy time grows by 10 + 5 + 5 = 20 and idle time by 80, so the use is 20 / 100.
  EXPECT_EQ(sampler.sample({.user = 110, .system = 5, .idle = 180, .nice = 5}), 0.2);
  // No counter has moved, so there is no span to divide by.
  EXPECT_EQ(sampler.sample({.user = 110, .system = 5, .idle = 180, .nice = 5}), std::nullopt);
  EXPECT_EQ(sampler.sample({.user = 90, .idle = 300}), 0);  // Counters can go back.
  EXPECT_EQ(sampler.sample({}), std::nullopt);
}

TEST(SystemResourceSnapshot, NamesThePressure) {
  const auto pressure = [](std::optional<std::int64_t> total, std::optional<std::int64_t> available) {
    return SystemResourceSnapshot::of({.memory = {.total = total, .available = available}}, {})
        .memoryPressure;
  };
  EXPECT_EQ(pressure(10'000, 1500), "High");
  // Exactly 30 percent available is still moderate, and one byte more is normal.
  EXPECT_EQ(pressure(10'000, 3000), "Moderate");
  EXPECT_EQ(pressure(10'000, 3001), "Normal");
  EXPECT_EQ(pressure(0, 0), "Unknown");
  // Nothing is known of the memory then, least of all that it is at ease.
  EXPECT_EQ(pressure(10'000, {}), "Unknown");
  EXPECT_EQ(pressure({}, {}), "Unknown");
  EXPECT_EQ(SystemResourceSnapshot::of({}, {}).thermalState, "Unknown");
  EXPECT_EQ(SystemResourceSnapshot::of({.thermalLevel = ThermalLevel::serious}, {}).thermalState, "Serious");
}

TEST(SystemResourceSnapshot, FallsBackOnTheLoadAverage) {
  const auto load = [](std::optional<double> average, std::optional<double> use, int active = 4) {
    return SystemResourceSnapshot::of(
               {.loadAverage = average, .processorUse = use, .processors = {.active = active}}, {})
        .normalizedCPULoad;
  };
  // 6 / 4 would be 1.5, so the load is capped at 1.
  EXPECT_EQ(load(6, {}), 1);
  EXPECT_EQ(load(1, {}), 0.25);
  // With no active processor given, the average is divided by one, not by zero.
  EXPECT_EQ(load(0.5, {}, 0), 0.5);
  EXPECT_EQ(load({}, {}), 0);
  // A measured use wins over the load average.
  EXPECT_EQ(load(6, 0.1), 0.1);
}

TEST(SystemResourceSnapshot, SurvivesAFile) {
  const auto snapshot = SystemResourceSnapshot::capture();
  EXPECT_GT(snapshot.physicalMemoryBytes, snapshot.freeMemoryBytes());
  EXPECT_GT(snapshot.uptime, 0);
  EXPECT_EQ(fromJson<SystemResourceSnapshot>(toJson(snapshot)), snapshot);
}
