/*
 * Lists for each agent the events at which the tool is to run, with a tool-name filter for the
 * tool events, and gives the status text for the agent that has one.
 */
#include "AgentSpaceNotice/Hook/HookRegistration.h"

std::vector<HookRegistration> AgentAdapter::registrations(AgentKind agent) {
  using enum HookEvent;
  switch (agent) {
    case AgentKind::claudeCode:
      return {{sessionStart}, {userPromptSubmit}, {postToolUse, "Bash|Agent"}, {postToolUseFailure, "Bash"}};
    case AgentKind::codex:
      // The anchors leave only Bash, wait_agent and collaborationwait_agent.
      return {{sessionStart}, {userPromptSubmit}, {postToolUse, "^(Bash|(collaboration)?wait_agent)$"}};
    case AgentKind::antigravity:
      return {{sessionStart}, {preInvocation}};
    case AgentKind::grok:
      return {{postToolUse, "Bash"}};
  }
  return {};
}

std::optional<std::string> AgentAdapter::statusMessage(AgentKind agent) {
  if (agent != AgentKind::codex) return std::nullopt;
  return "Pebblo: checking free disk space";
}
