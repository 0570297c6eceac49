#pragma once

#include <map>

#include "AgentSpaceNotice/Notice/AgentKind.h"
#include "TidewellUI/Animals/MacNowAnimal.h"
#include "views/Binding.h"

class ViewContext;

/// Which animal the user chose for each agent. A view that makes one is built anew whenever that changes.
class MacAgentAnimalStorage {
 public:
  explicit MacAgentAnimalStorage(ViewContext& context);

  Binding<MacNowAnimal> animal(AgentKind agent) const;
  std::map<AgentKind, MacNowAnimal> animalsByAgent() const;

 private:
  std::map<AgentKind, Binding<MacNowAnimal>> animals_;
};
