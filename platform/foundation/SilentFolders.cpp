#include "foundation/SilentFolders.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <mutex>
#include <poll.h>
#include <string_view>
#include <unistd.h>

#include "foundation/ChildProcess.h"
#include "foundation/FileStatus.h"
#include "foundation/Volume.h"

namespace {

/// All places on the way to `path` and itself, from "/" on.
std::vector<Path> wayTo(const Path& path) {
  std::vector<Path> way;
  for (const std::string_view name : path.components())
    way.push_back(way.empty() ? Path(std::string(name)) : way.back() / name);
  return way;
}

/// Nearly every folder is. Where a link leads can't be known without asking.
bool isOnOrdinaryDisk(const Path& path) {
  for (const Path& step : wayTo(path)) {
    if (mayNeverAnswer(step)) return false;
    const auto status = FileStatus::of(step);
    if (!status) return true;
    if (status->isLink()) return false;
  }
  return true;
}

/// Says with a line of each place on the way that it has answered, and in the end that all have. What a
/// folder is may still be known from before, so the last question is for a name that nobody can have asked
/// for.
constexpr std::string_view script =
    R"(for place do test -e "$place" || break; echo; done; test -e "$place/pebblo-asks-$$"; echo .)";

/// One place that was asked for, in a process of its own: who waits for a silent server can't be ended, and
/// keeps all that it holds, be it memory, an open file or a name on the bus. A shell holds next to nothing
/// and starts fast, which counts where the whole home folder lies on another machine.
class Question {
 public:
  /// Nothing when the machine has no more processes to give.
  static std::optional<Question> about(const Path& path) {
    std::vector<Path> way = wayTo(path);
    ChildProcess shell = {.program = Path("/bin/sh"),
                          .arguments = {"-c", std::string(script), "sh"},
                          .environment = std::vector<std::string>(),
                          .folder = Path("/")};
    for (const Path& place : way) shell.arguments.push_back(place.bytes());
    auto process = shell.start();
    if (!process) return std::nullopt;
    return Question(std::move(way), *std::move(process));
  }

  /// Waits for that many seconds at most. One whose process was killed has no answer.
  bool isAnsweredWithin(double seconds) {
    using Clock = std::chrono::steady_clock;
    const auto deadline = Clock::now() + std::chrono::duration<double>(seconds);
    while (isOpen()) {
      const std::chrono::duration<double, std::milli> left = deadline - Clock::now();
      pollfd output = {process_.output.get(), POLLIN, 0};
      const int ready = poll(&output, 1, static_cast<int>(std::ceil(std::max(left.count(), 0.0))));
      if (ready == 0) return false;
      if (ready > 0) listen();
    }
    return isAnswered_;
  }

  bool isOpen() const { return process_.output.isOpen(); }
  /// That from which there's no answer yet.
  const Path& place() const { return way_[std::min(answers_, way_.size() - 1)]; }

 private:
  Question(std::vector<Path> way, ChildProcess::Started process)
      : way_(std::move(way)), process_(std::move(process)) {}

  void listen() {
    std::array<char, 256> text;
    const ssize_t size = read(process_.output.get(), text.data(), text.size());
    if (size < 0 && errno == EINTR) return;
    for (const char sign : std::string_view(text.data(), static_cast<size_t>(std::max<ssize_t>(size, 0)))) {
      if (sign == '.') isAnswered_ = true;
      if (sign == '\n') ++answers_;
    }
    if (size > 0) return;
    process_.output.close();
    process_.reap();
  }

  std::vector<Path> way_;
  ChildProcess::Started process_;
  size_t answers_ = 0;
  bool isAnswered_ = false;
};

/// Those that took too long. Never destroyed: threads may still ask when the program ends.
struct Silence {
  std::mutex mutex;
  std::vector<Question> questions;

  void forgetAnswered() {
    std::erase_if(questions, [](Question& question) { return question.isAnsweredWithin(0); });
  }
};

Silence& silence() {
  static auto& all = *new Silence;
  return all;
}

}  // namespace

bool doesAnswer(const Path& path, double patience) {
  if (isOnOrdinaryDisk(path)) return true;
  Silence& silent = silence();
  {
    const std::lock_guard lock(silent.mutex);
    silent.forgetAnswered();
    const auto concernsIt = [&](const Question& question) { return question.place().holds(path); };
    // A question whose process was killed is put anew.
    std::erase_if(silent.questions,
                  [&](const auto& question) { return !question.isOpen() && concernsIt(question); });
    if (std::ranges::any_of(silent.questions, concernsIt)) return false;
  }
  auto question = Question::about(path);
  if (!question) return true;  // Whoever asks has to wait himself.
  if (question->isAnsweredWithin(patience)) return true;
  const std::lock_guard lock(silent.mutex);
  silent.questions.push_back(*std::move(question));
  return false;
}

std::vector<Path> silentFolders() {
  Silence& silent = silence();
  const std::lock_guard lock(silent.mutex);
  silent.forgetAnswered();
  std::vector<Path> places;
  for (const Question& question : silent.questions) places.push_back(question.place());
  return places;
}
