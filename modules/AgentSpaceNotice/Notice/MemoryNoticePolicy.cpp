/*
 * Weighs a memory pressure level against what the session's trace remembers, and answers whether a
 * notice is due, due only with a process list, or not due. `need` picks the case, `isListed` tells
 * whether a list is worth giving, and `permits` joins the two answers. The functions keep no state
 * of their own, so the trace has to be kept up to date elsewhere.
 */
#include "AgentSpaceNotice/Notice/MemoryNoticePolicy.h"

#include <algorithm>

#include "AgentSpaceNotice/Notice/MemoryNoticeMessage.h"

namespace {

// Seconds.
constexpr double renoticeInterval = 1800;
constexpr double otherSessionWindow = 1800;

constexpr std::int64_t listedSharePercent = 5;

}  // namespace

bool permits(MemoryNoticeNeed need, bool isListed) {
  return need == MemoryNoticeNeed::notify || (need == MemoryNoticeNeed::notifyIfListed && isListed);
}

MemoryNoticeNeed MemoryNoticePolicy::need(std::optional<MemoryPressureLevel> level, const SessionTrace* trace,
                                          Date now) {
  using enum MemoryNoticeNeed;
  using enum MemoryPressureLevel;
  if (!level || *level == normal) return none;
  if (!trace || trace->lastMemoryNotifiedLevel.value_or(normal) == normal) return notify;
  if (*trace->lastMemoryNotifiedLevel < *level) return notify;
  // Pressure has come back once a normal reading followed the last notice. With a notice at 0 s,
  // normal at 600 s and the same level again at 1000 s, a notice without a list has to wait until
  // 1800 s.
  const bool hasComeBack = trace->lastMemoryNotifiedAt && !awaitsNormalReading(trace);
  if (hasComeBack && now - *trace->lastMemoryNotifiedAt >= renoticeInterval) return notify;
  return trace->lastMemoryNoticeWasListed.value_or(false) ? none : notifyIfListed;
}

bool MemoryNoticePolicy::isListed(const std::optional<SessionProcessSurvey>& survey,
                                  const MemoryReading& reading) {
  if (!survey || reading.physicalBytes.value_or(0) < 1) return false;
  const std::int64_t total = MemoryNoticeMessage::totalBytes(survey->measuredProcesses);
  return MemoryNoticeMessage::percentOfPhysicalMemory(total, *reading.physicalBytes) >= listedSharePercent;
}

bool MemoryNoticePolicy::otherSessionSharesAgentProcess(const std::vector<SessionTrace>& traces,
                                                        std::string_view sessionID,
                                                        std::int32_t agentProcessID, Date now) {
  return std::ranges::any_of(traces, [&](const SessionTrace& trace) {
    return trace.sessionID != sessionID && trace.agentProcessID == agentProcessID
           && now - trace.lastSeen <= otherSessionWindow;
  });
}

bool MemoryNoticePolicy::awaitsNormalReading(const SessionTrace* trace) {
  // Strictly earlier, so a normal reading at the very time of the notice ends the wait.
  return trace && trace->lastMemoryNotifiedAt && trace->lastMemoryNormalSeenAt < trace->lastMemoryNotifiedAt;
}
