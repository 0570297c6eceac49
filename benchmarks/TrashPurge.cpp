#include <benchmark/benchmark.h>

#include "CleanerCore/Trash/TrashedItemPurger.h"
#include "GeneratedTree.h"
#include "KnownTool.h"
#include "foundation/Trash.h"

namespace {

constexpr int fileCount = 100'000;

void purge(const Path& item) {
  const TrashedItemPurger purger(TrashedItemPurger::SymbolicLinkHandling::refuse);
  const auto report = purger.purge(item, FileResourceIdentity::of(item).value());
  if (report.outcome != TrashedItemPurger::Outcome::purged) throw std::runtime_error(report.reason);
}

}  // namespace

/// At most 1.3 times `rm -rf`, with as many files in each folder as the argument says.
static void purgeFolder(benchmark::State& state) {
  const GeneratedTree home(0);
  setenv("HOME", home.path().c_str(), 1);
  const auto trashedTree = [&] {
    const GeneratedTree tree(fileCount, static_cast<int>(state.range(0)));
    return Trash::ofHome().moveIn(tree.path()).value();
  };
  double tool = 1e9, ours = 1e9;
  for (auto _ : state) {
    const Path forTool = trashedTree();
    tool = std::min(tool, secondsOf([&] { runTool("rm -rf '" + forTool.bytes() + "'"); }));
    const Path item = trashedTree();
    const double seconds = secondsOf([&] { purge(item); });
    state.SetIterationTime(seconds);
    ours = std::min(ours, seconds);
  }
  state.counters["of rm -rf"] = ours / tool;
}
BENCHMARK(purgeFolder)
    ->Arg(100)
    ->Arg(fileCount)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);
