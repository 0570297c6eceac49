/*
 * Feeds hand-made resource snapshots to the metric history and to the model that owns it, then
 * checks which samples are kept and when they reach the settings. The history tests append samples
 * directly and compare whole series. The last test goes through SystemMetrics with a TestClock,
 * which it moves on by hand. Both ways meet at one settings key, whose presence tells whether a
 * history is saved.
 */
#include <cmath>
#include <gmock/gmock.h>

#include "TidewellUI/Insights/SystemMetrics.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr std::string_view key = "tidewell.systemMetricHistory.v1";
// The shift still fits an int, but the constant is 64 bits wide so that 4 * gibibyte below doesn't
// overflow.
constexpr std::uint64_t gibibyte = 1 << 30;

SystemResourceSnapshot snapshot(double load, double capturedAt = 0) {
  return {.capturedAt = {capturedAt},
          .physicalMemoryBytes = 4 * gibibyte,
          .usedMemoryBytes = gibibyte,
          .normalizedCPULoad = load,
          .thermalState = "Nominal"};
}

}  // namespace

TEST(SystemMetricHistory, KeepsTheLatestSamplesWithinTheirRange) {
  SystemMetricHistory history;
  constexpr double infinite = std::numeric_limits<double>::infinity();
  // NaN and negative infinity must count as 0 and infinity as 1; finite loads are clamped, so -0.5
  // gives 0 and 2.0 gives 1.
  for (const double load : {std::nan(""), infinite, -infinite, -0.5, 0.5, 2.0})
    history.append(snapshot(load), {1});
  EXPECT_THAT(history.cpuLoad, ElementsAre(0, 1, 0, 0, 0.5, 1));
  // Six samples are there already, so these make 36. Only 24 stay, and the earlier 0.5 and 1 must
  // be among the dropped ones.
  for (int sample = 0; sample < 30; ++sample) history.append(snapshot(0), {2});
  EXPECT_THAT(history.cpuLoad, testing::AllOf(SizeIs(24), testing::Each(0)));
  EXPECT_THAT(history.memoryUsage, testing::Each(0.25));
}

TEST(SystemMetricHistory, RepeatsTheWarmthThatTheMachineNoLongerTells) {
  SystemMetricHistory history;
  auto unknown = snapshot(0);
  // State names are case-sensitive: this one counts as unknown, while "Nominal" stands for 0.22.
  unknown.thermalState = "nominal";
  // Without a total there is no share to work out, so the usage must come out as 0 and not as a
  // division by zero.
  unknown.physicalMemoryBytes = 0;
  history.append(unknown, {1});
  EXPECT_THAT(history.thermalPressure, IsEmpty());
  EXPECT_THAT(history.memoryUsage, ElementsAre(0));
  history.append(snapshot(0), {1});
  // With a known value before it, the unknown state repeats 0.22; the first append had none to
  // repeat and added nothing.
  history.append(unknown, {1});
  EXPECT_THAT(history.thermalPressure, ElementsAre(0.22, 0.22));
}

TEST(SystemMetricHistory, ComesBackWithinAQuarterOfAnHour) {
  const TestHome home;
  Settings settings(home / "settings.json");
  SystemMetricHistory history;
  history.append(snapshot(0.5), {1000});
  // The history was last updated at 1000. An age of 899 seconds is accepted, 901 is too old, and
  // 999 would put the update in the future.
  for (const auto& [now, isRestored] : {std::pair(1899.0, true), {1901.0, false}, {999.0, false}}) {
    // Loading deletes a history that it refuses, so each round has to save again.
    history.save(settings);
    EXPECT_EQ(SystemMetricHistory::load(settings, {now}), isRestored ? history : SystemMetricHistory())
        << now;
    EXPECT_EQ(settings.data(key).has_value(), isRestored) << now;
  }
  for (const char* damaged : {"", "{}", R"({"cpuLoad": 1, "lastUpdatedAt": 1000})", R"({"cpuLoad": [1]})"}) {
    settings.set(key, Data{damaged});
    EXPECT_EQ(SystemMetricHistory::load(settings, {1000}), SystemMetricHistory()) << damaged;
    EXPECT_FALSE(settings.data(key)) << damaged;
  }
}

TEST(SystemMetricHistory, TellsSmallChangesFromLargeOnes) {
  struct Case {
    double load, seconds;
    bool isForDisplay, isForHistory;
  };
  // The other snapshot has load 0.5 at time 0. A change of 0.03 matters for the display and 0.06
  // for the history too; without a change, 29 and 30 seconds do the same. An earlier time never
  // counts.
  for (const auto& [load, seconds, isForDisplay, isForHistory] : {Case{0.51, 0, false, false},
                                                                  {0.53, 0, true, false},
                                                                  {0.56, 0, true, true},
                                                                  {0.5, 14, false, false},
                                                                  {0.5, 29, true, false},
                                                                  {0.5, 30, true, true},
                                                                  {0.5, -60, false, false}}) {
    EXPECT_EQ(differsForDisplay(snapshot(load, seconds), snapshot(0.5)), isForDisplay) << load << seconds;
    EXPECT_EQ(differsForHistory(snapshot(load, seconds), snapshot(0.5)), isForHistory) << load << seconds;
  }
  EXPECT_TRUE(differsForHistory(snapshot(0), std::nullopt));
}

TEST(SystemMetrics, SavesOnceItHasBeenQuietForAWhile) {
  const TestHome home;
  Settings settings(home / "settings.json");
  TestClock clock;
  const auto metrics = std::make_shared<SystemMetrics>(settings);
  const auto isSaved = [&] { return settings.data(key).has_value(); };

  metrics->take(snapshot(0.1));
  // The second sample starts the wait anew: 29 seconds after it nothing is saved, though 49 have
  // passed since the first.
  clock.pass(20);
  metrics->take(snapshot(0.2));
  clock.pass(29);
  EXPECT_FALSE(isSaved());
  clock.pass(2);
  EXPECT_TRUE(isSaved());

  // Under a steady stream it doesn't wait for ever.
  settings.remove(key);
  // Samples come every 20 seconds, too close together for the quiet wait to end. The one after the
  // loop, at 120 seconds, must be saved at once and be part of what is saved.
  for (int seconds = 0; seconds < 120; seconds += 20) {
    metrics->take(snapshot(0.1));
    clock.pass(20);
    EXPECT_FALSE(isSaved()) << seconds;
  }
  metrics->take(snapshot(0.3));
  EXPECT_EQ(SystemMetricHistory::load(settings, Date::now()), *metrics->history);
}
