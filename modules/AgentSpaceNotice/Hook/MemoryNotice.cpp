/*
 * Decides whether a session is to hear about memory pressure, and returns the text only once the
 * notice is on record. One reading serves the whole run. The policy is first asked about the
 * snapshot, so that processes are surveyed only if a notice may be needed, and again inside
 * updateState about the current state. That second answer counts, because another run may have
 * recorded a notice in the meantime.
 */
#include "AgentSpaceNotice/Hook/MemoryNotice.h"

#include <algorithm>

#include "AgentSpaceNotice/Notice/MemoryNoticeMessage.h"
#include "AgentSpaceNotice/Notice/MemoryNoticePolicy.h"

namespace {

/// The processes of the session, where they can be told from those of others. Only those of Claude Code can.
std::optional<SessionProcessSurvey> surveyProcesses(const NoticeTool& tool, const HookSession& session) {
  const auto agent = session.agentProcessID;
  if (session.invocation.agent != AgentKind::claudeCode || !agent) return std::nullopt;
  // Processes under a shared agent process can't be assigned to one session, so there is no survey
  // then.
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
  // The snapshot spares most needless updates; the same test inside the step covers a run that got
  // there first. It also guards the dereference of lastMemoryNotifiedAt, so it must hold only for
  // traces that have that date.
  if (!MemoryNoticePolicy::awaitsNormalReading(session.trace())) return;
  session.updateState([&](auto& traces, auto&) {
    if (!MemoryNoticePolicy::awaitsNormalReading(session.traceIn(traces))) return;
    session.touchTrace(traces, [&](SessionTrace& trace) {
      // Never before the notice it follows, even when the clock was set back.
      trace.lastMemoryNormalSeenAt = std::max(session.now, *trace.lastMemoryNotifiedAt);
    });
  });
}

/// False when the notice is not to be given: it can't be recorded, or another run of the session was faster.
bool recordNotice(const HookSession& session, const MemoryReading& reading,
                  const std::optional<SessionProcessSurvey>& survey) {
  const bool isListed = MemoryNoticePolicy::isListed(survey, reading);
  // Set by the step and read after it: isDue tells what was decided, isWritten whether it reached
  // the file. If the step never runs, this stays false.
  bool isDue = false;
  const bool isWritten = session.updateState([&](auto& traces, auto& records) {
    isDue = permits(MemoryNoticePolicy::need(reading.level, session.traceIn(traces), session.now), isListed);
    if (!isDue) return;
    session.touchTrace(traces, [&](SessionTrace& trace) {
      trace.lastMemoryNotifiedLevel = reading.level;
      trace.lastMemoryNotifiedAt = session.now;
      trace.lastMemoryNoticeWasListed = isListed;
      // A normal reading from before this notice must not pass for one that came after it.
      trace.lastMemoryNormalSeenAt.reset();
    });
    NoticeRecord record = session.record(NoticeRecord::Kind::memoryNotified);
    record.memoryLevel = reading.level;
    record.swapUsedBytes = reading.swapUsedBytes;
    if (survey) {
      record.sessionProcessBytes = MemoryNoticeMessage::totalBytes(survey->measuredProcesses);
      // Processes that could not be measured are missing from the sum, so even one of them makes
      // it a lower bound.
      record.sessionProcessBytesIsLowerBound = survey->unmeasuredCount > 0;
    }
    records.push_back(std::move(record));
  });
  return isWritten && isDue;
}

}  // namespace

std::optional<std::string> MemoryNotice::prepare(const NoticeTool& tool, const HookSession& session,
                                                 const NoticeConfig& config) {
  if (!config.isMemoryNoticeEnabled) return std::nullopt;
  const MemoryReading reading = tool.memory();
  // This changes the state file but not session.traces, so the question below still goes to the
  // snapshot.
  if (reading.level == MemoryPressureLevel::normal) recordNormalMemory(session);
  const MemoryNoticeNeed need = MemoryNoticePolicy::need(reading.level, session.trace(), session.now);
  if (need == MemoryNoticeNeed::none) return std::nullopt;

  const auto survey = surveyProcesses(tool, session);
  // Whether a need justifies a notice can depend on the survey, so this waits until the survey is
  // there.
  if (!permits(need, MemoryNoticePolicy::isListed(survey, reading))) return std::nullopt;
  if (!recordNotice(session, reading, survey)) return std::nullopt;
  // Dereferencing the level relies on need() answering none for a reading without one.
  return MemoryNoticeMessage::text({.level = *reading.level, .reading = reading, .survey = survey});
}
