#include "foundation/SilentFolders.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <climits>
#include <cmath>
#include <cstdlib>
#include <fcntl.h>
#include <memory>
#include <mutex>
#include <optional>
#include <poll.h>
#include <set>
#include <string_view>
#include <unistd.h>

#include "foundation/ChildProcess.h"
#include "foundation/Descriptor.h"
#include "foundation/HostFolders.h"
#include "foundation/MainQueue.h"
#include "foundation/Volume.h"

namespace {

using Clock = std::chrono::steady_clock;

constexpr double usualPatience = 4;
/// Of people who read what they wait for: a network disk that sleeps needs 8 s.
constexpr double patienceOfReaders = 10;
/// While another disk is silent: those of one server go together, and each would cost the usual patience.
constexpr double patienceBesideSilence = 1;
/// Of somebody before a window that doesn't move.
constexpr double patienceOfWindows = 0.05;

/// Says that the disk has answered. What its folder is may still be known from before, so it's asked for a
/// name that nobody can have asked for.
constexpr std::string_view script = R"(test -e "$0/pebblo-asks-$$"; echo .)";

/// One disk that was asked for, in a process of its own: who waits for a silent server can't be ended, and
/// keeps all that it holds, be it memory, an open file or a name on the bus. A shell holds next to nothing
/// and starts fast.
class Question {
 public:
  /// `mount` is what `doubtfulMountAt(place)` says. Nothing when the machine has no more processes to give.
  static std::shared_ptr<Question> about(const Path& place, const std::string& mount, double patience) {
    const ChildProcess shell = {.program = Path("/bin/sh"),
                                .arguments = {"-c", std::string(script), place.bytes()},
                                .environment = std::vector<std::string>(),
                                .folder = Path("/")};
    auto process = shell.start();
    if (!process) return nullptr;
    fcntl(process->output.get(), F_SETFL, O_NONBLOCK);  // Several may listen.
    return std::make_shared<Question>(place, mount, *std::move(process), patience);
  }
  Question(Path place, std::string mount, ChildProcess::Started process, double patience)
      : mount(std::move(mount)),
        place_(std::move(place)),
        process_(std::move(process)),
        patience_(patience) {}
  ~Question() {
    if (isAnswered_ && !isOver_) process_.reap();  // It's about to end.
  }

  /// Somebody with more patience can join those who wait, but not begin anew after they gave up.
  void allow(double patience) {
    if (!isInVain()) patience_ = std::max(patience_.load(), patience);
  }

  /// Waits until it's that many seconds old at most, and no longer than it may take. One whose process was
  /// killed has no answer.
  bool isAnsweredWithin(double seconds) {
    const double end = std::min(seconds, patience_.load());
    while (true) {
      {
        const std::lock_guard lock(mutex_);
        if (isOver_) return isAnswered_;
      }
      const double milliseconds = std::max(end - age(), 0.0) * 1000;
      pollfd output = {process_.output.get(), POLLIN, 0};
      const int ready = poll(&output, 1, static_cast<int>(std::ceil(milliseconds)));
      const std::lock_guard lock(mutex_);
      if (ready > 0) listen();
      if (ready == 0) return isAnswered_;
    }
  }

  const std::string mount;
  std::set<Path> names;  ///< By which it was asked for. Belongs to `Questions`.
  /// An answer holds for a second: whoever works on a thousand things asks before each of them.
  bool isStillGood() {
    if (isAnsweredWithin(0)) return age() < 1;
    const std::lock_guard lock(mutex_);
    return !isOver_;
  }
  /// Nobody waits any more for what was let go, and maybe mounted anew.
  bool isInVain() { return !isAnsweredWithin(0) && age() >= patience_ && doubtfulMountAt(place_) == mount; }
  void end() {
    const std::lock_guard lock(mutex_);
    if (!isOver_) process_.kill();
  }

 private:
  /// Seconds since it was asked.
  double age() const { return std::chrono::duration<double>(Clock::now() - start_).count(); }

  void listen() {
    std::array<char, 16> text;
    const ssize_t size = read(process_.output.get(), text.data(), text.size());
    if (size > 0) isAnswered_ = true;
    if (size != 0 || isOver_) return;
    isOver_ = true;
    process_.reap();
  }

  const Path place_;
  const ChildProcess::Started process_;  ///< Its output stays open: others may be listening.
  std::atomic<double> patience_;
  const Clock::time_point start_ = Clock::now();
  std::mutex mutex_;
  bool isAnswered_ = false;
  bool isOver_ = false;
};

/// Never destroyed: threads may still ask when the program ends.
struct Questions {
  std::mutex mutex;
  std::vector<std::shared_ptr<Question>> all;

  bool isJustAnswered(const std::string& mount) {
    const std::lock_guard lock(mutex);
    const auto same = find(mount);
    return same && same->isStillGood() && same->isAnsweredWithin(0);
  }

  /// The one that is asked already, or has just been answered, else a new one.
  std::shared_ptr<Question> about(const Path& place, const std::string& mount, const Path& name,
                                  double patience) {
    const std::lock_guard lock(mutex);
    std::erase_if(all, [](const auto& question) { return !question->isStillGood(); });
    if (std::ranges::any_of(all, [](const auto& question) { return question->isInVain(); }))
      patience = std::min(patience, patienceBesideSilence);
    if (const auto same = find(mount)) {
      same->allow(patience);
      same->names.insert(name);
      return same;
    }
    const auto question = Question::about(place, mount, patience);
    if (!question) return nullptr;
    question->names.insert(name);
    all.push_back(question);
    return question;
  }

