#pragma once

#include <fmt/format.h>
#include <string>

#include "AgentSpaceNotice/Hook/HookRegistration.h"
#include "foundation/Path.h"

/// What each agent really writes for a command that its shell has run, or for another event.
inline std::string hookInput(AgentKind agent, HookEvent event, std::string_view session, const Path& folder) {
  const std::string_view name = rawValue(event);
  switch (agent) {
    case AgentKind::claudeCode:
      return fmt::format(
          R"({{"session_id":"{0}","transcript_path":"/home/ann/.claude/projects/x/{0}.jsonl","cwd":"{1}",)"
          R"("permission_mode":"default","hook_event_name":"{2}","tool_name":"Bash","tool_input":{{"command":"make",)"
          R"("description":"Build"}},"tool_response":{{"stdout":"[\ud83d \u001b[32mok","stderr":"","interrupted":false}},)"
          R"("tool_use_id":"toolu_01"}})",
          session, folder.bytes(), name);
    case AgentKind::codex:
      return fmt::format(
          R"({{"session_id":"{}","turn_id":"7","transcript_path":null,"cwd":"{}","hook_event_name":"{}",)"
          R"("model":"gpt","permission_mode":"default","tool_name":"Bash","tool_response":"ok"}})",
          session, folder.bytes(), name);
    case AgentKind::antigravity:
      return fmt::format(
          R"({{"conversationId":"{}","hookEventName":"{}","cwd":"{}","workspacePaths":["/a"],"stepIdx":4}})",
          session, name, folder.bytes());
    case AgentKind::grok:
      return fmt::format(
          R"({{"hookEventName":"post_tool_use","hook_event_name":"{}","session_id":"{}","cwd":"{}","toolName":"Bash"}})",
          name, session, folder.bytes());
  }
  return "";
}
