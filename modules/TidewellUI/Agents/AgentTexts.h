#pragma once

#include <string>
#include <vector>

#include "AgentSpaceNotice/Notice/AgentKind.h"
#include "TidewellUI/Agents/MacNowNoticeSummary.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// The same in every language.
std::string displayName(AgentKind agent);

/// Why there is no last notice to tell of; nothing when there is one.
std::optional<std::string> missingNoticeText(const MacNowNoticeSummary& summary, const TidewellCopy& copy);

/// What is worth knowing before one connects this agent.
std::vector<std::string> agentNotes(AgentKind agent, const TidewellCopy& copy);
