#include "AgentSpaceNotice/Hook/MemoryNotice.h"

#include <algorithm>

#include "AgentSpaceNotice/Notice/MemoryNoticeMessage.h"
#include "AgentSpaceNotice/Notice/MemoryNoticePolicy.h"

namespace {

/// The processes of the session, where they can be told from those of others. Only those of Claude Code can.
std::optional<SessionProcessSurvey> surveyProcesses(const NoticeTool& tool, const HookSession& session) {
  const auto agent = session.agentProcessID;
  if (session.invocation.agent != AgentKind::claudeCode || !agent) return std::nullopt;
  if (MemoryNoticePolicy::otherSessionSharesAgentProcess(session.traces, session.invocation.sessionID, *agent,
                                                         session.now))
    return std::nullopt;
  const auto table = tool.processes.allEntries();
  if (!table) return std::nullopt;
  return SessionProcessFinder::measure(
      SessionProcessFinder::sessionProcesses(*agent, tool.processes.currentProcessID, *table),
      tool.processes.footprint);
}

void recordNormalMemory(const HookSession& session) {
  if (!MemoryNoticePolicy::awaitsNormalReading(session.trace())) return;
  session.updateState([&](auto& traces, auto&) {
    if (!MemoryNoticePolicy::awaitsNormalReading(session.traceIn(traces))) return;
    session.touchTrace(traces, [&](SessionTrace& trace) {
      // Never before the notice it follows, even when the clock was set back.
      trace.lastMemoryNormalSeenAt = std::max(session.now, *trace.lastMemoryNotifiedAt);
    });
  });
}

NoticeRecord noticeRecord(const HookSession& session, MemoryPressureLevel level, const MemoryReading& reading,
                          const std::optional<SessionProcessSurvey>& survey) {
  NoticeRecord record = session.record(NoticeRecord::Kind::memoryNotified);
  record.memoryLevel = level;
  record.swapUsedBytes = reading.swapUsedBytes;
  if (survey) {
    record.sessionProcessBytes = MemoryNoticeMessage::totalBytes(survey->measuredProcesses);
    record.sessionProcessBytesIsLowerBound = survey->unmeasuredCount > 0;
  }
  return record;
}

}  // namespace

std::optional<std::string> MemoryNotice::prepare(const NoticeTool& tool, const HookSession& session,
                                                 const NoticeConfig& config) {
  if (!config.isMemoryNoticeEnabled) return std::nullopt;
  const MemoryReading reading = tool.memory();
  if (reading.level == MemoryPressureLevel::normal) recordNormalMemory(session);
  const auto needFor = [&](const SessionTrace* trace) {
    return MemoryNoticePolicy::need(reading.level, trace, session.now);
  };
  const MemoryNoticeNeed need = needFor(session.trace());
  if (need == MemoryNoticeNeed::none) return std::nullopt;

  const auto survey = surveyProcesses(tool, session);
  const bool isListed = MemoryNoticePolicy::isListed(survey, reading);
  if (!permits(need, isListed)) return std::nullopt;

  bool isDue = false;
  const bool isRecorded = session.updateState([&](auto& traces, auto& records) {
    // Another run of the same session may have been faster.
    isDue = permits(needFor(session.traceIn(traces)), isListed);
    if (!isDue) return;
    session.touchTrace(traces, [&](SessionTrace& trace) {
      trace.lastMemoryNotifiedLevel = reading.level;
      trace.lastMemoryNotifiedAt = session.now;
      trace.lastMemoryNoticeWasListed = isListed;
      trace.lastMemoryNormalSeenAt.reset();
    });
    records.push_back(noticeRecord(session, *reading.level, reading, survey));
  });
  if (!isRecorded || !isDue) return std::nullopt;
  return MemoryNoticeMessage::text({.level = *reading.level, .reading = reading, .survey = survey});
}
