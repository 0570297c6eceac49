#include "AgentSpaceNotice/Connector/AgentHookPlan.h"

namespace {

bool hasLineWith(std::string_view beginning, std::string_view text) {
  return text.starts_with(beginning) || text.contains("\n" + std::string(beginning));
}

}  // namespace

bool AgentHookPlan::writesFile() const {
  return originalContents ? newContents != *originalContents : action == Action::connect;
}

bool AgentHookPlan::hasAddedAndRemovedLines() const {
  return hasLineWith("+ ", changedText) && hasLineWith("- ", changedText);
}
