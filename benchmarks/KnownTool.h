#pragma once

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <string>

template <class Work>
double secondsOf(Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// The best of `rounds`, after one more that warms the caches.
template <class Work>
double bestSeconds(Work work, int rounds = 5) {
  work();
  double best = secondsOf(work);
  while (--rounds > 0) best = std::min(best, secondsOf(work));
  return best;
}

/// The best times of both.
struct Comparison {
  double tool, ours;
  double ratio() const { return ours / tool; }
};

/// Measures `useOurs` against `useTool`. They run by turns, so that whatever else the machine does slows
/// both.
template <class Tool, class Ours>
Comparison compareByTurns(benchmark::State& state, Tool useTool, Ours useOurs) {
  useTool();
  double tool = secondsOf(useTool), ours = secondsOf(useOurs);
  for (auto _ : state) {
    const double seconds = secondsOf(useOurs);
    state.SetIterationTime(seconds);
    ours = std::min(ours, seconds);
    tool = std::min(tool, secondsOf(useTool));
  }
  return {tool, ours};
}

/// Runs a command line of a known tool to its end. A tool that fails ends the measurement: its time
/// would say nothing.
inline void runTool(const std::string& commandLine) {
  if (std::system((commandLine + " > /dev/null").c_str()) != 0)
    throw std::runtime_error("this doesn't run here: " + commandLine);
}
