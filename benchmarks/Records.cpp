/*
 * Measures how long the dashboard takes to show its records section and to turn from one month to
 * another there. A fixture puts a made-up history into a real dashboard with a temporary home
 * folder, and a view driver shows it without a user. Each step changes the section or presses an
 * arrow, then asks for the screen, so that the drawing is part of the time.
 */
#include <benchmark/benchmark.h>
#include <filesystem>
#include <stdexcept>

#include "GeneratedHistory.h"
#include "KnownTool.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "foundation/HostFolders.h"
#include "views/ViewDriver.h"

namespace {

/// The dashboard with as long a history as there can be: a hundred cleanups of twenty items, one after so
/// many seconds.
class FullDashboard {
 public:
  explicit FullDashboard(double interval) {
    setenv("HOME", home_.c_str(), 1);
    setenv("TZ", "Asia/Seoul", 1);
    Settings::standard().set("tidewell.language", "en");
    Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean,agents,history,settings");
    std::vector<CleanupAuditEntry> entries;
    const Date now = Date::now();
    for (int number = 0; number < CleanupAuditStore::defaultLimit; ++number) {
      entries.push_back(cleanup(number, 20));
      // The newest comes first. At 315,000 seconds apart, number 99 lies 31,185,000 seconds back,
      // about 361 days; at one second apart, only 99 seconds.
      entries.back().occurredAt = now + -interval * number;
    }
    dashboard_ = std::make_unique<MacDashboard>(MacCleanerDashboardDependencies::live());
    CleanupHistory& history = *dashboard_->models.history;
    // The entries are replaced only once loading has ended, so that what was read from the home
    // folder can't take their place afterwards.
    if (!MainQueue::runUntil([&] { return *history.isLoaded; }))
      throw std::runtime_error("the history wasn't read");
    // The links are made last, when the dates above have their final values.
    history.entries = CleanupAuditChainLink::rechain(std::move(entries));
    driver_ = std::make_unique<ViewDriver>(MacCleanerDashboardView{dashboard_.get()}, Size{1240, 820});
  }
  ~FullDashboard() { std::filesystem::remove_all(home_); }

  void open(MacDashboardSection section) {
    dashboard_->models.coordinator->select(section);
    driver_->screen();
  }
  /// False when there is none in that direction.
  bool goTo(const char* month) {
    const auto arrow = driver_->find(month);
    if (!arrow.isEnabled) return false;
    arrow.press();
    driver_->screen();
    return true;
  }

 private:
  const std::string home_ = (HostFolders::temporary() / ("pebblo-records-" + Uuid::random().text())).bytes();
  // The driver's view holds a bare pointer to the dashboard. Members are destroyed in reverse
  // order, so the driver must stay declared after it.
  std::unique_ptr<MacDashboard> dashboard_;
  std::unique_ptr<ViewDriver> driver_;
};

constexpr int overTwelveMonths = 315'000, onOneDay = 1;

/// From the click until it's painted: at most 50 ms, also the first time, when the links are checked.
void openRecords(benchmark::State& state) {
  FullDashboard dashboard(static_cast<double>(state.range(0)));
  // Timed on its own, because the rounds below only see later openings.
  state.counters["first, in ms"] =
      1000 * secondsOf([&] { dashboard.open(MacDashboardSection::reviewEvidence); });
  dashboard.open(MacDashboardSection::dashboard);
  for (auto _ : state) {
    dashboard.open(MacDashboardSection::reviewEvidence);
    // The way back is needed before the section can be opened again, but it isn't part of the
    // click being measured.
    state.PauseTiming();
    dashboard.open(MacDashboardSection::dashboard);
    state.ResumeTiming();
  }
}
BENCHMARK(openRecords)
    ->ArgName("interval")
    ->Arg(overTwelveMonths)
    ->Arg(onOneDay)
    ->Unit(benchmark::kMillisecond);

/// At most 16 ms.
void openAnotherMonth(benchmark::State& state) {
  FullDashboard dashboard(overTwelveMonths);
  dashboard.open(MacDashboardSection::reviewEvidence);
  const char* direction = "Previous month";
  for (auto _ : state) {
    if (dashboard.goTo(direction)) continue;
    // Compared as text, since comparing the pointers would compare addresses. The round that meets
    // the end of the history turns round and still shows another month, now in a different time
    // zone.
    direction = std::string_view(direction) == "Previous month" ? "Next month" : "Previous month";
    setenv("TZ", "America/New_York", 1);  // The user has travelled.
    dashboard.goTo(direction);
  }
}
BENCHMARK(openAnotherMonth)->Unit(benchmark::kMillisecond);

}  // namespace
