#include "AgentSpaceNotice/Hook/NoticeCommandLine.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cmath>
#include <csignal>
#include <optional>
#include <poll.h>
#include <unistd.h>

#include "AgentSpaceNotice/Hook/NoticeTool.h"
#include "foundation/ChildProcess.h"
#include "foundation/Files.h"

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
std::optional<NoticeStorage> storage(const Environment& environment) {
  const auto chosen = environment.find("TIDEWELL_NOTICE_DIR");
  if (chosen != environment.end() && !chosen->second.empty()) {
    if (!chosen->second.starts_with('/')) return std::nullopt;
    return NoticeStorage{.directory = Path(chosen->second)};
  }
  const auto directory = NoticeStorage::defaultDirectory();
  if (!directory) return std::nullopt;
  return NoticeStorage{.directory = *directory, .replacesUnreadableState = true};
}

std::string runHook(std::span<const std::string> arguments, std::string_view input,
                    const Environment& environment) {
  if (arguments.size() != 3 || arguments[1] != "--agent") return "";
  const auto agent = fromRawValue<AgentKind>(arguments[2]);
  const auto state = storage(environment);
  return agent && state ? NoticeTool::live(*state).runHook(input, *agent, environment) : "";
}

Environment processEnvironment() {
  Environment environment;
  for (const std::string& variable : currentEnvironment()) {
    const size_t nameEnd = variable.find('=');
    if (nameEnd != variable.npos)
      environment.emplace(variable.substr(0, nameEnd), variable.substr(nameEnd + 1));
  }
  return environment;
}

/// What can't be written is dropped: there is nobody to tell.
void write(std::string_view text, int descriptor) {
  while (!text.empty()) {
    const ssize_t count = ::write(descriptor, text.data(), text.size());
    if (count < 0 && errno != EINTR) return;
    if (count > 0) text.remove_prefix(static_cast<size_t>(count));
  }
}

}  // namespace

NoticeCommandLine::Result NoticeCommandLine::run(std::span<const std::string> arguments,
                                                 std::string_view input, const Environment& environment) {
  if (isHook(arguments)) return {.output = runHook(arguments, input, environment)};
  if (arguments.size() != 1 || arguments[0] != "status")
    return {.errors = std::string(usage), .status = usageError};
  // Without a state folder the default settings hold.
  const auto state = storage(environment).value_or(NoticeStorage{.directory = Path("/var/empty")});
  // The folder may be gone; its volume still answers.
  const Path workingFolder = files::realPath(Path(".")).value_or(Path("."));
  return {.output = NoticeTool::live(state).statusReport(workingFolder) + "\n"};
}

std::string NoticeCommandLine::readInput(int descriptor, size_t maximumSize, double seconds) {
  using Clock = std::chrono::steady_clock;
  const auto deadline = Clock::now() + std::chrono::duration<double>(seconds);
  std::string input;
  if (isatty(descriptor)) return input;
  std::vector<char> buffer(64 * 1024);
  while (true) {
    const std::chrono::duration<double, std::milli> left = deadline - Clock::now();
    if (left.count() <= 0) return "";
    pollfd readable = {descriptor, POLLIN, 0};
    // A pipe whose other end is closed reports just that, and still has an end to be read.
    const int ready = poll(&readable, 1, static_cast<int>(std::ceil(left.count())));
    if (ready < 0 && errno == EINTR) continue;
    if (ready <= 0) return "";
    const ssize_t count = read(descriptor, buffer.data(), buffer.size());
    if (count == 0) return input;
    if (count < 0 && errno != EINTR && errno != EAGAIN) return "";
    if (count > 0) input.append(buffer.data(), static_cast<size_t>(count));
    if (input.size() > maximumSize) return "";
  }
}

int NoticeCommandLine::main(std::span<const char* const> arguments) {
  // A reader that has gone, or a limit to the size of files, must not end a hook with an error.
  signal(SIGPIPE, SIG_IGN);
  signal(SIGXFSZ, SIG_IGN);
  const std::vector<std::string> texts(arguments.begin() + std::min<size_t>(arguments.size(), 1),
                                       arguments.end());
  try {
    const std::string input = isHook(texts) ? readInput(STDIN_FILENO, longestInput, inputTime) : "";
    const Result result = run(texts, input, processEnvironment());
    write(result.output, STDOUT_FILENO);
    write(result.errors, STDERR_FILENO);
    return result.status;
  } catch (...) {
    return isHook(texts) ? 0 : 1;
  }
}