 private:
  std::shared_ptr<Question> find(const std::string& mount) const {
    const auto found = std::ranges::find(all, mount, [](const auto& question) { return question->mount; });
    return found == all.end() ? nullptr : *found;
  }
};

Questions& questions() {
  static auto& all = *new Questions;
  return all;
}

/// Whether the disk at `place` holds the home, or what this program and the desktop keep there.
bool isOwnDisk(const Path& place) {
  static const auto& own = *new std::vector<Path>([] {
    std::vector<Path> places;
    for (const char* each : {".", ".config", ".local/share"}) {
      std::array<char, PATH_MAX> real;
      if (realpath((HostFolders::namedHome() / each).c_str(), real.data())) places.emplace_back(real.data());
    }
    return places;
  }());
  return std::ranges::any_of(own, [&](const Path& each) { return place.holds(each); });
}

thread_local const WaitingNews::Listener* listener = nullptr;

/// What people call the place is `name`: they may know it by a link.
bool isDiskSilent(const Path& place, const Path& name, double patience) {
  const auto mount = doubtfulMountAt(place);
  if (!mount || isOwnDisk(place)) return false;
  const auto question = questions().about(place, *mount, name, patience);
  if (!question) return false;  // Whoever asks has to wait himself.
  if (question->isAnsweredWithin(patienceOfWindows)) return false;
  if (MainQueue::holdsWindow() || question->isInVain()) return true;
  if (listener) (*listener)(name);
  const bool isAnswered = question->isAnsweredWithin(patience);
  if (listener) (*listener)(std::nullopt);
  return !isAnswered;
}

/// Whether `path` lies where everything answers. So does nearly every one, and each is asked about.
bool isSureToAnswer(const Path& path, LastLink last) {
  if (!path.isAbsolute() || path.bytes().contains("/..")) return false;
  for (const Path& place : doubtfulMountPoints(path)) {
    const auto mount = doubtfulMountAt(place);
    if (mount && !isOwnDisk(place) && !questions().isJustAnswered(*mount)) return false;
  }
  // Without links it lies where its names say.
  const Descriptor way = Descriptor::withoutLinks(last == LastLink::itself ? path.parent() : path, O_PATH);
  return way || errno == ENOENT || errno == ENOTDIR || errno == EACCES;
}

/// Where the link at `place` leads; nothing when there's none.
std::optional<Path> linkAt(const Path& place) {
  std::array<char, PATH_MAX> target;
  const ssize_t size = readlink(place.c_str(), target.data(), target.size());
  if (size <= 0) return std::nullopt;
  return Path(std::string(target.data(), static_cast<size_t>(size)));
}

/// Goes the way to `path` as the system would, and sets foot on no disk that doesn't answer.
bool isWayFree(const Path& path, LastLink last, std::optional<double> limit = {}) {
  if (isSureToAnswer(path, last)) return true;
  const double patience = limit.value_or(listener ? patienceOfReaders : usualPatience);
  std::vector<std::string> ahead;
  const auto add = [&](const Path& way) {
    const auto names = way.components();
    ahead.insert(ahead.end(), names.rbegin(), names.rend());
  };
  add(path);
  size_t namesLeft = ahead.size();
  Path place("/"), way;
  if (!path.isAbsolute()) add(Path("/proc/self/cwd"));
  for (int links = 0; !ahead.empty();) {
    const std::string name = std::move(ahead.back());
    ahead.pop_back();
    if (ahead.size() < namesLeft) {  // Not one of a link's.
      namesLeft = ahead.size();
      way = way / name;
    }
    if (name == "/") place = Path(name);
    if (name == "..") place = place.parent();
    if (name == "/" || name == "." || name == "..") continue;
    const Path next = place / name;
    if (isDiskSilent(next, way, patience)) return false;
    if (ahead.empty() && last == LastLink::itself) return true;
    const auto target = linkAt(next);
    constexpr int mostLinks = 40;  // The system takes no more.
    if (target && ++links > mostLinks) return true;
    if (target) {
      add(*target);
    } else {
      place = next;
    }
  }
  return true;
}

}  // namespace

bool doesAnswer(const Path& path, std::optional<double> patience) {
  if (!isWayFree(path, LastLink::followed, patience)) return false;
  if (access(path.c_str(), F_OK) == 0) return true;
  // One whose program has crashed, or whose disk was pulled out, fails at once and says nothing of what lies
  // there.
  const int meaning = FileError::last().meaning();
  return meaning != EHOSTDOWN && meaning != ENOTCONN && meaning != EIO;
}

WaitingNews::WaitingNews(Listener tell) : tell_(std::move(tell)) {
  listener = &tell_;
}
WaitingNews::~WaitingNews() {
  listener = nullptr;
}

std::expected<void, FileError> expectAnswer(const Path& path, LastLink link) {
  if (isWayFree(path, link)) return {};
  return std::unexpected(FileError{EHOSTDOWN, path});
}

std::vector<Path> silentFolders() {
  const std::lock_guard lock(questions().mutex);
  std::vector<Path> places;
  for (const auto& question : questions().all)
    if (question->isInVain()) places.insert(places.end(), question->names.begin(), question->names.end());
  return places;
}

void stopAsking() {
  const std::lock_guard lock(questions().mutex);
  for (const auto& question : questions().all) question->end();
}
