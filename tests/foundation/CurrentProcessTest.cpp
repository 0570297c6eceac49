#include <array>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

#include "foundation/CurrentProcess.h"
#include "foundation/Descriptor.h"

namespace {

constexpr size_t limit = 200'000;

/// What is read from a pipe into which `text` is written, and which is then closed or not.
std::string readFromPipe(const std::string& text, bool isClosed, double seconds) {
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) return "no pipe";
  const Descriptor readEnd(ends[0]);
  Descriptor writeEnd(ends[1]);
  std::jthread writer([&] {
    for (size_t written = 0; written < text.size();) {
      const ssize_t count = write(writeEnd.get(), text.data() + written, text.size() - written);
      if (count < 0) break;
      written += static_cast<size_t>(count);
    }
    if (isClosed) writeEnd.close();
  });
  std::string read = CurrentProcess::readInput(readEnd.get(), limit, seconds);
  // Lets a writer go on whose text wasn't taken.
  std::array<char, 4096> rest;
  fcntl(readEnd.get(), F_SETFL, O_NONBLOCK);
  if (isClosed)
    while (::read(readEnd.get(), rest.data(), rest.size()) != 0) {
    }
  return read;
}

}  // namespace

TEST(CurrentProcess, TakesInputOnlyWholeAndInTime) {
  EXPECT_EQ(readFromPipe("", true, 60), "");
  EXPECT_EQ(readFromPipe("{}", true, 60), "{}");
  EXPECT_EQ(readFromPipe(std::string(limit, 'x'), true, 60), std::string(limit, 'x'));
  EXPECT_EQ(readFromPipe(std::string(limit + 1, 'x'), true, 60), "");
  EXPECT_EQ(readFromPipe("{}", false, 0.05), "") << "whoever has not closed it may not have ended";
  EXPECT_EQ(readFromPipe("{}", true, 0), "");
  EXPECT_EQ(CurrentProcess::readInput(999, limit, 60), "") << "not open";
}
