#include "AgentSpaceNotice/Probes/ProcessSource.h"

#include <unistd.h>

ProcessSource ProcessSource::live() {
  return {.currentProcessID = getpid(),
          .entry = RunningProcess::find,
          .allEntries = RunningProcess::all,
          .footprint = memoryFootprint};
}

ProcessSource ProcessSource::unavailable() {
  return {.currentProcessID = getpid(),
          .entry = [](std::int32_t) { return std::nullopt; },
          .allEntries = [] { return std::nullopt; },
          .footprint = [](std::int32_t) { return std::nullopt; }};
}
