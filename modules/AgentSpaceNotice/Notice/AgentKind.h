#pragma once

#include "foundation/Enumeration.h"

/// The AI coding agents that the notice tool serves. Their names stand on the tool's command line,
/// in hook commands and in the state file; every list of agents follows this order.
enum class AgentKind { claudeCode, codex, antigravity, grok };
constexpr auto enumNames(AgentKind) {
  return caseNames("claude-code", "codex", "antigravity", "grok");
}
