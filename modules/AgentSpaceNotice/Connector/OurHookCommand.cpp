/*
 * Builds the shell command of a hook entry and recognises one by building it again: parse takes
 * the path up to the next quote, then tries each agent until the rebuilt text equals the given one
 * exactly.
 */
#include "AgentSpaceNotice/Connector/OurHookCommand.h"

namespace {
constexpr std::string_view beforePath = "[ -x '";
constexpr std::string_view toolName = "tidewell-notice";
}  // namespace

std::string OurHookCommand::text() const {
  std::string text(beforePath);
  text.append(toolPath).append("' ] || exit 0; exec '").append(toolPath).append("' hook --agent ");
  return text.append(rawValue(agent));
}

std::optional<OurHookCommand> OurHookCommand::parse(std::string_view text) {
  if (!text.starts_with(beforePath)) return std::nullopt;
  const size_t length = text.substr(beforePath.size()).find('\'');
  if (length == std::string_view::npos) return std::nullopt;
  const std::string path(text.substr(beforePath.size(), length));
  if (!isToolPath(path)) return std::nullopt;

  for (const AgentKind agent : allCases<AgentKind>())
    if (OurHookCommand command{path, agent}; command.text() == text) return command;
  return std::nullopt;
}

bool OurHookCommand::isToolPath(std::string_view path) {
  // Without a slash, npos + 1 wraps to 0 and the whole path is compared.
  return path.substr(path.rfind('/') + 1) == toolName;
}
