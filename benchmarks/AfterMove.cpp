#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <thread>

#include "TidewellUI/Check/MacCheckFindings.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "desktop/TestDesktop.h"
#include "foundation/HostFolders.h"
#include "views/ViewDriver.h"

// How long the window doesn't answer while many things are moved to the Trash and put back. Goal, with 20,000
// of them: no turn of the main thread takes more than 16 ms, and none more than 50 ms in which a page comes
// up. Busy machines make all turns longer; the processor's time says what is our own.

namespace {

using Phase = ManualCleanupModel::Phase;

struct Turn {
  double milliseconds = 0, ofProcessor = 0;
};

double processorMilliseconds() {
  timespec time = {};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

enum class Things { caches, downloads };

/// The dashboard over a home folder with so many small things, after a check. All of them are chosen.
class CheckedHome {
 public:
  CheckedHome(Things things, std::int64_t count) : things_(things) {
    setenv("HOME", home_.c_str(), 1);
    write(count);
    Settings::standard().set("tidewell.language", "en");
    Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean,agents,history,settings");
    dashboard_ = std::make_unique<MacDashboard>(MacCleanerDashboardDependencies::live(true));
    driver_ = std::make_unique<ViewDriver>(MacCleanerDashboardView{dashboard_.get()}, Size{1240, 820});
    dashboard_->checkFlow->beginStorageCheck();
    while (*cleaner().phase != Phase::ready || *insights().phase != Phase::ready) runTurn();
    choose(count);
    driver_->settle();
  }
  ~CheckedHome() {
    driver_.reset();
    dashboard_.reset();
    std::filesystem::remove_all(home_);
  }

  Turn ask() {
    return longestTurn([&] {
      if (things_ == Things::caches) {
        dashboard_->moves.requestMoveToTrash(dashboard_->findings()->candidates());
      } else {
        dashboard_->insightMoves.request(MacInsightFileSection::downloads);
      }
    });
  }
  Turn move() {
    return longestTurn([&] {
      if (things_ == Things::caches) {
        dashboard_->moves.performConfirmedMove();
      } else {
        dashboard_->insightMoves.performConfirmedMove();
      }
    });
  }
  Turn undo() {
    return longestTurn([&] {
      if (things_ == Things::caches) {
        dashboard_->moves.restoreFollowUpItems();
      } else {
        insights().restore(MacTrashBatch::itemsOf((*insights().moves)->latest()));
      }
    });
  }

  /// The same from the Trash page, where all of it is selected.
  Turn undoFromTrash() {
    openTrash();
    driver_->key("Ctrl+A");
    return longestTurn([&] { driver_->press("Undo"); });
  }

  /// Selects all of it there.
  Turn selectInTrash() {
    openTrash();
    return longestTurn([&] { driver_->key("Ctrl+A"); });
  }

  // Deletes all of it for good: the question on the page after the move, the one on the Trash page, and the
  // answer
  Turn askToDelete() {
    return longestTurn([&] { dashboard_->purges.confirmBatch({}); });
  }
  Turn askToEmptyTrash() {
    while (trash().wholeTrash->kind != MacTrashSizeState::measured) runTurn();
    return longestTurn([&] { driver_->press("Empty Trash"); });
  }
  Turn emptyTrash() {
    return longestTurn([&] { desktop_.answerAlert("Delete"); });
  }

  /// Makes the page anew, as every change of what it watches does.
  void draw() const {
    dashboard_->state->changed();
    driver_->settle();
  }

 private:
  CleanerViewModel& cleaner() const { return *dashboard_->models.cleanerViewModel; }
  MacInsightsViewModel& insights() const { return *dashboard_->models.insightsViewModel; }
  MacTrashModel& trash() const { return *dashboard_->models.trash; }

  void openTrash() const {
    dashboard_->models.coordinator->openCheckDetail(MacCheckDetailPage::trash);
    while (*cleaner().phase != Phase::finished || (*trash().list)->thisRunRows.empty()) runTurn();
    driver_->settle();
  }

  void write(std::int64_t count) const {
    namespace fs = std::filesystem;
    const auto longAgo = fs::file_time_type::clock::now() - std::chrono::hours(24 * 100);
    for (std::int64_t number = 0; number < count; ++number) {
      const std::string name = "thing " + std::to_string(number);
      const fs::path folder = fs::path(home_) / (things_ == Things::caches ? ".cache/" + name : "Downloads");
      fs::create_directories(folder);
      std::ofstream(folder / name) << number;
      fs::last_write_time(folder / name, longAgo);
      fs::last_write_time(folder, longAgo);
    }
  }

  void choose(std::int64_t count) const {
    std::int64_t chosen = 0;
    if (things_ == Things::caches) {
      std::set<std::string> ids;
      for (const CleanupCandidate& candidate : (*cleaner().report)->candidates) ids.insert(candidate.id);
      chosen = std::ssize(ids);
      cleaner().selectedIDs = std::move(ids);
    } else {
      dashboard_->models.coordinator->openCheckDetail(MacInsightFileSection::downloads);
      std::vector<std::string> ids;
      for (const FileInsight* file : (*insights().review)->files(MacInsightFileSection::downloads))
        ids.push_back(file->id);
      insights().toggleSelection(ids);
      chosen = std::ssize(*insights().selectedIDs);
    }
    if (chosen < count) throw std::runtime_error("the check didn't find everything");
  }

  static bool runTurn() {
    if (MainQueue::runNext()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return false;
  }

  /// From `begin` until what it began has ended and everybody has heard of that.
  Turn longestTurn(const std::function<void()>& begin) const {
    Turn longest;
    const auto measure = [&](const auto& run) {
      const auto start = std::chrono::steady_clock::now();
      const double processor = processorMilliseconds();
      const bool didRun = run();
      const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - start;
      longest.milliseconds = std::max(longest.milliseconds, passed.count());
      longest.ofProcessor = std::max(longest.ofProcessor, processorMilliseconds() - processor);
      return didRun;
    };
    measure([&] {
      begin();
      return true;
    });
    while (measure(runTurn) || cleaner().isMoving() || insights().isMoving() || trash().isRunInProgress()) {
    }
    return longest;
  }

  TestDesktop desktop_;
  const Things things_;
  const std::string home_ = (HostFolders::temporary() / ("pebblo-moved-" + Uuid::random().text())).bytes();
  std::unique_ptr<MacDashboard> dashboard_;
  std::unique_ptr<ViewDriver> driver_;
};

/// At most 16 ms.
void drawingThePageAfterAMove(benchmark::State& state) {
  CheckedHome home(Things::caches, state.range(0));
  home.ask();
  home.move();
  home.draw();
  for (auto _ : state) home.draw();
}
BENCHMARK(drawingThePageAfterAMove)->Arg(20)->Arg(20'000)->Iterations(20)->Unit(benchmark::kMillisecond);

/// The longest turn while things are put back: at most 50 ms, since pages come up meanwhile. The same for the
/// question and the move before.
void undoing(benchmark::State& state, Things things) {
  for (auto _ : state) {
    CheckedHome home(things, state.range(0));
    const Turn asking = home.ask(), moving = home.move(), undoing = home.undo();
    state.SetIterationTime(undoing.milliseconds / 1000);
    state.counters["of processor"] = undoing.ofProcessor;
    state.counters["asking"] = asking.milliseconds;
    state.counters["asking, of processor"] = asking.ofProcessor;
    state.counters["moving"] = moving.milliseconds;
    state.counters["moving, of processor"] = moving.ofProcessor;
  }
}
BENCHMARK_CAPTURE(undoing, caches, Things::caches)
    ->Arg(20)
    ->Arg(20'000)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(undoing, downloads, Things::downloads)
    ->Arg(20)
    ->Arg(20'000)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

/// At most 16 ms.
void undoingFromTheTrashPage(benchmark::State& state) {
  for (auto _ : state) {
    CheckedHome home(Things::caches, state.range(0));
    home.ask();
    home.move();
    const Turn undoing = home.undoFromTrash();
    state.SetIterationTime(undoing.milliseconds / 1000);
    state.counters["of processor"] = undoing.ofProcessor;
  }
}
BENCHMARK(undoingFromTheTrashPage)
    ->Arg(20)
    ->Arg(20'000)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

/// The longest turn while the Trash is emptied, and while all in it is selected and asked about before: at
/// most 16 ms.
void emptyingTheTrash(benchmark::State& state) {
  for (auto _ : state) {
    CheckedHome home(Things::caches, state.range(0));
    home.ask();
    home.move();
    const Turn askingToDelete = home.askToDelete(), selecting = home.selectInTrash(),
               asking = home.askToEmptyTrash(), emptying = home.emptyTrash();
    state.SetIterationTime(emptying.milliseconds / 1000);
    state.counters["of processor"] = emptying.ofProcessor;
    state.counters["selecting"] = selecting.milliseconds;
    state.counters["selecting, of processor"] = selecting.ofProcessor;
    state.counters["asking"] = asking.milliseconds;
    state.counters["asking, of processor"] = asking.ofProcessor;
    state.counters["asking after the move"] = askingToDelete.milliseconds;
    state.counters["asking after the move, of processor"] = askingToDelete.ofProcessor;
  }
}
BENCHMARK(emptyingTheTrash)
    ->Arg(20)
    ->Arg(20'000)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
