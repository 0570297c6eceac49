#pragma once

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <string>

/// Seconds that `work` takes: the best of `rounds`, after one round that warms the caches.
template <class Work>
double bestSeconds(Work work, int rounds = 5) {
  work();
  double best = 1e9;
  for (int round = 0; round < rounds; ++round) {
    const auto start = std::chrono::steady_clock::now();
    work();
    best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
  return best;
}

/// Runs a command line of a known tool to its end. A tool that fails ends the measurement: its time
/// would say nothing.
inline void runTool(const std::string& commandLine) {
  if (std::system((commandLine + " > /dev/null").c_str()) != 0)
    throw std::runtime_error("this doesn't run here: " + commandLine);
}
