#include "AgentSpaceNotice/Connector/AgentHookTarget.h"

namespace {

struct Place {
  std::string_view configDirectory, settingsFile;
};

Place placeOf(AgentKind agent) {
  switch (agent) {
    case AgentKind::claudeCode:
      return {".claude", "settings.json"};
    case AgentKind::codex:
      return {".codex", "hooks.json"};
    case AgentKind::antigravity:
      return {".gemini/config", "hooks.json"};
    case AgentKind::grok:
      return {".grok", "hooks/pebblo-notice.json"};
  }
  return {};
}

}  // namespace

AgentHookTarget::AgentHookTarget(AgentKind kind, const Path& home)
    : agent(kind),
      configDirectory(home / placeOf(kind).configDirectory),
      settingsFile(configDirectory / placeOf(kind).settingsFile) {}
