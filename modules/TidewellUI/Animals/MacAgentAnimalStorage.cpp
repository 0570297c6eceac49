#include "TidewellUI/Animals/MacAgentAnimalStorage.h"

#include "TidewellUI/Design/StoredChoice.h"

namespace {

/// The key of the setting, and the animal until the user chooses one.
std::pair<std::string_view, MacNowAnimal> settingOf(AgentKind agent) {
  switch (agent) {
    case AgentKind::claudeCode:
      return {"tidewell.agentAnimal.claude-code", MacNowAnimal::cat};
    case AgentKind::codex:
      return {"tidewell.agentAnimal.codex", MacNowAnimal::dog};
    case AgentKind::antigravity:
      return {"tidewell.agentAnimal.antigravity", MacNowAnimal::rabbit};
    case AgentKind::grok:
      return {"tidewell.agentAnimal.grok", MacNowAnimal::penguin};
  }
  return {};
}

}  // namespace

MacAgentAnimalStorage::MacAgentAnimalStorage(ViewContext& context) {
  for (const AgentKind agent : allCases<AgentKind>()) {
    const auto [key, usual] = settingOf(agent);
    animals_.emplace(agent, storedChoice(context, key, usual));
  }
}

Binding<MacNowAnimal> MacAgentAnimalStorage::animal(AgentKind agent) const {
  return animals_.at(agent);
}

std::map<AgentKind, MacNowAnimal> MacAgentAnimalStorage::animalsByAgent() const {
  std::map<AgentKind, MacNowAnimal> chosen;
  for (const auto& [agent, animal] : animals_) chosen.emplace(agent, animal.get());
  return chosen;
}
