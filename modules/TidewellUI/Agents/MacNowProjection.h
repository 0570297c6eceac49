#pragma once

#include <map>
#include <set>

#include "AgentSpaceNotice/Notice/NoticeStorage.h"
#include "AutoClean/AutoCleanState.h"
#include "AutoClean/BuildOutputSurvey.h"

/// A folder where somebody worked.
struct MacNowWorkingFolder {
  Path path = {};
  std::map<AgentKind, Date> agentLastSeen = {};  ///< The agents that worked there.
  Date lastSeen = {};

  bool operator==(const MacNowWorkingFolder&) const = default;
};

/// Works out where agents have been, and whose build output is whose. For any thread.
namespace MacNowProjection {

/// Those that the notice tool and the daily cleanup remember, the latest first. Sessions count for a day.
std::vector<MacNowWorkingFolder> workingFolders(const NoticeState& remembered,
                                                const std::vector<KnownWorkingFolder>& known, Date now);

struct Distribution {
  std::map<AgentKind, std::vector<StoragePile>> byAgent = {};
  std::vector<StoragePile> unassigned = {};
  /// By the path of a pile: which other agents worked there.
  std::map<std::string, std::set<AgentKind>> sharedWith = {};
  /// By those other agents: to whom the piles were given.
  std::map<AgentKind, std::set<AgentKind>> handedOffTo = {};
};
/// A pile belongs to who worked last in the innermost folder around it. Agents that have a card go first.
Distribution distribute(const std::vector<StoragePile>& piles,
                        const std::vector<MacNowWorkingFolder>& folders,
                        const std::set<AgentKind>& agentsWithCards);

struct AgentsAtPaths {
  std::set<AgentKind> agents = {};
  bool hasPathWithoutAgent = false;
};
AgentsAtPaths agentsAt(const std::set<std::string>& paths, const std::vector<MacNowWorkingFolder>& folders);

/// The Claude Code sessions of the last day, the latest first.
std::vector<std::string> recentSessionIDs(std::vector<SessionTrace> traces, Date now);

}  // namespace MacNowProjection
