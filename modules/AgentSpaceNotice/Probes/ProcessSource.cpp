#include "AgentSpaceNotice/Probes/ProcessSource.h"

#include "foundation/CurrentProcess.h"

ProcessSource ProcessSource::live() {
  return {.currentProcessID = CurrentProcess::id(),
          .entry = RunningProcess::find,
          .allEntries = RunningProcess::all,
          .footprint = memoryFootprint};
}

ProcessSource ProcessSource::unavailable() {
  return {.currentProcessID = CurrentProcess::id(),
          .entry = [](std::int32_t) { return std::nullopt; },
          .allEntries = [] { return std::nullopt; },
          .footprint = [](std::int32_t) { return std::nullopt; }};
}
