#pragma once

#include <cstdio>
#include <stdexcept>
#include <sys/resource.h>
#include <unistd.h>

#include "KnownTool.h"
#include "desktop/Application.h"
#include "foundation/ChildProcess.h"
#include "foundation/Task.h"

// For programs that measure copies of themselves, which show a window.

// What a copy is started for
constexpr const char* endsWhenShown = "--ends-when-shown";
constexpr const char* idles = "--idles";

inline std::string outputOfCopy(std::vector<std::string> arguments) {
  const auto result =
      ChildProcess{.program = Path("/proc/self/exe"), .arguments = std::move(arguments)}.run();
  if (!result || result->status != 0) throw std::runtime_error("no window can be shown here");
  return result->output;
}

inline double processorSeconds() {
  rusage usage = {};
  getrusage(RUSAGE_SELF, &usage);
  const auto seconds = [](const timeval& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
  };
  return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

/// In a copy: says how much processor time it has used in a second in which nothing happens, and how many
/// megabytes it takes.
inline Task tellOfIdling() {
  co_await Task::sleep(1);  // What belongs to the start has ended by then.
  const double before = processorSeconds();
  co_await Task::sleep(1);
  rusage usage = {};
  getrusage(RUSAGE_SELF, &usage);
  std::printf("%f %f\n", processorSeconds() - before, static_cast<double>(usage.ru_maxrss) / 1000);
  std::fflush(stdout);
  _exit(0);
}

/// From the start of a copy until its window has been painted.
inline void measureStart(benchmark::State& state) {
  outputOfCopy({endsWhenShown});  // So that its files are in memory.
  for (auto _ : state) state.SetIterationTime(secondsOf([] { outputOfCopy({endsWhenShown}); }));
}

/// The `main` of such a program. In a copy it runs `Program`, which is told whether it idles.
template <class Program>
int measureOrRun(const std::string& name, int count, char** values) {
  setenv("QT_QPA_PLATFORM", "offscreen", 0);
  const std::string argument = count > 1 ? values[1] : "";
  if (argument == endsWhenShown || argument == idles) {
    Program program(argument == idles);
    Application::run({.name = name}, program);
  }
  benchmark::Initialize(&count, values);
  benchmark::RunSpecifiedBenchmarks();
  return 0;
}
