/*
 * Answers questions about the running process from system calls and `/proc/self`, changes settings
 * that hold for the whole process, and moves text through descriptors. Reading gives the whole
 * input or an empty string, under a single deadline. Writing goes on until the text is out or an
 * error ends it, and tells the caller neither.
 */
#include "foundation/CurrentProcess.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <climits>
#include <cmath>
#include <csignal>
#include <malloc.h>
#include <poll.h>
#include <unistd.h>

#include "foundation/Files.h"
#include "foundation/Parts.h"
#include "foundation/SystemText.h"

namespace {

// One call may take only part of the text, so what was taken is cut off the front and the rest is
// offered again. An interrupted call is repeated.
void write(std::string_view text, int descriptor) {
  while (!text.empty()) {
    const ssize_t count = ::write(descriptor, text.data(), text.size());
    if (count < 0 && errno != EINTR) return;
    if (count > 0) text.remove_prefix(static_cast<size_t>(count));
  }
}

}  // namespace

int CurrentProcess::id() {
  return getpid();
}

std::uint32_t CurrentProcess::userId() {
  return getuid();
}

Path CurrentProcess::program() {
  return files::resolvingLinks(Path("/proc/self/exe"));
}

bool CurrentProcess::isProgramReplaced() {
  std::array<char, PATH_MAX> text;
  // `readlink` adds no zero byte, so its length bounds the view. A failure's -1 becomes 0, which
  // answers false.
  const ssize_t length = readlink("/proc/self/exe", text.data(), text.size());
  return std::string_view(text.data(), static_cast<size_t>(std::max<ssize_t>(length, 0)))
      .ends_with(" (deleted)");
}

std::vector<std::string> CurrentProcess::arguments() {
  const std::string line = systemText(Path("/proc/self/cmdline"));
  // A zero byte ends each argument. The length 1 is needed: a bare literal would stop at that byte
  // and give an empty separator.
  const auto words = partsOf(line, std::string_view("\0", 1));
  return {words.begin() + (words.empty() ? 0 : 1), words.end()};
}

void CurrentProcess::surviveFailedWrites() {
  // The write then returns EPIPE, or EFBIG for the size limit, and the loop above drops the rest.
  signal(SIGPIPE, SIG_IGN);
  signal(SIGXFSZ, SIG_IGN);
}

void CurrentProcess::keepLittleFreedMemory() {
  constexpr int megabyte = 1024 * 1024;
  mallopt(M_TRIM_THRESHOLD, 4 * megabyte);  // With less, pages are drawn more slowly.
  // Now that one limit is set, the other no longer grows by itself. This is how far it would.
  mallopt(M_MMAP_THRESHOLD, 32 * megabyte);
}

void CurrentProcess::giveBackFreedMemory() {
  malloc_trim(0);
}

std::string CurrentProcess::readInput(size_t maximumSize, double seconds) {
  return readInput(STDIN_FILENO, maximumSize, seconds);
}

std::string CurrentProcess::readInput(int descriptor, size_t maximumSize, double seconds) {
  using Clock = std::chrono::steady_clock;
  const auto deadline = Clock::now() + std::chrono::duration<double>(seconds);
  std::string input;
  if (isatty(descriptor)) return input;
  std::vector<char> buffer(64 * 1024);
  while (true) {
    // Rounded up for `poll`: 0.4 ms cut to 0 would end the reading too early.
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
    // Exactly `maximumSize` bytes still pass: with a limit of 10, an eleventh byte empties the
    // answer.
    if (input.size() > maximumSize) return "";
  }
}

void CurrentProcess::writeOutput(std::string_view text) {
  write(text, STDOUT_FILENO);
}

void CurrentProcess::writeErrors(std::string_view text) {
  write(text, STDERR_FILENO);
}
