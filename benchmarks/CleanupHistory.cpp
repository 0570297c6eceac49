#include <benchmark/benchmark.h>
#include <filesystem>

#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "CleanerCore/History/CleanupAuditStore.h"
#include "GeneratedHistory.h"
#include "KnownTool.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "hashing/Sha256.h"

namespace {

/// A history on the disk that can hold no more.
struct FullHistory {
  Path folder = HostFolders::temporary() / ("pebblo-history-" + Uuid::random().text());
  CleanupAuditStore store = CleanupAuditStore(folder / "history.json");
  int count = 0;

  explicit FullHistory(int itemsOfEach) {
    std::vector<CleanupAuditEntry> entries;
    for (; count < CleanupAuditStore::defaultLimit; ++count) entries.push_back(cleanup(count, itemsOfEach));
    store.replaceAll(std::move(entries));
  }
  ~FullHistory() { std::filesystem::remove_all(folder.bytes()); }
};

/// `text` as no store here has seen it, so that the next one has to take it apart.
std::string unknownForm(const std::string& text) {
  return text + "\n";
}

}  // namespace

/// At most twice as long as reading the file and writing it back, once the program knows the history: it
/// reads it when it starts. `first` is the same ratio for a program that doesn't.
static void appendToFullHistory(benchmark::State& state) {
  const int itemCount = static_cast<int>(state.range(0));
  FullHistory history(itemCount);
  const Path file = history.store.fileURL();
  const auto append = [&] {
    const CleanupAuditEntry entry = cleanup(history.count++, itemCount);
    return secondsOf([&] {
      if (!history.store.appendReportingSuccess(entry)) throw std::runtime_error("nothing was appended");
    });
  };
  double appending = 0, appendingFirst = 0, copying = 0;
  for (auto _ : state) {
    files::write(file, unknownForm(files::read(file).value())).value();
    appendingFirst += append();
    const double seconds = append();
    appending += seconds;
    copying += secondsOf([&] { files::write(file, files::read(file).value()).value(); });
    state.SetIterationTime(seconds);
  }
  state.counters["kilobytes"] = static_cast<double>(files::read(file).value().size()) / 1e3;
  state.counters["of reading and writing"] = appending / copying;
  state.counters["first"] = appendingFirst / copying;
}
BENCHMARK(appendToFullHistory)->Arg(4)->Arg(20)->UseManualTime()->Unit(benchmark::kMillisecond)->MinTime(1);

/// At most 1.5 times as long as parsing and hashing the file; `loading too` is the same with reading it.
static void checkWholeChain(benchmark::State& state) {
  FullHistory history(static_cast<int>(state.range(0)));
  const std::vector<CleanupAuditEntry> entries = history.store.loadEntries();
  const std::string text = files::read(history.store.fileURL()).value();
  const auto check = [](const std::vector<CleanupAuditEntry>& checked) {
    if (CleanupAuditChainReport::verifying(checked).status != CleanupAuditChainStatus::intact)
      throw std::runtime_error("the history to measure with is broken");
  };
  const double parsing = bestSeconds([&] {
    benchmark::DoNotOptimize(Json::parse(text));
    benchmark::DoNotOptimize(sha256(text));
  });
  for (auto _ : state) check(entries);
  state.counters["of parsing and hashing"] = bestSeconds([&] { check(entries); }) / parsing;
  state.counters["loading too"] = bestSeconds([&] { check(history.store.loadEntries()); }) / parsing;
}
BENCHMARK(checkWholeChain)->Arg(4)->Arg(20)->Unit(benchmark::kMillisecond);
