/*
 * Translates between the agents' own hook JSON and the common HookInvocation. For incoming calls,
 * the dialect supplies the key names, only those members and the working folder are read, and
 * input with an unusable event, session or folder is turned away before session and subagent are
 * told apart. The finished invocation later decides the shape of the answer in outputLine. The
 * check for Grok's compatibility runs reads the input by itself and needs no invocation.
 */
#include "AgentSpaceNotice/Hook/AgentAdapter.h"

#include "AgentSpaceNotice/Hook/InputTexts.h"
#include "foundation/Json.h"

namespace {

// Bytes.
constexpr size_t longestIdentifier = 256;
constexpr size_t longestFolder = 1024;

// The result points into `environment`, which must outlive it. An unset variable and an empty one
// look the same.
std::string_view variable(const EnvironmentVariables& environment, std::string_view name) {
  const auto found = environment.find(name);
  return found == environment.end() ? std::string_view() : found->second;
}

bool isAcceptableIdentifier(std::string_view text) {
  return !text.empty() && text.size() <= longestIdentifier;
}

/// The folder in the one spelling by which sessions are told apart: without "/" at its end.
std::optional<Path> folder(std::string_view path) {
  // The length is checked before the slashes go, so they count. "/work/app//" becomes "/work/app",
  // while "/" stays. A NUL is refused because system calls would end the path there.
  if (!path.starts_with('/') || path.size() > longestFolder || path.contains('\0')) return std::nullopt;
  while (path.size() > 1 && path.ends_with('/')) path.remove_suffix(1);
  return Path(std::string(path));
}

std::optional<Path> projectDirectory(AgentKind agent, const EnvironmentVariables& environment) {
  if (agent == AgentKind::claudeCode) return folder(variable(environment, "CLAUDE_PROJECT_DIR"));
  if (agent == AgentKind::grok) return folder(variable(environment, "GROK_WORKSPACE_ROOT"));
  return std::nullopt;
}

/// Under which keys an agent names things.
struct Dialect {
  std::string_view session, event;
  std::string_view subagent;  ///< Says that a subagent made the call.
};

Dialect dialect(AgentKind agent) {
  if (agent == AgentKind::antigravity) return {"conversationId", "hookEventName", "rootConversationId"};
  return {"session_id", "hook_event_name", agent == AgentKind::grok ? "agent_type" : "agent_id"};
}

// Every event that registrations lists for an agent has to be accepted here, or the tool would run
// for it and find no invocation.
bool sends(AgentKind agent, HookEvent event) {
  using enum HookEvent;
  if (agent == AgentKind::antigravity) return event == sessionStart || event == preInvocation;
  if (agent == AgentKind::grok) return event == postToolUse;
  return event != preInvocation;
}

/// Empty when there is no text under `key`.
std::string textUnder(std::string_view key, const InputTexts& texts) {
  const auto found = texts.find(key);
  // A missing member, one that is no text and an empty text all come out as "". For the subagent
  // key that means a call of the session itself; for the others it makes the input unusable.
  return found == texts.end() ? "" : found->second.value_or("");
}

}  // namespace

std::optional<HookInvocation> AgentAdapter::invocation(std::string_view input, AgentKind agent,
                                                       const EnvironmentVariables& environment) {
  const auto [sessionKey, eventKey, subagentKey] = dialect(agent);
  const auto texts = readInputTexts(input, {sessionKey, eventKey, subagentKey, "cwd"});
  if (!texts) return std::nullopt;
  const std::string session = textUnder(sessionKey, *texts), subagent = textUnder(subagentKey, *texts);
  const auto event = fromRawValue<HookEvent>(textUnder(eventKey, *texts));
  const auto cwd = folder(textUnder("cwd", *texts));
  if (!event || !sends(agent, *event) || !isAcceptableIdentifier(session) || !cwd) return std::nullopt;

  HookInvocation call = {.agent = agent,
                         .event = *event,
                         .sessionID = session,
                         .cwd = *cwd,
                         .projectDirectory = projectDirectory(agent, environment)};
  // A conversation of Antigravity's own is its own root.
  if (subagent.empty() || (agent == AgentKind::antigravity && subagent == session)) return call;

  call.isSubagentCall = true;
  switch (agent) {
    case AgentKind::claudeCode:
    case AgentKind::codex:
      if (isAcceptableIdentifier(subagent)) call.subagentID = subagent;
      return call;
    case AgentKind::antigravity:
      // The key names the session here, and the session's key the subagent.
      if (!isAcceptableIdentifier(subagent)) return std::nullopt;
      // With "c2" under conversationId and "c1" under rootConversationId, the session becomes "c1"
      // and the subagent "c2". Both were checked by now, the session's key before the switch.
      call.sessionID = subagent;
      call.subagentID = session;
      return call;
    case AgentKind::grok:
      // The value under agent_type only marks the call as a subagent's. The identifier under
      // session_id serves as both sessionID and subagentID.
      call.subagentID = session;
      return call;
  }
  return std::nullopt;
}

bool AgentAdapter::isGrokCompatibilityRun(AgentKind agent, std::string_view input,
                                          const EnvironmentVariables& environment) {
  if (agent != AgentKind::claudeCode && agent != AgentKind::codex) return false;
  // The variable alone is not enough: the input must have the key as well. The key counts even if
  // its value is no text.
  if (variable(environment, "GROK_HOOK_EVENT").empty()) return false;
  constexpr std::string_view grokKey = "hookEventName";
  const auto texts = readInputTexts(input, {grokKey});
  return texts && texts->contains(grokKey);
}

std::string AgentAdapter::outputLine(std::string_view text, const HookInvocation& invocation) {
  JsonObject output;
  if (invocation.agent == AgentKind::antigravity) {
    const JsonObject message = {{"systemMessage", text}};
    output["injectSteps"] = Json::Array{JsonObject{{"systemMessage", message}}};
  } else {
    // The event goes back under the name it came with, such as "PostToolUse", so the invocation
    // has to be the one made from this run's input.
    output["hookSpecificOutput"] =
        JsonObject{{"hookEventName", rawValue(invocation.event)}, {"additionalContext", text}};
  }
  return Json(std::move(output)).write().value() + "\n";
}
