#include "AgentSpaceNotice/Hook/NoticeTool.h"

#include "AgentSpaceNotice/Hook/HookSession.h"
#include "AgentSpaceNotice/Hook/MemoryNotice.h"
#include "AgentSpaceNotice/Hook/SpaceNotice.h"
#include "AgentSpaceNotice/Hook/SubagentNote.h"
#include "AgentSpaceNotice/Notice/MemoryNoticeMessage.h"
#include "AgentSpaceNotice/Notice/Paragraphs.h"
#include "AgentSpaceNotice/Probes/SessionProcessFinder.h"
#include "AgentSpaceNotice/Probes/SystemGit.h"
#include "foundation/CurrentProcess.h"
#include "foundation/HostFolders.h"
#include "foundation/SilentFolders.h"

NoticeTool NoticeTool::live(NoticeStorage storage) {
  constexpr double gitTimeout = 1;
  const ProbeClock now = steadyClock();
  return {.storage = std::move(storage),
          .freeSpace = FreeSpaceReading::ofVolumeAt,
          .finder = {.git = std::make_shared<SystemGit>(Path("/usr/bin/git"), gitTimeout),
                     .home = HostFolders().home(),
                     .now = now},
          .now = now,
          .memory = MemoryReading::current,
          .processes = ProcessSource::live(),
          .sessionTemp = SessionTempFinder{.userID = CurrentProcess::userId(), .now = now}};
}

std::string NoticeTool::runHook(std::string_view input, AgentKind agent,
                                const EnvironmentVariables& environment) const {
  if (AgentAdapter::isGrokCompatibilityRun(agent, input, environment)) return "";
  const auto invocation = AgentAdapter::invocation(input, agent, environment);
  if (!invocation) return "";
  const auto config = storage.loadConfigIfReadable();
  if (!config || (!config->isEnabled && !config->isMemoryNoticeEnabled)) return "";
  // A network disk may be out of reach, and the agent waits.
  constexpr double patience = 1;
  if (!doesAnswer(invocation->cwd, patience)) return "";
  const auto state = storage.loadState();
  // What can't be recorded isn't said, so there is no use in searching for it.
  if (!storage.mayUpdate(state)) return "";

  const HookSession session = {
      .invocation = *invocation,
      .storage = storage,
      .traces = state ? state->traces : std::vector<SessionTrace>(),
      .agentProcessID = SessionProcessFinder::agentProcessID(processes.currentProcessID, processes.entry),
      .now = now()};
  if (const auto root = session.sessionRoot(); root && !doesAnswer(*root, patience)) return "";
  std::vector<Lines> notices;
  if (invocation->isSubagentCall) {
    if (const auto note = SubagentNote::prepare(*this, session, *config)) notices.push_back({*note});
    if (notices.empty()) session.refreshTrace();
  } else {
    if (const auto notice = SpaceNotice::prepare(*this, session, *config)) notices.push_back({*notice});
    if (const auto notice = MemoryNotice::prepare(*this, session, *config)) notices.push_back({*notice});
  }
  if (notices.empty()) return "";
  return AgentAdapter::outputLine(joinParagraphs(notices), *invocation);
}

std::string NoticeTool::statusReport(const Path& workingFolder) const {
  return SpaceNotice::status(*this, workingFolder) + "\n\n" + MemoryNoticeMessage::statusLine(memory());
}
