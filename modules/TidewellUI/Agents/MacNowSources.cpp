#include "TidewellUI/Agents/MacNowSources.h"

#include <algorithm>
#include <iterator>

#include "AutoClean/DerivedDataFinder.h"
#include "AutoClean/WorkspaceBuildOutputFinder.h"
#include "TidewellUI/Agents/MacNowProjection.h"
#include "foundation/CurrentProcess.h"
#include "foundation/HostFolders.h"

namespace {

std::set<std::string> pathsOf(const std::vector<MacNowWorkingFolder>& folders) {
  std::set<std::string> paths;
  for (const MacNowWorkingFolder& folder : folders) paths.insert(folder.path.bytes());
  return paths;
}

/// Who worked in the very folders that were searched. Around them there may be more.
std::set<AgentKind> agentsIn(const std::set<std::string>& searched,
                             const std::vector<MacNowWorkingFolder>& folders) {
  std::set<AgentKind> agents;
  for (const MacNowWorkingFolder& folder : folders)
    if (searched.contains(folder.path.bytes()))
      for (const auto& [agent, seen] : folder.agentLastSeen) agents.insert(agent);
  return agents;
}

}  // namespace

MacNowSources MacNowSources::live() {
  return {.autoClean = AutoCleanStore::applicationSupport(),
          .surveyBuildOutputs =
              [](const std::vector<Path>& folders) { return WorkspaceBuildOutputFinder().survey(folders); },
          .sessionTemp = {.userID = CurrentProcess::userId(), .now = steadyClock()}};
}

MeasuredPiles MacNowSources::measure(const NoticeState& remembered,
                                     const std::set<AgentKind>& agentsWithCards, Date now) const {
  const auto state = autoClean ? autoClean->loadState() : std::nullopt;
  std::vector<MacNowWorkingFolder> folders = MacNowProjection::workingFolders(
      remembered, state ? state->workingFolders : std::vector<KnownWorkingFolder>(), now);
  const auto kept = folders.begin() + std::min<std::ptrdiff_t>(folderLimit, std::ssize(folders));
  const std::vector<MacNowWorkingFolder> leftOut(kept, folders.end());
  folders.erase(kept, folders.end());

  std::vector<Path> places;
  for (const MacNowWorkingFolder& folder : folders) places.push_back(folder.path);
  const BuildOutputSurvey survey = surveyBuildOutputs(places);

  auto found = MacNowProjection::distribute(survey.piles, folders, agentsWithCards);
  const auto projectsOfXcode = DerivedDataFinder::projects();
  for (const Path& project : projectsOfXcode.value_or(std::set<Path>()))
    if (auto pile = StoragePile::of(StoragePile::Kind::derivedData, project))
      found.unassigned.push_back(*std::move(pile));
  std::ranges::move(scratchFolders(remembered.traces, now),
                    std::back_inserter(found.byAgent[AgentKind::claudeCode]));

  const auto cutShort = MacNowProjection::agentsAt(survey.incompleteFolders, folders);
  const auto unseen = MacNowProjection::agentsAt(pathsOf(leftOut), leftOut);
  const std::set<AgentKind> searched = agentsIn(survey.surveyedFolders, folders);
  MeasuredPiles measured = {.unassigned = MacNowPileList::of(std::move(found.unassigned)),
                            .isUnassignedIncomplete = cutShort.hasPathWithoutAgent
                                                      || unseen.hasPathWithoutAgent || !projectsOfXcode,
                            .isFolderListTruncated = !leftOut.empty()};
  for (const AgentKind agent : allCases<AgentKind>())
    measured.byAgent[agent] = {
        .piles = MacNowPileList::of(std::move(found.byAgent[agent]), found.sharedWith,
                                    std::move(found.handedOffTo[agent])),
        .hasSearchedFolders = searched.contains(agent),
        .isSearchIncomplete = cutShort.agents.contains(agent) || unseen.agents.contains(agent)};
  return measured;
}

std::vector<StoragePile> MacNowSources::scratchFolders(const std::vector<SessionTrace>& traces,
                                                       Date now) const {
  constexpr double secondsForEach = 2;
  const Path home = HostFolders().home();
  std::vector<StoragePile> piles;
  for (const std::string& session : MacNowProjection::recentSessionIDs(traces, now)) {
    const SessionTempSearch search = sessionTemp.search(session, home, sessionTemp.now() + secondsForEach);
    for (const SessionTempEntry& entry : search.entries)
      piles.push_back({StoragePile::Kind::sessionTemp, entry.path,
                       entry.isLowerBound ? PileSize::atLeast(entry.bytes) : PileSize::exact(entry.bytes),
                       entry.lastWritten});
  }
  return piles;
}
