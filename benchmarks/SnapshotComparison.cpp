/*
 * Compares two snapshots of the largest allowed size and sets the time against that of reading and
 * decoding both. The two are generated, encoded into temporary files and decoded again, so the
 * comparison works on what really came from a file. Only the comparison counts as the benchmark's
 * own time; reading is summed separately for the ratio.
 */
#include <benchmark/benchmark.h>

#include "../tests/CleanerCore/Unused/Comparison/DeltaBlameSnapshots.h"
#include "CleanerCore/Unused/Comparison/DeltaBlameComparator.h"
#include "CleanerCore/Unused/Comparison/DeltaBlameTemporaryCodec.h"
#include "KnownTool.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"

namespace {

/// As much as the limits allow: 64 roots with 64 categories in each, and as many files. Every third file
/// differs from one `generation` to the next.
DeltaBlameSnapshotDraftEnvelope largestSnapshot(int generation) {
  const DeltaBlameLimits limits;
  // Names as long as a snapshot of 4 MiB can hold.
  const auto name = [](std::int64_t number) { return fmt::format("{:0105}", number); };
  std::vector<std::string> roots;
  for (std::int64_t root = 0; root < limits.maximumRoots; ++root) roots.push_back(name(root));
  std::vector<DeltaBlameObservation> files;
  for (std::int64_t number = 0; number < limits.maximumSourceObservations; ++number) {
    // File 3 has 12,288 bytes in generation 0 and 16,384 in generation 1, while file 4 has 16,384
    // in both.
    const std::int64_t size = 4096 * (number % 3 ? number : number + generation);
    // The remainder picks the root and the quotient the category, so that every pair occurs before
    // one is repeated. With 64 of each, file 200 goes to root 8 and category 3.
    files.push_back(observedFile(static_cast<std::uint64_t>(number), size,
                                 roots[static_cast<size_t>(number % limits.maximumRoots)],
                                 name(number / limits.maximumRoots % limits.maximumCategories)));
  }
  return DeltaBlameSnapshotDraftEnvelope::make(snapshotOf(std::move(files), roots), limits).value();
}

}  // namespace

/// Comparing two snapshots of the largest size, against reading them from their files.
static void compareLargestSnapshots(benchmark::State& state) {
  const DeltaBlameTemporaryCodec codec;
  const Path files[] = {HostFolders::temporary() / ("pebblo-snapshot-" + Uuid::random().text()),
                        HostFolders::temporary() / ("pebblo-snapshot-" + Uuid::random().text())};
  size_t bytes = 0;
  for (const int generation : {0, 1}) {
    const std::string text = codec.encode(largestSnapshot(generation)).value();
    bytes = text.size();
    files::write(files[generation], text).value();
  }
  const auto read = [&](int index) {
    return codec.decode(files::read(files[index], files::anySize).value()).value();
  };
  // Decoded once before the loop, so that no reading gets into the time of the comparison.
  const auto before = read(0), now = read(1);

  double comparing = 0, reading = 0;
  for (auto _ : state) {
    const double seconds =
        secondsOf([&] { DeltaBlameComparator::compare(before.draft(), now.draft()).value(); });
    // Both files are read for each comparison, as a real one needs both. A ratio of 0.1 means that
    // comparing adds a tenth to the reading.
    for (const int index : {0, 1}) reading += secondsOf([&] { read(index); });
    comparing += seconds;
    state.SetIterationTime(seconds);
  }
  for (const Path& file : files) unlink(file.c_str());
  state.counters["megabytes each"] = static_cast<double>(bytes) / 1e6;
  state.counters["of reading"] = comparing / reading;
}
BENCHMARK(compareLargestSnapshots)->UseManualTime()->Unit(benchmark::kMillisecond)->MinTime(1);
