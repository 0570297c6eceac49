#pragma once

#include <optional>
#include <string>

#include "AgentSpaceNotice/Hook/HookEvent.h"
#include "AgentSpaceNotice/Notice/AgentKind.h"
#include "foundation/Path.h"

/// What one run of the hook was told, in the same form for every agent.
struct HookInvocation {
  AgentKind agent = {};
  HookEvent event = {};
  /// The session that the call belongs to, also when one of its subagents made it.
  std::string sessionID;
  /// The working folder as the agent names it; links in it are not followed.
  Path cwd;
  /// The project folder, from agents that name one.
  std::optional<Path> projectDirectory = {};
  bool isSubagentCall = false;
  /// Which subagent it was. One with an unusable name stays unknown.
  std::optional<std::string> subagentID = {};

  bool operator==(const HookInvocation&) const = default;
};
