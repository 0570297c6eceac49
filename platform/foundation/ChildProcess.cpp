#include "foundation/ChildProcess.h"

#include <array>
#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <poll.h>
#include <span>
#include <spawn.h>
#include <string_view>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "foundation/Descriptor.h"

extern "C" {
#include <sys/pidfd.h>  // Debian 12's version doesn't say so itself.
}

namespace {

using SteadyClock = std::chrono::steady_clock;
using Failure = ChildProcess::Failure;

struct Pipe {
  Descriptor readEnd, writeEnd;

  /// With both ends closed when there are no more to be had.
  static Pipe make() {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return {};
    Pipe pipe = {Descriptor(ends[0]), Descriptor(ends[1])};
    for (Descriptor* end : {&pipe.readEnd, &pipe.writeEnd}) {
      // When our own standard streams are closed, a pipe may get their numbers, which the child
      // needs free.
      if (end->get() <= STDERR_FILENO)
        *end = Descriptor(fcntl(end->get(), F_DUPFD_CLOEXEC, STDERR_FILENO + 1));
      if (!end->isOpen()) return {};
    }
    return pipe;
  }
};

/// Keeps a write to a closed pipe from ending this process, whatever it does with SIGPIPE elsewhere.
class BrokenPipeGuard {
 public:
  BrokenPipeGuard() {
    sigemptyset(&brokenPipe_);
    sigaddset(&brokenPipe_, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &brokenPipe_, &before_);
  }
  ~BrokenPipeGuard() {
    const timespec now = {};
    if (!sigismember(&before_, SIGPIPE)) sigtimedwait(&brokenPipe_, nullptr, &now);
    pthread_sigmask(SIG_SETMASK, &before_, nullptr);
  }

 private:
  sigset_t brokenPipe_, before_;
};

std::vector<char*> pointers(std::span<const std::string> texts) {
  std::vector<char*> all;
  all.reserve(texts.size() + 1);
  for (const std::string& text : texts) all.push_back(const_cast<char*>(text.c_str()));
  all.push_back(nullptr);
  return all;
}

/// What it ended with, as `waitpid` tells it.
int reapProcess(pid_t id) {
  int status = 0;
  while (waitpid(id, &status, 0) < 0 && errno == EINTR) {
  }
  return status;
}

/// A started program in a process group of its own. Reaped in every case.
class Running {
 public:
  explicit Running(pid_t id) : id_(id), end_(pidfd_open(id, 0)) {}
  Running(const Running&) = delete;
  ~Running() {
    if (isReaped_) return;
    // Until it is reaped its number can't belong to others, be it as process or as group.
    kill(-id_, SIGTERM);
    waitForEnd(std::chrono::milliseconds(100));
    kill(-id_, SIGKILL);
    if (waitForEnd(std::chrono::seconds(1))) {
      reap();
    } else {
      std::thread([id = id_] { waitpid(id, nullptr, 0); }).detach();
    }
  }

  /// Readable once the program has ended.
  int end() const { return end_.get(); }

  /// Only after its end.
  int reap() {
    const int status = reapProcess(id_);
    isReaped_ = true;
    return WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
  }

 private:
  bool waitForEnd(std::chrono::milliseconds time) const {
    pollfd end = {end_.get(), POLLIN, 0};
    return poll(&end, 1, static_cast<int>(time.count())) > 0;
  }

  const pid_t id_;
  const Descriptor end_;
  bool isReaped_ = false;
};

/// The program's start, without copying this process: it may have many threads.
class Start {
 public:
  Start() {
    posix_spawn_file_actions_init(&actions_);
    posix_spawnattr_init(&attributes_);
    sigset_t signals;
    sigfillset(&signals);
    posix_spawnattr_setsigdefault(&attributes_, &signals);
    sigemptyset(&signals);
    posix_spawnattr_setsigmask(&attributes_, &signals);
    posix_spawnattr_setpgroup(&attributes_, 0);
    posix_spawnattr_setflags(&attributes_,
                             POSIX_SPAWN_SETSIGDEF | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETPGROUP);
  }
  Start(const Start&) = delete;
  ~Start() {
    posix_spawn_file_actions_destroy(&actions_);
    posix_spawnattr_destroy(&attributes_);
  }

  /// Connects a standard stream to `end`, or to the null device.
  void connect(int stream, const Descriptor& end) {
    if (end) {
      posix_spawn_file_actions_adddup2(&actions_, end.get(), stream);
    } else {
      posix_spawn_file_actions_addopen(&actions_, stream, "/dev/null",
                                       stream == STDIN_FILENO ? O_RDONLY : O_WRONLY, 0);
    }
  }

