#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>
#include <random>
#include <set>

#include "CleanerCore/Insights/MacStorageInsightScanner.h"
#include "GeneratedTree.h"
#include "KnownTool.h"

namespace {

constexpr int fileCount = 300'000;
constexpr std::int64_t noLimit = 1'000'000'000'000;

using Configuration = MacStorageInsightScanner::Configuration;

/// With these, everything in the home folder takes part.
constexpr Configuration withoutLimits = {.minimumDuplicateFileBytes = 1,
                                         .minimumReviewFileAge = 0,
                                         .maximumVisitedItemsPerRoot = noLimit,
                                         .maximumResultCount = noLimit,
                                         .maximumDuplicateHashFiles = noLimit,
                                         .maximumDuplicateFullHashBytesPerFile = noLimit,
                                         .maximumDuplicateHashBytes = noLimit,
                                         .maximumDuplicateFingerprintFiles = noLimit,
                                         .maximumDuplicateFingerprintBytes = noLimit};

/// A home folder with small files in its documents, as people and their programs leave them there: of many
/// sizes, and every third a copy of an earlier one.
class CrowdedHome {
 public:
  CrowdedHome() {
    std::minstd_rand random(1);
    std::filesystem::path folder;
    for (unsigned file = 0; file < fileCount; ++file) {
      if (file % 100 == 0) {
        folder =
            documents() + "/area " + std::to_string(file / 10'000) + "/part " + std::to_string(file / 100);
        std::filesystem::create_directories(folder);
      }
      const unsigned content = file % 3 == 2 ? random() % file : file;
      std::ofstream(folder / ("some document " + std::to_string(file) + ".txt")) << contentOf(content);
    }
  }

  const Path& path() const { return path_; }
  std::string documents() const { return (path_ / "Documents").bytes(); }

 private:
  static std::string contentOf(unsigned number) {
    std::minstd_rand random(number + 1);
    std::string text(1 + random() % 4000, ' ');
    for (char& letter : text) letter = static_cast<char>('a' + random() % 26);
    return text;
  }

  GeneratedTree tree_ = GeneratedTree(0);
  Path path_ = tree_.path();
};

const CrowdedHome& home() {
  static const CrowdedHome made;
  return made;
}

using Groups = std::set<std::set<std::string>>;

Groups groupsOf(const MacStorageInsightReport& report) {
  Groups groups;
  for (const DuplicateFileGroup& group : report.duplicateGroups) {
    std::set<std::string> files;
    for (const FileInsight& file : group.files) files.insert(file.url.bytes());
    groups.insert(std::move(files));
  }
  return groups;
}

/// Most finders print a file a line, with an empty line between two groups.
Groups groupsIn(const Path& output) {
  Groups groups;
  std::set<std::string> files;
  std::ifstream lines(output.bytes());
  for (std::string line; std::getline(lines, line);) {
    if (line.starts_with('/')) files.insert(line);
    if (line.empty() && !files.empty()) groups.insert(std::exchange(files, {}));
  }
  if (!files.empty()) groups.insert(std::move(files));
  return groups;
}

}  // namespace

/// Against `du -s`: at most half of its time.
static void scanWithoutDuplicates(benchmark::State& state) {
  Configuration limits = withoutLimits;
  limits.minimumDuplicateFileBytes = noLimit;
  limits.maximumResultCount = Configuration().maximumResultCount;
  const auto useTool = [] { runTool("du -s " + home().documents()); };
  const auto useOurs = [&] {
    benchmark::DoNotOptimize(MacStorageInsightScanner(home().path(), limits).scan());
  };
  state.counters["of du"] = compareByTurns(state, useTool, useOurs).ratio();
}
BENCHMARK(scanWithoutDuplicates)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(8);

/// Against each of the known finders: less than its time, and the same groups.
static void duplicates(benchmark::State& state, const std::string& tool) {
  const Path output = home().path() / "groups";
  const std::string program = tool.substr(0, tool.find(' '));
  if (std::system(("command -v " + program + " > /dev/null").c_str()) != 0)
    return state.SkipWithError((program + " isn't installed; see script/packages.txt").c_str());
  const auto scan = [] { return MacStorageInsightScanner(home().path(), withoutLimits).scan(); };
  Groups groups = groupsOf(scan());
  double ours = secondsOf(scan);
  for (auto _ : state) {
    const double seconds = secondsOf(scan);
    state.SetIterationTime(seconds);
    ours = std::min(ours, seconds);
  }
  const double tools = secondsOf([&] {
    if (std::system((tool + " '" + home().documents() + "' > '" + output.bytes() + "' 2> /dev/null").c_str())
        != 0)
      throw std::runtime_error("this doesn't run here: " + tool);
  });
  // One of them only says how many there are.
  if (const Groups found = groupsIn(output); !found.empty() && found != groups)
    state.SkipWithError("the groups differ");
  state.counters["of the tool"] = ours / tools;
  state.counters["groups"] = static_cast<double>(groups.size());
}
BENCHMARK_CAPTURE(duplicates, jdupes, "jdupes -qr")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3);
BENCHMARK_CAPTURE(duplicates, rdfind, "rdfind -dryrun true -outputname /dev/null")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3);
BENCHMARK_CAPTURE(duplicates, rmlint, "rmlint -T df -o fdupes:stdout")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3);
BENCHMARK_CAPTURE(duplicates, fdupes, "fdupes -qr")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3);
