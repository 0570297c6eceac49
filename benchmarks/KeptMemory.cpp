#include <benchmark/benchmark.h>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "TidewellUI/Check/MacCheckFindings.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "foundation/CurrentProcess.h"
#include "foundation/HostFolders.h"
#include "foundation/Parts.h"
#include "foundation/SystemText.h"
#include "views/ViewDriver.h"

// What is left of the memory that large cleanups took, once all that they moved was deleted and the window is
// closed. Goal, after three with 20,000 things each: at most 1.5 times as much as before.

namespace {

using Phase = ManualCleanupModel::Phase;

double megabytesInMemory() {
  constexpr double pagesOfMegabyte = 256;
  return std::stod(std::string(partsOf(systemText(Path("/proc/self/statm")), " ")[1])) / pagesOfMegabyte;
}

/// The dashboard over a home folder of its own.
class Home {
 public:
  Home() {
    setenv("HOME", folder_.c_str(), 1);
    Settings::standard().set("tidewell.language", "en");
    Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean,agents,history,settings");
    dashboard_ = std::make_unique<MacDashboard>(MacCleanerDashboardDependencies::live(true));
  }
  ~Home() {
    dashboard_.reset();
    std::filesystem::remove_all(folder_);
  }

  /// From the check to the empty Trash, in a window that is closed in the end.
  void cleanUp(std::int64_t count) {
    write(count);
    ViewDriver window(MacCleanerDashboardView{dashboard_.get()}, {1240, 820});
    const auto& models = dashboard_->models;
    dashboard_->checkFlow->beginStorageCheck();
    await([&] {
      return *models.cleanerViewModel->phase == Phase::ready
             && *models.insightsViewModel->phase == Phase::ready;
    });
    std::set<std::string> all;
    for (const auto& candidate : (*models.cleanerViewModel->report)->candidates) all.insert(candidate.id);
    if (std::ssize(all) < count) throw std::runtime_error("the check didn't find everything");
    models.cleanerViewModel->selectedIDs = std::move(all);
    window.settle();
    dashboard_->moves.requestMoveToTrash(dashboard_->findings()->candidates());
    dashboard_->moves.performConfirmedMove();
    await([&] { return *models.cleanerViewModel->phase == Phase::finished; });
    window.settle();
    models.trash->refresh();
    const auto request = [&] {
      return MacTrashModel::purgeRequest(*(*models.cleanerViewModel->moves)->latest());
    };
    await([&] { return request().has_value(); });
    models.trash->startPurge(*request());
    await([&] { return !models.trash->isRunInProgress(); });
    await([&] { return (*models.cleanerViewModel->moves)->latest()->items.empty(); });
    window.settle();
    dashboard_->forgetFindings();
  }

 private:
  void write(std::int64_t count) const {
    namespace fs = std::filesystem;
    const auto longAgo = fs::file_time_type::clock::now() - std::chrono::hours(24 * 100);
    for (std::int64_t number = 0; number < count; ++number) {
      const std::string name = "thing " + std::to_string(number);
      const fs::path folder = fs::path(folder_) / ".cache" / name;
      fs::create_directories(folder);
      std::ofstream(folder / name) << number;
      fs::last_write_time(folder / name, longAgo);
      fs::last_write_time(folder, longAgo);
    }
  }

  static void await(const std::function<bool()>& done) {
    if (!MainQueue::runUntil(done, 600)) throw std::runtime_error("it took too long");
  }

  const std::string folder_ = (HostFolders::temporary() / ("pebblo-kept-" + Uuid::random().text())).bytes();
  std::unique_ptr<MacDashboard> dashboard_;
};

/// With Pebblo's own steps when its window closes.
void afterThreeCleanups(benchmark::State& state) {
  CurrentProcess::keepLittleFreedMemory();
  for (auto _ : state) {
    Home home;
    home.cleanUp(1);  // So that all is there that any cleanup needs.
    const double before = megabytesInMemory();
    for (int round = 0; round < 3; ++round) home.cleanUp(state.range(0));
    MainQueue::runUntil([] { return false; }, 10);  // As Pebblo waits: other threads still let go of things.
    const double full = megabytesInMemory();
    CurrentProcess::giveBackFreedMemory();
    const double after = megabytesInMemory();
    state.counters["MB before"] = before;
    state.counters["MB kept"] = full;
    state.counters["MB given back"] = full - after;
    state.counters["times as much"] = after / before;
  }
}
BENCHMARK(afterThreeCleanups)->Arg(2'000)->Arg(20'000)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