  std::optional<pid_t> operator()(const ChildProcess& child) {
    if (child.folder) posix_spawn_file_actions_addchdir_np(&actions_, child.folder->c_str());
    posix_spawn_file_actions_addclosefrom_np(&actions_, STDERR_FILENO + 1);
    std::vector<std::string> arguments = {child.program.bytes()};
    arguments.insert(arguments.end(), child.arguments.begin(), child.arguments.end());
    const std::vector<std::string> environment =
        child.environment ? *child.environment : currentEnvironment();
    pid_t id = 0;
    const int error = posix_spawn(&id, child.program.c_str(), &actions_, &attributes_,
                                  pointers(arguments).data(), pointers(environment).data());
    if (error != 0) return std::nullopt;
    return id;
  }

 private:
  posix_spawn_file_actions_t actions_;
  posix_spawnattr_t attributes_;
};

/// Adds what waits in the pipe to `text`, and closes it at its end.
void readSome(Descriptor& pipe, std::string& text) {
  std::array<char, 64 << 10> buffer;
  const ssize_t size = read(pipe.get(), buffer.data(), buffer.size());
  if (size > 0) text.append(buffer.data(), static_cast<size_t>(size));
  if (size == 0 || (size < 0 && errno != EINTR && errno != EAGAIN)) pipe.close();
}

/// Hands over what the pipe takes now, and closes it after the last byte. False when nobody reads.
bool writeSome(Descriptor& pipe, std::string_view& text) {
  const ssize_t size = write(pipe.get(), text.data(), text.size());
  if (size < 0) return errno == EINTR || errno == EAGAIN;
  text.remove_prefix(static_cast<size_t>(size));
  if (text.empty()) pipe.close();
  return true;
}

}  // namespace

std::expected<ChildProcess::Result, Failure> ChildProcess::run() const {
  Pipe toInput = input ? Pipe::make() : Pipe();
  Pipe fromOutput = Pipe::make();
  Pipe fromErrors = keepsErrors ? Pipe::make() : Pipe();
  if ((input && !toInput.readEnd) || !fromOutput.readEnd || (keepsErrors && !fromErrors.readEnd))
    return std::unexpected(Failure::notStarted);

  Start start;
  start.connect(STDIN_FILENO, toInput.readEnd);
  start.connect(STDOUT_FILENO, fromOutput.writeEnd);
  start.connect(STDERR_FILENO, fromErrors.writeEnd);
  const auto id = start(*this);
  if (!id) return std::unexpected(Failure::notStarted);
  Running running(*id);
  const auto deadline = SteadyClock::now() + std::chrono::duration<double>(timeout);

  // Only the child's copies of its ends may stay open, else no pipe would ever come to its end.
  for (Descriptor* end : {&toInput.readEnd, &fromOutput.writeEnd, &fromErrors.writeEnd}) end->close();
  Descriptor &inputPipe = toInput.writeEnd, &outputPipe = fromOutput.readEnd, &errorPipe = fromErrors.readEnd;
  for (const Descriptor* pipe : {&inputPipe, &outputPipe, &errorPipe})
    if (*pipe) fcntl(pipe->get(), F_SETFL, O_NONBLOCK);

  const BrokenPipeGuard brokenPipeGuard;
  std::string_view restOfInput = input ? std::string_view(*input) : "";
  if (restOfInput.empty()) inputPipe.close();
  Result result = {};
  bool hasEnded = false;
  while (!hasEnded || inputPipe || outputPipe || errorPipe) {
    std::array<pollfd, 4> waiting = {{{hasEnded ? -1 : running.end(), POLLIN, 0},
                                      {inputPipe.get(), POLLOUT, 0},
                                      {outputPipe.get(), POLLIN, 0},
                                      {errorPipe.get(), POLLIN, 0}}};
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - SteadyClock::now());
    if (left.count() <= 0) return std::unexpected(Failure::timedOut);
    poll(waiting.data(), waiting.size(), static_cast<int>(std::min<long>(left.count(), 60'000)));
    const auto& [end, taking, writing, complaining] = waiting;
    if (end.revents) hasEnded = true;
    if (writing.revents) readSome(outputPipe, result.output);
    if (complaining.revents) readSome(errorPipe, result.errors);
    if (result.output.size() + result.errors.size() > outputLimit)
      return std::unexpected(Failure::tooMuchOutput);
    if (taking.revents && !writeSome(inputPipe, restOfInput)) return std::unexpected(Failure::inputNotTaken);
  }
  result.status = running.reap();
  return result;
}

std::optional<ChildProcess::Started> ChildProcess::start() const {
  Pipe output = Pipe::make();
  if (!output.readEnd) return std::nullopt;
  Start start;
  start.connect(STDIN_FILENO, {});
  start.connect(STDOUT_FILENO, output.writeEnd);
  start.connect(STDERR_FILENO, {});
  const auto id = start(*this);
  if (!id) return std::nullopt;
  return Started{*id, std::move(output.readEnd)};
}

void ChildProcess::Started::reap() const {
  reapProcess(id);
}

void ChildProcess::Started::kill() const {
  ::kill(id, SIGKILL);
}

std::vector<std::string> currentEnvironment() {
  std::vector<std::string> all;
  for (char** variable = environ; variable && *variable; ++variable) all.emplace_back(*variable);
  return all;
}
