#pragma once

#include <string>
#include <vector>

#include "AgentSpaceNotice/Notice/AgentKind.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// The same in every language.
std::string displayName(AgentKind agent);

/// What is worth knowing before one connects this agent.
std::vector<std::string> agentNotes(AgentKind agent, const TidewellCopy& copy);
