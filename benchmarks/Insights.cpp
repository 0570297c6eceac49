/*
 * Times the storage scanner against du and against known finders of duplicates, on homes generated
 * from fixed seeds. Each kind of home is made once and shared by the benchmarks that use it. For
 * duplicates, a tool's printed groups and the scanner's report are both turned into sets of sets
 * of paths, so that speed counts only where the results agree. The comparisons with the finders
 * are registered in main, the one with du by its macro.
 */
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
        folder = (path_ / "Documents").bytes() + "/area " + std::to_string(file / 10'000) + "/part "
                 + std::to_string(file / 100);
        std::filesystem::create_directories(folder);
      }
      // A file of every third number draws its content from the numbers below its own: file 5
      // draws 0 to 4. The first such file is 2, so the remainder is never taken by zero.
      const unsigned content = file % 3 == 2 ? random() % file : file;
      std::ofstream(folder / ("some document " + std::to_string(file) + ".txt")) << contentOf(content);
    }
  }

  const Path& path() const { return path_; }

 private:
  static std::string contentOf(unsigned number) {
    // Equal numbers give equal text, which is what makes copies. A generator of this kind seeded
    // with 0 behaves as if seeded with 1, so without adding 1 the contents 0 and 1 would be the
    // same.
    std::minstd_rand random(number + 1);
    std::string text(1 + random() % 4000, ' ');
    for (char& letter : text) letter = static_cast<char>('a' + random() % 26);
    return text;
  }

  // Made with no files, this just provides the temporary folder and its removal. It must come
  // before the path, which is read from it.
  GeneratedTree tree_ = GeneratedTree(0);
  Path path_ = tree_.path();
};

/// A home folder with some 4.5 GB of photos and films. Every third is a copy of an earlier one.
class HomeOfFilms {
 public:
  HomeOfFilms() {
    std::string noise;
    for (std::mt19937_64 random(1); noise.size() < 1'000'000;) noise += std::to_string(random());
    std::filesystem::create_directories((path_ / "Documents").bytes());
    for (unsigned file = 0; file < 360; ++file) {
      // File 5 repeats film 3, and file 122 repeats film 120. The size follows from the content
      // too, so a copy has the same length: 270 pieces for film 120, 9 for film 7.
      const unsigned content = file % 3 == 2 ? file - 2 : file;
      const unsigned megabytes = content % 40 == 0 ? 150 + content : 2 + content % 9;
      std::ofstream film((path_ / "Documents" / ("film " + std::to_string(file) + ".mp4")).bytes());
      // The content number comes first, so different films differ within their first bytes even at
      // equal size. Films 10 and 19 both have 3 pieces and the same length, yet are no duplicates.
      for (unsigned piece = 0; piece < megabytes; ++piece) film << content << ' ' << piece << noise;
    }
  }

  const Path& path() const { return path_; }

 private:
  GeneratedTree tree_ = GeneratedTree(0);
  Path path_ = tree_.path();
};

template <class Home>
const Home& home() {
  // A static in a template exists once for each type. It is filled at the first call and removed
  // when the program ends.
  static const Home made;
  return made;
}

using Groups = std::set<std::set<std::string>>;

// Sets make the comparison independent of the order in which groups, and files within them, are
// reported.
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
    // Lines that don't begin with a slash, such as headings, are passed over, so the tools must be
    // given an absolute path. Several empty lines in a row add no empty group, as the exchange
    // leaves the set empty.
    if (line.starts_with('/')) files.insert(line);
    if (line.empty() && !files.empty()) groups.insert(std::exchange(files, {}));
  }
  // The last group may end with the output instead of an empty line.
  if (!files.empty()) groups.insert(std::move(files));
  return groups;
}

}  // namespace

/// Against `du -s`: at most half of its time.
static void scanWithoutDuplicates(benchmark::State& state) {
  Configuration limits = withoutLimits;
  // No file here reaches this size, so none qualifies as a duplicate. The number of results
  // returns to its default.
  limits.minimumDuplicateFileBytes = noLimit;
  limits.maximumResultCount = Configuration().maximumResultCount;
  const auto useTool = [] { runTool("du -s " + home<CrowdedHome>().path().bytes() + "/Documents"); };
  const auto useOurs = [&] {
    benchmark::DoNotOptimize(MacStorageInsightScanner(home<CrowdedHome>().path(), limits).scan());
  };
  state.counters["of du"] = compareByTurns(state, useTool, useOurs).ratio();
}
BENCHMARK(scanWithoutDuplicates)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(8);

/// Against each of the known finders: less than its time, and the same groups.
template <class Home>
void duplicates(benchmark::State& state, const std::string& tool) {
  const Path& place = home<Home>().path();
  // Beside the documents, not in them, so that a tool doesn't search its own output.
  const Path output = place / "groups";
  const std::string program = tool.substr(0, tool.find(' '));
  if (std::system(("command -v " + program + " > /dev/null").c_str()) != 0)
    return state.SkipWithError((program + " isn't installed; see script/packages.txt").c_str());
  const std::string commandLine =
      tool + " '" + (place / "Documents").bytes() + "' > '" + output.bytes() + "' 2> /dev/null";
  const auto useTool = [&] {
    if (std::system(commandLine.c_str()) != 0) throw std::runtime_error("this doesn't run here: " + tool);
  };
  Groups groups;
  // Keeps the groups of the latest run for the comparison after the timing.
  const auto useOurs = [&] { groups = groupsOf(MacStorageInsightScanner(place, withoutLimits).scan()); };
  state.counters["of the tool"] = compareByTurns(state, useTool, useOurs).ratio();
  // One of them only says how many there are.
  if (const Groups found = groupsIn(output); !found.empty() && found != groups)
    state.SkipWithError("the groups differ");
  state.counters["groups"] = static_cast<double>(groups.size());
}

int main(int count, char** arguments) {
  // The first pair is spelled out because the type of the list is deduced from it.
  for (const auto& [name, tool] : {std::pair("jdupes", "jdupes -qr"),
                                   {"rdfind", "rdfind -dryrun true -outputname /dev/null"},
                                   {"rmlint", "rmlint -T df -o fdupes:stdout"},
                                   {"fdupes", "fdupes -qr"}}) {
    const auto add = [&](const std::string& files, auto measure) {
      // The names combine both parts, as in "equalFilms/rmlint", which lets a filter pick a home
      // or a tool. Registering has to come before the benchmarks are run.
      benchmark::RegisterBenchmark((files + "/" + name).c_str(), measure, tool)
          ->UseManualTime()
          ->Unit(benchmark::kMillisecond)
          ->Iterations(2);
    };
    add("duplicates", duplicates<CrowdedHome>);
    add("equalFilms", duplicates<HomeOfFilms>);
  }
  benchmark::Initialize(&count, arguments);
  benchmark::RunSpecifiedBenchmarks();
}
