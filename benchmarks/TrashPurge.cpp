/*
 * Compares the purge of a filled Trash with `rm -rf` on the same content. In each iteration
 * measure() calls `fill` twice, once for the tool and once for our run, because either of them
 * uses up what it is given. Filling and tidying up stay outside the reported time, which is set by
 * hand.
 */
#include <benchmark/benchmark.h>

#include "CleanerCore/Trash/TrashPurgeRun.h"
#include "GeneratedTree.h"
#include "KnownTool.h"
#include "foundation/Trash.h"

namespace {

constexpr int fileCount = 100'000;
constexpr int thingCount = 20'000;

// The two callbacks do no work of their own: the first answers false, the second drops its
// numbers.
TrashPurgeResult purge(const std::vector<TrashItem>& items) {
  const TrashedItemPurger purger(TrashedItemPurger::SymbolicLinkHandling::refuse);
  return TrashPurgeRun{purger, [] { return false; }, [](std::int64_t, std::int64_t) {}}.run(items);
}

/// Measures both again and again, each with a Trash that `fill` has filled anew.
void measure(benchmark::State& state, const std::function<std::vector<TrashItem>()>& fill) {
  const GeneratedTree home(0);
  // This must come before the first `fill`, since the Trash of this home is what gets filled and
  // then removed with `rm -rf`.
  setenv("HOME", home.path().c_str(), 1);
  double tool = 1e9, ours = 1e9;
  for (auto _ : state) {
    fill();
    const std::string trash = Trash::ofHome().folder().parent().bytes();
    tool = std::min(tool, secondsOf([&] { runTool("rm -rf '" + trash + "'"); }));
    const std::vector<TrashItem> items = fill();
    TrashPurgeResult result;
    const double seconds = secondsOf([&] { result = purge(items); });
    // A purge that left something behind must not count as a fast one.
    if (!result.failed.empty()) throw std::runtime_error(result.failed[0].reason);
    state.SetIterationTime(seconds);
    ours = std::min(ours, seconds);
    std::filesystem::remove_all(trash);
  }
  // The best time of each side is compared: 0.6 s for ours and 0.4 s for the tool give 1.5.
  state.counters["of rm -rf"] = ours / tool;
}

TrashItem itemAt(const Path& place) {
  return {.url = place, .identity = FileResourceIdentity::of(place).value()};
}

}  // namespace

/// One folder with as many files in each of its folders as the argument says.
static void purgeFolder(benchmark::State& state) {
  measure(state, [&] {
    // With 100 files to a folder the 100,000 files need 1000 folders; with 100,000 they lie in a
    // single one.
    const GeneratedTree tree(fileCount, static_cast<int>(state.range(0)));
    return std::vector{itemAt(Trash::ofHome().moveIn(tree.path()).value())};
  });
}
BENCHMARK(purgeFolder)
    ->Arg(100)
    ->Arg(fileCount)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);

/// Small things, of which another program has removed as many as the argument says.
static void purgeSmallThings(benchmark::State& state) {
  measure(state, [&] {
    const GeneratedTree tree(thingCount, thingCount);
    std::vector<TrashItem> items;
    TrashMover mover;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(tree.path().bytes()))
      if (entry.is_regular_file())
        items.push_back(itemAt(mover.moveIn(HeldItem::at(Path(entry.path())).value()).value().place.path()));
    // The removed files stay in `items`, so with 1000 the purge is asked for 20,000 things of
    // which 1000 are gone. measure() throws if it reports them as failed. The argument must not
    // exceed the number of items.
    for (std::int64_t index = 0; index < state.range(0); ++index)
      std::filesystem::remove(items[static_cast<size_t>(index)].url.bytes());
    return items;
  });
}
BENCHMARK(purgeSmallThings)->Arg(0)->Arg(1000)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(3);
