#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>
#include <sys/resource.h>

#include "CleanerCore/Scan/StorageProfiles.h"
#include "CleanerCore/Scan/StorageScanner.h"
#include "GeneratedTree.h"
#include "KnownTool.h"

namespace {

/// Fills a folder as build tools and caches do: many projects with nested folders of a few files each.
void fill(const std::string& folder, int files) {
  std::string inner;
  for (int file = 0; file < files; ++file) {
    if (file % 10 == 0) {
      inner = folder + "/com.example.project-" + std::to_string(file / 1000) + "/Build/Intermediates/module "
              + std::to_string(file / 100 % 10) + "/part " + std::to_string(file / 10 % 10);
      std::filesystem::create_directories(inner);
    }
    std::ofstream(inner + "/SomeObject-" + std::to_string(file) + ".o") << "text";
  }
}

/// The home folder of somebody who builds software, with 300,000 files where the built-in profiles look.
class DeveloperHome {
 public:
  DeveloperHome() {
    const Path home = tree_.path();
    setenv("HOME", home.c_str(), 1);
    constexpr std::pair<const char*, int> folders[] = {
        {"Library/Caches", 60'000}, {"Library/Caches/Homebrew", 5000},
        {"Library/Logs", 5000},     {"Library/Developer/Xcode/DerivedData", 100'000},
        {".cache", 50'000},         {".npm/_cacache", 40'000},
        {".gradle/caches", 30'000}, {".cargo/git/checkouts", 10'000}};
    for (const auto& [folder, files] : folders) {
      fill((home / folder).bytes(), files);
      folders_ += " '" + (home / folder).bytes() + "'";
    }
  }

  Path path() const { return tree_.path(); }
  const std::string& folders() const { return folders_; }  ///< For a command line.

 private:
  GeneratedTree tree_ = GeneratedTree(0);
  std::string folders_;
};

/// The most memory that this process ever had, in MiB.
double peakMemory() {
  rusage usage;
  getrusage(RUSAGE_SELF, &usage);
  return static_cast<double>(usage.ru_maxrss) / 1024;
}

}  // namespace

/// Against `du -s` over the same folders: at most half of its time. The memory it takes depends on the number
/// of candidates, not of files.
static void storageScan(benchmark::State& state) {
  static const DeveloperHome home;
  const Date now = Date::now() + 30 * StorageProfiles::defaultMinimumAge;
  const auto useTool = [] { runTool("du -s" + home.folders()); };
  size_t candidates = 0;
  const auto useOurs = [&] {
    const auto locations = StorageProfiles::defaultLocations(ScanScope::full, home.path());
    candidates = StorageScanner().scan(locations, now).candidates.size();
  };
  const double memoryBefore = peakMemory();
  state.counters["of du"] = compareByTurns(state, useTool, useOurs).ratio();
  state.counters["MiB"] = peakMemory() - memoryBefore;
  state.counters["candidates"] = static_cast<double>(candidates);
}
BENCHMARK(storageScan)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(12);
