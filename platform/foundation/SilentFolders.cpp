#include "foundation/SilentFolders.h"

#include <algorithm>
#include <condition_variable>
#include <filesystem>
#include <memory>
#include <mutex>
#include <system_error>
#include <thread>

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

/// All that was asked. A thread that gets no answer outlives whoever started it, so this never goes away.
struct Questions {
  struct Question {
    Path place;  ///< That from which there's no answer yet.
    bool isAnswered = false;
  };
  using Reference = std::shared_ptr<Question>;

  std::mutex mutex;
  std::condition_variable answered;
  std::vector<Reference> open;

  /// Goes the whole way, so that the innermost place is known that does answer.
  void ask(const Reference& question, const Path& path) {
    for (const Path& step : wayTo(path)) {
      {
        const std::lock_guard lock(mutex);
        question->place = step;
      }
      if (!FileStatus::followingLinks(step)) break;
    }
    // What it is may still be known from before; what it holds has to be asked.
    std::error_code ignored;
    std::filesystem::directory_iterator(path.bytes(), ignored);

    const std::lock_guard lock(mutex);
    question->isAnswered = true;
    std::erase(open, question);
    answered.notify_all();
  }
};

Questions& questions() {
  static auto& all = *new Questions;
  return all;
}

}  // namespace

bool doesAnswer(const Path& path, double patience) {
  if (isOnOrdinaryDisk(path)) return true;
  Questions& all = questions();
  std::unique_lock lock(all.mutex);
  const auto isWaitedFor = [&](const Questions::Reference& question) { return question->place.holds(path); };
  if (std::ranges::any_of(all.open, isWaitedFor)) return false;

  const auto question = std::make_shared<Questions::Question>();
  try {
    std::thread([&all, question, path] { all.ask(question, path); }).detach();
  } catch (const std::system_error&) {
    return true;  // The machine has no more threads to give, so whoever asks has to wait himself.
  }
  const std::chrono::duration<double> time(patience);
  if (all.answered.wait_for(lock, time, [&] { return question->isAnswered; })) return true;
  all.open.push_back(question);
  return false;
}

std::vector<Path> silentFolders() {
  Questions& all = questions();
  const std::lock_guard lock(all.mutex);
  std::vector<Path> places;
  for (const auto& question : all.open) places.push_back(question->place);
  return places;
}
