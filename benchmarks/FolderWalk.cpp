#include "foundation/FolderWalk.h"

#include <benchmark/benchmark.h>

#include "GeneratedTree.h"
#include "KnownTool.h"

namespace {

/// What every measurement of a folder needs: the space it takes and its newest date.
void measure(const Path& folder, int threads) {
  std::int64_t bytes = 0;
  Date newest;
  auto walk = FolderWalk::of(folder, {.threads = threads}).value();
  for (const FolderWalk::Entry& entry : walk) {
    bytes += entry.status().allocatedSize;
    newest = std::max(newest, entry.status().modified);
  }
  benchmark::DoNotOptimize(bytes);
  benchmark::DoNotOptimize(newest);
}

}  // namespace

/// Against `du -s`: on one thread at most its time, on eight at most a third of it.
static void folderWalk(benchmark::State& state) {
  static const GeneratedTree tree(300'000);
  const int threads = static_cast<int>(state.range(0));
  const auto useTool = [] { runTool("du -s " + tree.path().bytes()); };
  const auto useOurs = [&] { measure(tree.path(), threads); };
  state.counters["of du"] = compareByTurns(state, useTool, useOurs).ratio();
}
BENCHMARK(folderWalk)
    ->ArgName("threads")
    ->Arg(1)
    ->Arg(8)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(12);
