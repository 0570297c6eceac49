#include <benchmark/benchmark.h>
#include <cstdio>
#include <ftw.h>
#include <sys/stat.h>

#include "CleanerCore/Clean/CleaningService.h"
#include "CleanerCore/Clean/CleanupFreshnessProbe.h"
#include "CleanerCore/Clean/TrashRestoreService.h"
#include "GeneratedTree.h"
#include "KnownTool.h"

namespace {

/// A home folder with 1,000 build folders of 100 files each, which share three names as such folders do.
class Projects {
 public:
  Projects() {
    setenv("HOME", tree_.path().c_str(), 1);
    const char* names[] = {"build", "node_modules", "target"};
    const auto policy = this->policy();
    for (int index = 0; index < count; ++index) {
      const Path part = tree_.path() / ("area " + std::to_string(index / 100)) /
                        ("project " + std::to_string(index / 10)) / ("part " + std::to_string(index));
      const Path project = tree_.path() / "Projects" / std::to_string(index), build = project / names[index % 3];
      std::filesystem::create_directories(project.bytes());
      std::filesystem::rename(part.bytes(), build.bytes());
    }
    const auto eligible = this->policy();
    for (int index = 0; index < count; ++index) {
      const Path build = tree_.path() / "Projects" / std::to_string(index) / names[index % 3];
      candidates.push_back(CleanupCandidate::make({.url = build,
                                                   .lastModified = *CleanupFreshnessProbe::probe(build, eligible),
                                                   .resourceIdentity = FileResourceIdentity::of(build)}));
    }
  }

  CleanupEligibilityPolicy policy() const { return CleanupEligibilityPolicy(locations(), 100'000); }
  std::vector<ScanLocation> locations() const {
    return {ScanLocation::make({.rootURL = tree_.path() / "Projects"})};
  }
  Path aside(int index) const { return tree_.path() / ("aside " + std::to_string(index)); }

  static constexpr int count = 1000;
  std::vector<CleanupCandidate> candidates;

 private:
  const GeneratedTree tree_{100 * count};
};

/// What a plain loop does: look at everything in each folder, and rename it.
void moveOneByOne(const Projects& projects) {
  const auto look = [](const char*, const struct stat*, int, FTW*) { return 0; };
  for (int index = 0; index < Projects::count; ++index) {
    const Path& item = projects.candidates[static_cast<size_t>(index)].url;
    if (nftw(item.c_str(), look, 16, FTW_PHYS) != 0 || rename(item.c_str(), projects.aside(index).c_str()) != 0)
      throw std::runtime_error("the plain loop failed");
  }
}

void moveOneByOneBack(const Projects& projects) {
  for (int index = 0; index < Projects::count; ++index)
    rename(projects.aside(index).c_str(), projects.candidates[static_cast<size_t>(index)].url.c_str());
}

}  // namespace

/// At most three times a plain loop that walks the contents of 1,000 folders and renames them.
static void moveToTrash(benchmark::State& state) {
  const Projects projects;
  const auto locations = projects.locations();
  const auto policy = projects.policy();
  double plain = 1e9, ours = 1e9, back = 1e9;
  for (auto _ : state) {
    plain = std::min(plain, secondsOf([&] { moveOneByOne(projects); }));
    moveOneByOneBack(projects);
    CleanResult result;
    const double seconds = secondsOf([&] {
      result = CleaningService().clean(projects.candidates, locations, CleaningMode::moveToTrash, policy);
    });
    if (result.cleanedItems.size() != Projects::count) throw std::runtime_error(result.failedItems.at(0).reason);
    state.SetIterationTime(seconds);
    ours = std::min(ours, seconds);
    back = std::min(back, secondsOf([&] {
      const auto restored = TrashRestoreService::restore(result.cleanedItems, locations, policy);
      if (restored.restoredItems.size() != Projects::count)
        throw std::runtime_error(restored.failedItems.at(0).reason);
    }));
  }
  state.counters["of a plain loop"] = ours / plain;
  state.counters["restoring, of it"] = back / plain;
}
BENCHMARK(moveToTrash)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(8);
