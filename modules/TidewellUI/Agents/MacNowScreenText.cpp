#include "TidewellUI/Agents/MacNowScreenText.h"

std::vector<MacNowScreenText::Shelf> MacNowScreenText::allShelves() const {
  std::vector<Shelf> all = shelves;
  if (unassigned) all.push_back(*unassigned);
  return all;
}

std::set<AgentKind> MacNowScreenText::agentsWithCards() const {
  std::set<AgentKind> agents;
  for (const Shelf& shelf : shelves)
    if (shelf.agent) agents.insert(*shelf.agent);
  return agents;
}
