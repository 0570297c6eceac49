#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "AgentSpaceNotice/Notice/SessionTrace.h"
#include "AgentSpaceNotice/Probes/MemoryReading.h"
#include "AgentSpaceNotice/Probes/SessionProcessFinder.h"

enum class MemoryNoticeNeed {
  none,
  notify,
  notifyIfListed,  ///< Only together with a list of the session's processes.
};

/// Whether a need allows a notice, which may or may not list processes.
bool permits(MemoryNoticeNeed need, bool isListed);

/// Decides when a session hears of memory pressure: once, and again when it got worse, came back, or
/// can be told more.
namespace MemoryNoticePolicy {

/// `trace` is the session's own, or null when it was never seen.
MemoryNoticeNeed need(std::optional<MemoryPressureLevel> level, const SessionTrace* trace, Date now);

/// The session's processes are worth a list: they hold 5 % of the machine's memory or more. `survey` is
/// absent when they could not be told apart.
bool isListed(const std::optional<SessionProcessSurvey>& survey, const MemoryReading& reading);

/// Another session was seen lately under the same agent process, so that their processes can't be told
/// apart.
bool otherSessionSharesAgentProcess(const std::vector<SessionTrace>& traces, std::string_view sessionID,
                                    std::int32_t agentProcessID, Date now);

/// The session was told of memory pressure, and it hasn't been seen normal since.
bool awaitsNormalReading(const SessionTrace* trace);

}  // namespace MemoryNoticePolicy
