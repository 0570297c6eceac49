#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "AgentSpaceNotice/Probes/MemoryReading.h"
#include "AgentSpaceNotice/Probes/SessionProcessFinder.h"

struct MemoryNoticeInput {
  MemoryPressureLevel level;
  MemoryReading reading;
  /// Absent when the session's processes could not be told apart.
  std::optional<SessionProcessSurvey> survey;
};

/// Words what agents and people are told about memory.
namespace MemoryNoticeMessage {

/// The whole notice for an agent, without a final line break.
std::string text(const MemoryNoticeInput& input);

/// The line that names the level and the figures known.
std::string pressureLine(MemoryPressureLevel level, const MemoryReading& reading);

/// The line of the status command.
std::string statusLine(const MemoryReading& reading);

/// What the processes hold together; stays at the largest number that fits.
std::int64_t totalBytes(const std::vector<MeasuredProcess>& processes);

/// Whole percent, rounded down. `physicalBytes` must be 1 at least.
std::int64_t percentOfPhysicalMemory(std::int64_t bytes, std::int64_t physicalBytes);

}  // namespace MemoryNoticeMessage
