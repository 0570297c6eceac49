/*
 * Runs the commands hook and status. main gathers arguments, input and environment, passes them to
 * run, and writes out the result. Trouble in a hook run stays quiet: wrong arguments or an
 * unusable state folder give empty output, and an exception ends in exit status 0. The status
 * command falls back to a substitute folder instead, and other arguments get the usage text.
 */
#include "AgentSpaceNotice/Hook/NoticeCommandLine.h"

#include <algorithm>
#include <optional>

#include "AgentSpaceNotice/Hook/NoticeTool.h"
#include "foundation/ChildProcess.h"
#include "foundation/CurrentProcess.h"
#include "foundation/Files.h"
#include "foundation/SilentFolders.h"

namespace {

constexpr std::string_view usage =
    "usage: tidewell-notice hook --agent <claude-code|codex|antigravity|grok> | tidewell-notice status\n";
constexpr int usageError = 64;

constexpr size_t longestInput = 16 << 20;
constexpr double inputTime = 1;

bool isHook(std::span<const std::string> arguments) {
  return !arguments.empty() && arguments[0] == "hook";
}

/// The state folder that the user chose, else the one that the app uses too.
std::optional<NoticeStorage> storage(const EnvironmentVariables& environment) {
  const auto chosen = environment.find("TIDEWELL_NOTICE_DIR");
  if (chosen != environment.end() && !chosen->second.empty()) {
    // A relative folder would depend on where the agent starts the tool. It is refused and not
    // replaced by the default, while an empty variable counts as unset.
    if (!chosen->second.starts_with('/')) return std::nullopt;
    return NoticeStorage{.directory = Path(chosen->second)};
  }
  const auto directory = NoticeStorage::defaultDirectory();
  if (!directory) return std::nullopt;
  // Only the default folder gets this flag; for a chosen one the field keeps its own default.
  return NoticeStorage{.directory = *directory, .replacesUnreadableState = true};
}

std::string runHook(std::span<const std::string> arguments, std::string_view input,
                    const EnvironmentVariables& environment) {
  if (arguments.size() != 3 || arguments[1] != "--agent") return "";
  const auto agent = fromRawValue<AgentKind>(arguments[2]);
  const auto state = storage(environment);
  return agent && state ? NoticeTool::live(*state).runHook(input, *agent, environment) : "";
}

EnvironmentVariables environmentVariables() {
  EnvironmentVariables environment;
  for (const std::string& variable : currentEnvironment()) {
    // Split at the first "=", so "A=b=c" gives the name "A" and the value "b=c". If a name occurs
    // twice, emplace keeps the first value.
    const size_t nameEnd = variable.find('=');
    if (nameEnd != variable.npos)
      environment.emplace(variable.substr(0, nameEnd), variable.substr(nameEnd + 1));
  }
  return environment;
}

}  // namespace

NoticeCommandLine::Result NoticeCommandLine::run(std::span<const std::string> arguments,
                                                 std::string_view input,
                                                 const EnvironmentVariables& environment) {
  if (isHook(arguments)) return {.output = runHook(arguments, input, environment)};
  if (arguments.size() != 1 || arguments[0] != "status")
    return {.errors = std::string(usage), .status = usageError};
  // Without a state folder the default settings hold.
  const auto state = storage(environment).value_or(NoticeStorage{.directory = Path("/var/empty")});
  // The folder may be gone; its volume still answers.
  const Path workingFolder = files::realPath(Path(".")).value_or(Path("."));
  return {.output = NoticeTool::live(state).statusReport(workingFolder) + "\n"};
}

int NoticeCommandLine::main(std::span<const char* const> arguments) {
  // Has to come before any output: by default, writing to a closed pipe ends a POSIX process with
  // a signal.
  CurrentProcess::surviveFailedWrites();
  // Drops the program name; the minimum keeps the start within bounds when there are no arguments
  // at all. Built outside the try block because the handler needs it too.
  const std::vector<std::string> texts(arguments.begin() + std::min<size_t>(arguments.size(), 1),
                                       arguments.end());
  try {
    // Only a hook run reads input, so status doesn't wait for any.
    const std::string input = isHook(texts) ? CurrentProcess::readInput(longestInput, inputTime) : "";
    const Result result = run(texts, input, environmentVariables());
    CurrentProcess::writeOutput(result.output);
    CurrentProcess::writeErrors(result.errors);
    stopAsking();
    return result.status;
  } catch (...) {
    // A hook that fails still reports success to its agent, while a failed status run returns 1.
    return isHook(texts) ? 0 : 1;
  }
}
