#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "AgentSpaceNotice/Hook/AgentAdapter.h"
#include "AgentSpaceNotice/Notice/NoticeStorage.h"
#include "AgentSpaceNotice/Probes/FreeSpaceReading.h"
#include "AgentSpaceNotice/Probes/LeftoverFinder.h"
#include "AgentSpaceNotice/Probes/MemoryReading.h"
#include "AgentSpaceNotice/Probes/ProcessSource.h"
#include "AgentSpaceNotice/Probes/SessionTempFinder.h"

/// Tells coding agents, at the right moment and once, that the disk or the memory runs short.
///
/// It only reports: nothing is ever removed or stopped. An agent is told nothing that wasn't recorded before,
/// so that no later run repeats it; a run that can't record stays silent. All that a run reads from the
/// outside comes through these members.
struct NoticeTool {
  NoticeStorage storage;
  std::function<FreeSpaceReading(const Path& folder)> freeSpace;
  LeftoverFinder finder;
  ProbeClock now;
  std::function<MemoryReading()> memory;
  ProcessSource processes;
  std::optional<SessionTempFinder> sessionTemp = {};

  /// The tool as it runs on this machine.
  static NoticeTool live(NoticeStorage storage);

  /// One run of an agent's hook: takes what the agent wrote and gives the line to print for it. Empty when
  /// there is nothing to say, also because something went wrong.
  std::string runHook(std::string_view input, AgentKind agent, const EnvironmentVariables& environment) const;

  /// What a person is told about the disk that holds `workingFolder`, and about the memory. Writes nothing.
  std::string statusReport(const Path& workingFolder) const;
};
