#pragma once

#include <cstdio>
#include <stdexcept>
#include <sys/resource.h>
#include <unistd.h>

#include "foundation/ChildProcess.h"
#include "foundation/Task.h"

// For programs that measure copies of themselves, which show a window.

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
