#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <thread>

#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "foundation/HostFolders.h"
#include "views/ViewDriver.h"

// How long the window doesn't answer when many things were moved to the Trash. Goal, with 20,000 of them: no
// turn of the main thread takes more than 16 ms, and none more than 50 ms when a page comes up.

namespace {

/// The dashboard over a home folder with so many small caches, which are moved to the Trash.
class Moved {
 public:
  explicit Moved(std::int64_t count) {
    namespace fs = std::filesystem;
    setenv("HOME", home_.c_str(), 1);
    const auto longAgo = fs::file_time_type::clock::now() - std::chrono::hours(24 * 100);
    for (std::int64_t number = 0; number < count; ++number) {
      const fs::path cache = fs::path(home_) / ".cache" / ("cache-" + std::to_string(number));
      fs::create_directories(cache);
      std::ofstream(cache / "entry") << "content";
      fs::last_write_time(cache / "entry", longAgo);
      fs::last_write_time(cache, longAgo);
    }
    Settings::standard().set("tidewell.language", "en");
    Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean,agents,history,settings");
    dashboard_ = std::make_unique<MacDashboard>(MacCleanerDashboardDependencies::live(true));
    driver_ = std::make_unique<ViewDriver>(MacCleanerDashboardView{dashboard_.get()}, Size{1240, 820});

    CleanerViewModel& cleaner = *dashboard_->models.cleanerViewModel;
    dashboard_->checkFlow->startCleanupScan();
    longestTurn([&] { return *cleaner.phase == CleanerViewModel::Phase::ready; });
    std::set<std::string> ids;
    for (const CleanupCandidate& candidate : (*cleaner.report)->candidates) ids.insert(candidate.id);
    if (std::ssize(ids) < count) throw std::runtime_error("the check didn't find all caches");
    cleaner.selectedIDs = ids;
    cleaner.clean(CleaningMode::moveToTrash, cleaner.selectionSnapshot(ids));
    turnAfterMove = longestTurn([&] { return dashboard_->state->trashFollowUp->has_value(); });
  }
  ~Moved() {
    dashboard_.reset();
    std::filesystem::remove_all(home_);
  }

  /// Milliseconds of the longest turn until `done` says yes.
  double longestTurn(const std::function<bool()>& done) const {
    using Clock = std::chrono::steady_clock;
    double longest = 0;
    while (!done()) {
      const auto start = Clock::now();
      if (!MainQueue::runNext()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
      longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    return longest;
  }

  /// Makes the page anew, as every change of what it watches does.
  void draw() const {
    dashboard_->state->changed();
    driver_->settle();
  }

  double undo() const {
    dashboard_->moves.restoreFollowUpItems();
    return longestTurn([&] { return !dashboard_->state->trashFollowUp->has_value(); });
  }

  double turnAfterMove = 0;

 private:
  const std::string home_ = (HostFolders::temporary() / ("pebblo-moved-" + Uuid::random().text())).bytes();
  std::unique_ptr<MacDashboard> dashboard_;
  std::unique_ptr<ViewDriver> driver_;
};

void drawingThePageAfterAMove(benchmark::State& state) {
  const Moved moved(state.range(0));
  moved.draw();
  for (auto _ : state) moved.draw();
  state.counters["ms when the move ends"] = moved.turnAfterMove;
}
BENCHMARK(drawingThePageAfterAMove)->Arg(20)->Arg(20'000)->Iterations(20)->Unit(benchmark::kMillisecond);

/// The longest turn of the main thread.
void undoing(benchmark::State& state) {
  for (auto _ : state) state.SetIterationTime(Moved(state.range(0)).undo() / 1000);
}
BENCHMARK(undoing)->Arg(20)->Arg(20'000)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
