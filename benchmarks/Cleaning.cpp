#include <benchmark/benchmark.h>
#include <cstdio>
#include <ftw.h>
#include <sys/stat.h>

#include "CleanerCore/Clean/CleaningService.h"
#include "CleanerCore/Clean/TrashRestoreService.h"
#include "CleanerCore/Safety/CleanupFreshnessProbe.h"
#include "GeneratedTree.h"
#include "KnownTool.h"

namespace {

constexpr int itemCount = 1000;

/// A home folder with build folders. They share three names, as such folders do.
class Projects {
 public:
  explicit Projects(int filesInEach) : tree_(filesInEach * itemCount, filesInEach) {
    setenv("HOME", tree_.path().c_str(), 1);
    for (int index = 0; index < itemCount; ++index) {
      const int file = index * filesInEach;
      const Path part = tree_.path() / ("area " + std::to_string(file / 10'000))
                        / ("project " + std::to_string(file / 1000)) / ("part " + std::to_string(index));
      std::filesystem::create_directories(buildFolder(index).parent().bytes());
      std::filesystem::rename(part.bytes(), buildFolder(index).bytes());
    }
    const CleanupScope scope = this->scope();
    for (int index = 0; index < itemCount; ++index) {
      const Path build = buildFolder(index);
      candidates.push_back(
          CleanupCandidate::make({.url = build,
                                  .lastModified = CleanupFreshnessProbe::probe(build, scope.policy()).value(),
                                  .resourceIdentity = FileResourceIdentity::of(build)}));
    }
  }

  Path buildFolder(int index) const {
    const char* names[] = {"build", "node_modules", "target"};
    return tree_.path() / "Projects" / std::to_string(index) / names[index % 3];
  }
  Path aside(int index) const { return tree_.path() / std::to_string(index); }

  CleanupScope scope() const {
    return CleanupScope({ScanLocation::make({.rootURL = tree_.path() / "Projects"})});
  }

  std::vector<CleanupCandidate> candidates;

 private:
  const GeneratedTree tree_;
};

void renameOrThrow(const Path& from, const Path& to) {
  if (rename(from.c_str(), to.c_str()) != 0) throw std::runtime_error("the plain loop failed");
}

/// The plain loop: looks at everything in each folder, and renames it.
void moveOneByOne(const Projects& projects) {
  const auto look = [](const char*, const struct stat*, int, FTW*) { return 0; };
  for (int index = 0; index < itemCount; ++index) {
    const Path item = projects.buildFolder(index);
    nftw(item.c_str(), look, 16, FTW_PHYS);
    renameOrThrow(item, projects.aside(index));
  }
}

void moveOneByOneBack(const Projects& projects) {
  for (int index = 0; index < itemCount; ++index)
    renameOrThrow(projects.aside(index), projects.buildFolder(index));
}

}  // namespace

/// At most three times a plain loop that walks the contents of 1,000 folders of 100 files and renames them.
/// With 10 files in each, one sees what every item costs whatever it holds, above all the note beside it.
///
/// Restoring removes the notes. Some virtual disks, mounted with "discard" and without a journal, make every
/// removal wait for them: there it says more to measure with TMPDIR=/dev/shm.
static void moveToTrash(benchmark::State& state) {
  const Projects projects(static_cast<int>(state.range(0)));
  const CleanupScope scope = projects.scope();
  double plain = 1e9, ours = 1e9, back = 1e9;
  for (auto _ : state) {
    plain = std::min(plain, secondsOf([&] { moveOneByOne(projects); }));
    moveOneByOneBack(projects);
    CleanResult result;
    const double seconds = secondsOf(
        [&] { result = CleaningService().clean(projects.candidates, scope, CleaningMode::moveToTrash); });
    if (result.cleanedItems.size() != itemCount) throw std::runtime_error(result.failedItems.at(0).reason);
    state.SetIterationTime(seconds);
    ours = std::min(ours, seconds);
    back = std::min(back, secondsOf([&] {
                      const auto restored = TrashRestoreService::restore(result.cleanedItems, scope);
                      if (restored.restoredItems.size() != itemCount)
                        throw std::runtime_error(restored.failedItems.at(0).reason);
                    }));
  }
  state.counters["of a plain loop"] = ours / plain;
  state.counters["restoring, of it"] = back / plain;
}
BENCHMARK(moveToTrash)
    ->ArgName("files in each")
    ->Arg(10)
    ->Arg(100)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(8);

/// At most the time of `gio trash`, for 20,000 files of a cache, and a quarter more to put them back; twice
/// its time on disks that make every removal of a note wait. `gio trash --restore` takes many times as long.
static void moveManyToTrash(benchmark::State& state) {
  const GeneratedTree tree(static_cast<int>(state.range(0)), static_cast<int>(state.range(0)));
  setenv("HOME", tree.path().c_str(), 1);
  const CleanupScope scope({ScanLocation::make({.rootURL = tree.path() / "area 0"})});
  const Path folder = tree.path() / "area 0/project 0/part 0";
  std::vector<CleanupCandidate> candidates;
  for (const auto& file : std::filesystem::directory_iterator(folder.bytes())) {
    const Path path(file.path().native());
    candidates.push_back(
        CleanupCandidate::make({.url = path, .resourceIdentity = FileResourceIdentity::of(path)}));
  }
  const std::string trash = (tree.path() / ".local/share/Trash").bytes(),
                    aside = tree.path().bytes() + "/aside";
  double tool = 1e9, ours = 1e9, back = 1e9;
  for (auto _ : state) {
    std::filesystem::copy(folder.bytes(), aside, std::filesystem::copy_options::recursive);
    tool = std::min(
        tool, secondsOf([&] { runTool("find '" + aside + "' -type f -print0 | xargs -0 gio trash --"); }));
    std::filesystem::remove_all(aside);
    std::filesystem::remove_all(trash);
    CleanResult result;
    const double seconds =
        secondsOf([&] { result = CleaningService().clean(candidates, scope, CleaningMode::moveToTrash); });
    if (result.cleanedItems.size() != candidates.size())
      throw std::runtime_error(result.failedItems.at(0).reason);
    state.SetIterationTime(seconds);
    ours = std::min(ours, seconds);
    back = std::min(back, secondsOf([&] {
                      const auto restored = TrashRestoreService::restore(result.cleanedItems, scope);
                      if (restored.restoredItems.size() != candidates.size())
                        throw std::runtime_error(restored.failedItems.at(0).reason);
                    }));
  }
  state.counters["of gio trash"] = ours / tool;
  state.counters["restoring, of it"] = back / tool;
}
BENCHMARK(moveManyToTrash)->Arg(20'000)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(4);
