#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "AgentSpaceNotice/Hook/HookInvocation.h"

/// The variables of a process by name.
using EnvironmentVariables = std::map<std::string, std::string, std::less<>>;

/// The agents' dialects: what each of them writes to its hooks, and what it reads from them.
namespace AgentAdapter {

/// Understands what `agent` wrote to standard input. Nothing when it is no call of that agent.
std::optional<HookInvocation> invocation(std::string_view input, AgentKind agent,
                                         const EnvironmentVariables& environment);

/// Grok also runs the hooks that are meant for Claude Code and Codex, in its own dialect. Such a run gets no
/// answer: Grok has a hook of its own.
bool isGrokCompatibilityRun(AgentKind agent, std::string_view input, const EnvironmentVariables& environment);

/// The line that hands `text` to the agent, line break included.
std::string outputLine(std::string_view text, const HookInvocation& invocation);

}  // namespace AgentAdapter
