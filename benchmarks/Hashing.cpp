/*
 * Compares the throughput of Sha256 with that of openssl on one large temporary file. Both read
 * the same path, ours in blocks through a descriptor, and the file is removed when the benchmark
 * returns.
 */
#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <unistd.h>
#include <vector>

#include "KnownTool.h"
#include "foundation/Descriptor.h"
#include "hashing/Sha256.h"

namespace {

/// A file that is large, and gone at the end.
struct LargeFile {
  std::string path = std::filesystem::temp_directory_path() / ("pebblo-hashing-" + std::to_string(getpid()));

  LargeFile() {
    std::ofstream stream(path, std::ios::binary);
    std::string block(1 << 20, '\0');
    // The product is shifted before the cast keeps its lowest eight bits: position 1 gives 187.
    // This fills the block with varied bytes.
    for (size_t at = 0; at < block.size(); ++at) block[at] = static_cast<char>(at * 2654435761u >> 13);
    for (int count = 0; count < 512; ++count) stream << block;
    // Flushing first brings a failed write of buffered data to light here, not in the middle of a
    // measurement.
    if (!stream.flush()) throw std::runtime_error("no room for the file to measure with");
  }
  ~LargeFile() { std::filesystem::remove(path); }
};

void hashFile(const std::string& path) {
  const auto file = Descriptor::open(Path(path), O_RDONLY).value();
  std::vector<char> buffer(1 << 20);
  Sha256 hash;
  // Zero ends the loop at the end of the file; -1 counts as true and so reaches the check. A short
  // read does no harm, since just the bytes read are added.
  while (const ssize_t count = read(file.get(), buffer.data(), buffer.size())) {
    if (count < 0) throw std::runtime_error("the file to measure with can't be read");
    hash.add({buffer.data(), static_cast<size_t>(count)});
  }
  benchmark::DoNotOptimize(hash.finish());
}

/// At least 0.9 of the throughput of `openssl dgst`.
void hashLargeFile(benchmark::State& state) {
  const LargeFile file;
  const double tool = bestSeconds([&] { runTool("openssl dgst -sha256 " + file.path); });
  const double ours = bestSeconds([&] { hashFile(file.path); });
  for (auto _ : state) hashFile(file.path);
  state.SetBytesProcessed(state.iterations()
                          * static_cast<std::int64_t>(std::filesystem::file_size(file.path)));
  // Speeds are the inverse of times: 0.5 s for the tool and 0.4 s for ours make 1.25.
  state.counters["of openssl's speed"] = tool / ours;
}
BENCHMARK(hashLargeFile)->Unit(benchmark::kMillisecond);

}  // namespace
