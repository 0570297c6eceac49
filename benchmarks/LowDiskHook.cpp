#include <benchmark/benchmark.h>

#include "GeneratedTree.h"
#include "KnownTool.h"
#include "foundation/ChildProcess.h"

namespace {

constexpr int buildFolders = 10;

std::string run(ChildProcess child) {
  const auto result = child.run();
  if (!result || result->status != 0)
    throw std::runtime_error("this doesn't run here: " + child.program.bytes());
  return result->output;
}

/// A repository of many small folders, with build output at the top that git ignores.
class Repository {
 public:
  Repository() {
    std::ofstream(folder_ / ".gitignore") << "build\n";
    git({"init", "-q"});
    git({"add", "."});
    for (int app = 0; app < buildFolders; ++app) {
      const auto build = folder_ / ("app" + std::to_string(app)) / "build";
      std::filesystem::create_directories(build);
      for (int object = 0; object < 100; ++object)
        std::ofstream(build / (std::to_string(object) + ".o")) << std::string(5000, 'x');
    }
  }

  std::string git(std::vector<std::string> arguments, std::optional<std::string> input = {}) const {
    arguments.insert(arguments.begin(), {"-C", folder_.native()});
    return run(
        {.program = Path("/usr/bin/git"), .arguments = std::move(arguments), .input = std::move(input)});
  }

  /// Where its top is, and which folders it ignores: no search for leftovers can do without.
  void askWhatMustBeAsked() const {
    git({"rev-parse", "--show-toplevel"});
    std::string folders(".\0", 2);
    for (int app = 0; app < buildFolders; ++app) {
      const std::string name = "app" + std::to_string(app);
      folders += name + '\0' + name + "/build" + '\0';
    }
    git({"check-ignore", "--stdin", "-z"}, folders);
  }

  /// One call of the notice tool in a new session, on a disk that it takes for full.
  void callHook() const {
    const auto state = folder_ / ".git/notice";
    std::filesystem::remove_all(state);
    std::filesystem::create_directory(state);
    std::ofstream(state / "config.json")
        << R"({"thresholds": {"cautionBytes": 9000000000000000000, "lowBytes": 9000000000000000000}})";
    const std::string event =
        R"({"session_id": "new", "hook_event_name": "UserPromptSubmit", "cwd": ")" + folder_.native() + "\"}";
    const std::string notice = run({.program = Path(NOTICE_TOOL),
                                    .arguments = {"hook", "--agent", "claude-code"},
                                    .environment = {{"TIDEWELL_NOTICE_DIR=" + state.native()}},
                                    .input = event});
    if (!notice.contains("No git-ignored build output of 100 MB"))
      throw std::runtime_error("the notice tool has not searched: " + notice);
  }

 private:
  const GeneratedTree tree_{50'000, 10};
  const std::filesystem::path folder_ = tree_.path().bytes();
};

}  // namespace

/// At most 1.5 times the calls of git that it must make.
static void lowDiskHook(benchmark::State& state) {
  const Repository repository;
  state.counters["of git"] =
      compareByTurns(state, [&] { repository.askWhatMustBeAsked(); }, [&] { repository.callHook(); }).ratio();
}
BENCHMARK(lowDiskHook)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(40);
