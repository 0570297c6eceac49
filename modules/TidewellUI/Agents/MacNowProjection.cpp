#include "TidewellUI/Agents/MacNowProjection.h"

#include <algorithm>

#include "AutoClean/WorkingFolderRegistry.h"

namespace {

using Folder = MacNowWorkingFolder;

bool isOfLastDay(const SessionTrace& trace, Date now) {
  constexpr double day = 86'400;
  return now - trace.lastSeen <= day;
}

void raise(Date& latest, Date date) {
  latest = std::max(latest, date);
}

/// The innermost one first.
std::vector<Folder> foldersAround(const Path& place, const std::vector<Folder>& folders) {
  std::vector<Folder> around;
  std::ranges::copy_if(folders, std::back_inserter(around),
                       [&](const Folder& folder) { return folder.path.holds(place); });
  std::ranges::sort(around, std::greater(), [](const Folder& folder) { return folder.path.bytes().size(); });
  return around;
}

std::set<AgentKind> agentsIn(const std::vector<Folder>& folders) {
  std::set<AgentKind> agents;
  for (const Folder& folder : folders)
    for (const auto& [agent, seen] : folder.agentLastSeen) agents.insert(agent);
  return agents;
}

/// Who was last in the first folder where one of these agents was at all.
std::optional<AgentKind> latestAgent(const std::vector<Folder>& folders, const std::set<AgentKind>& among) {
  for (const Folder& folder : folders) {
    std::map<AgentKind, Date> seen = folder.agentLastSeen;
    std::erase_if(seen, [&](const auto& entry) { return !among.contains(entry.first); });
    if (!seen.empty())
      return std::ranges::max_element(seen, {}, &std::pair<const AgentKind, Date>::second)->first;
  }
  return std::nullopt;
}

}  // namespace

std::vector<Folder> MacNowProjection::workingFolders(const NoticeState& remembered,
                                                     const std::vector<KnownWorkingFolder>& known, Date now) {
  std::map<Path, Folder> folders;
  const auto see = [&](const std::string& place, std::optional<AgentKind> agent, Date date) {
    const auto path = date <= now ? WorkingFolderRegistry::symlinkFreePath(Path(place)) : std::nullopt;
    if (!path) return;
    Folder& folder = folders.try_emplace(*path, Folder{*path, {}, date}).first->second;
    raise(folder.lastSeen, date);
    if (agent) raise(folder.agentLastSeen.try_emplace(*agent, date).first->second, date);
  };
  for (const SessionTrace& trace : remembered.traces) {
    const auto& root = trace.sessionRootRealPath ? trace.sessionRootRealPath : trace.sessionRoot;
    if (root && isOfLastDay(trace, now)) see(*root, trace.agent, trace.lastSeen);
  }
  for (const NoticeRecord& record : remembered.records)
    if (record.workingFolder) see(*record.workingFolder, record.agent, record.date);
  for (const KnownWorkingFolder& folder : known) see(folder.path, std::nullopt, folder.lastSeen);

  std::vector<Folder> found;
  for (auto& [path, folder] : folders) found.push_back(std::move(folder));
  std::ranges::stable_sort(found, std::greater(),
                           &Folder::lastSeen);  // Equals stay in the order of their paths.
  return found;
}

MacNowProjection::Distribution MacNowProjection::distribute(const std::vector<StoragePile>& piles,
                                                            const std::vector<Folder>& folders,
                                                            const std::set<AgentKind>& agentsWithCards) {
  Distribution distribution;
  for (const StoragePile& pile : piles) {
    const std::vector<Folder> around = foldersAround(Path(pile.path), folders);
    std::set<AgentKind> others = agentsIn(around);
    auto owner = latestAgent(around, agentsWithCards);
    if (!owner) owner = latestAgent(around, others);
    if (!owner) {
      distribution.unassigned.push_back(pile);
      continue;
    }
    distribution.byAgent[*owner].push_back(pile);
    others.erase(*owner);
    for (const AgentKind other : others) distribution.handedOffTo[other].insert(*owner);
    if (!others.empty()) distribution.sharedWith[pile.path] = std::move(others);
  }
  return distribution;
}

MacNowProjection::AgentsAtPaths MacNowProjection::agentsAt(const std::set<std::string>& paths,
                                                           const std::vector<Folder>& folders) {
  AgentsAtPaths found;
  for (const std::string& path : paths) {
    const std::set<AgentKind> agents = agentsIn(foldersAround(Path(path), folders));
    found.hasPathWithoutAgent |= agents.empty();
    found.agents.insert(agents.begin(), agents.end());
  }
  return found;
}

std::vector<std::string> MacNowProjection::recentSessionIDs(std::vector<SessionTrace> traces, Date now) {
  std::erase_if(traces, [&](const SessionTrace& trace) {
    return trace.agent != AgentKind::claudeCode || trace.sessionID.empty() || !isOfLastDay(trace, now);
  });
  std::ranges::stable_sort(traces, std::greater(), &SessionTrace::lastSeen);
  std::vector<std::string> identifiers;
  for (const SessionTrace& trace : traces)
    if (std::ranges::find(identifiers, trace.sessionID) == identifiers.end())
      identifiers.push_back(trace.sessionID);
  return identifiers;
}
