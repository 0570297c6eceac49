#pragma once

#include <string>

#include "AgentSpaceNotice/Probes/ProcessSource.h"

struct MeasuredProcess {
  std::int32_t pid = 0;
  std::string name;  ///< Fit to be shown to an agent: at most 32 plain characters.
  std::int64_t bytes = 0;

  bool operator==(const MeasuredProcess&) const = default;
};

/// The processes that an agent's shell commands have left running.
struct SessionProcessSurvey {
  std::vector<MeasuredProcess> measuredProcesses = {};  ///< Largest first.
  std::int64_t unmeasuredCount = 0;

  bool operator==(const SessionProcessSurvey&) const = default;
};

/// Finds out which processes belong to the agent that started this one.
namespace SessionProcessFinder {

/// The agent: the parent of the tool, or the parent of the one shell between them.
std::optional<std::int32_t> agentProcessID(
    std::int32_t toolID, const std::function<std::optional<RunningProcess>(std::int32_t)>& entry);

/// Every process below the agent's shells, but for the tool, its own shells and what the tool started.
std::vector<RunningProcess> sessionProcesses(std::int32_t agentID, std::int32_t toolID,
                                             const std::vector<RunningProcess>& table);

SessionProcessSurvey measure(const std::vector<RunningProcess>& processes,
                             const std::function<std::optional<std::int64_t>(std::int32_t)>& footprint);

}  // namespace SessionProcessFinder
