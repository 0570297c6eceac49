/*
 * Measures what a short-lived process costs by running the notice tool and /bin/true by turns.
 * Both go through the same helper with the same kind of environment, so the difference leaves out
 * the cost of starting a child.
 */
#include <benchmark/benchmark.h>

#include "GeneratedTree.h"
#include "KnownTool.h"
#include "foundation/ChildProcess.h"

namespace {

void run(const char* program, std::vector<std::string> arguments, const Path& state,
         std::optional<std::string> input = {}) {
  const auto result =
      ChildProcess{.program = Path(program),
                   .arguments = std::move(arguments),
                   .environment = {{"HOME=" + state.bytes(), "TIDEWELL_NOTICE_DIR=" + state.bytes()}},
                   .input = std::move(input)}
          .run();
  // No result and a status other than zero both throw, so a failed run can't pass for a fast one.
  if (!result || result->status != 0)
    throw std::runtime_error(std::string("this doesn't run here: ") + program);
}

}  // namespace

/// The notice tool with nothing to say, outside of git: at most 3 ms more than /bin/true.
static void start(benchmark::State& state, const std::vector<std::string>& arguments) {
  // An empty folder is home, notice folder and working directory in the input. It outlives all the
  // runs, so what the first leaves there is still there for the next.
  const GeneratedTree folder(0);
  std::optional<std::string> input;
  // The path goes into the JSON unescaped, so it must hold no quotes or backslashes.
  if (arguments[0] == "hook")
    input =
        R"({"session_id": "s", "hook_event_name": "PostToolUse", "cwd": ")" + folder.path().bytes() + "\"}";
  const auto useOurs = [&] { run(NOTICE_TOOL, arguments, folder.path(), input); };
  const auto useTrue = [&] { run("/bin/true", {}, folder.path()); };
  useOurs();  // The first call of a session has more to do.
  const auto [theirs, ours] = compareByTurns(state, useTrue, useOurs);
  // Times are in seconds: 0.004 against 0.001 gives 3.
  state.counters["ms over /bin/true"] = (ours - theirs) * 1000;
  state.counters["of /bin/true"] = ours / theirs;
}
BENCHMARK_CAPTURE(start, hook, std::vector<std::string>{"hook", "--agent", "codex"})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(300);
BENCHMARK_CAPTURE(start, status, std::vector<std::string>{"status"})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(300);
