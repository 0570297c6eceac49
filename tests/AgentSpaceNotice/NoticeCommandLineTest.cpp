#include <array>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <thread>
#include <unistd.h>

#include "AgentSpaceNotice/Hook/NoticeCommandLine.h"
#include "AgentSpaceNotice/Notice/NoticeStorage.h"
#include "foundation/Descriptor.h"
#include "testsupport/TestFolder.h"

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
  std::string read = NoticeCommandLine::readInput(readEnd.get(), limit, seconds);
  // Lets a writer go on whose text wasn't taken.
  std::array<char, 4096> rest;
  fcntl(readEnd.get(), F_SETFL, O_NONBLOCK);
  if (isClosed)
    while (::read(readEnd.get(), rest.data(), rest.size()) != 0) {
    }
  return read;
}

}  // namespace

TEST(NoticeCommandLine, TakesInputOnlyWholeAndInTime) {
  EXPECT_EQ(readFromPipe("", true, 60), "");
  EXPECT_EQ(readFromPipe("{}", true, 60), "{}");
  EXPECT_EQ(readFromPipe(std::string(limit, 'x'), true, 60), std::string(limit, 'x'));
  EXPECT_EQ(readFromPipe(std::string(limit + 1, 'x'), true, 60), "");
  EXPECT_EQ(readFromPipe("{}", false, 0.05), "") << "whoever has not closed it may not have ended";
  EXPECT_EQ(readFromPipe("{}", true, 0), "");
  EXPECT_EQ(NoticeCommandLine::readInput(999, limit, 60), "") << "not open";
}

TEST(NoticeCommandLine, ExplainsItselfToPeopleButNeverToAgents) {
  const auto run = [](std::vector<std::string> arguments) {
    return NoticeCommandLine::run(arguments, "{}", {{"TIDEWELL_NOTICE_DIR", "/nonexistent"}});
  };
  const NoticeCommandLine::Result usage = {
      .errors =
          "usage: tidewell-notice hook --agent <claude-code|codex|antigravity|grok> | tidewell-notice "
          "status\n",
      .status = 64};
  for (const std::vector<std::string>& arguments :
       std::vector<std::vector<std::string>>{{}, {""}, {"Hook"}, {"--help"}, {"status", "now"}})
    EXPECT_EQ(run(arguments), usage);
  for (const std::vector<std::string>& arguments :
       std::vector<std::vector<std::string>>{{"hook"},
                                             {"hook", "--agent"},
                                             {"hook", "--agent", "Codex"},
                                             {"hook", "-a", "codex"},
                                             {"hook", "--agent", "codex", "x"},
                                             {"hook", "--agent", "codex"}})
    EXPECT_EQ(run(arguments), NoticeCommandLine::Result());
}

TEST(NoticeCommandLine, ChoosesTheStateFolder) {
  const TestFolder folder;
  const std::vector<std::string> arguments = {"hook", "--agent", "codex"};
  const auto isUsed = [&](const std::string& directory, const Path& file) {
    unlink(file.c_str());
    NoticeCommandLine::run(arguments, R"({"session_id": "s", "cwd": "/", "hook_event_name": "SessionStart"})",
                           {{"TIDEWELL_NOTICE_DIR", directory}});
    return access(file.c_str(), F_OK) == 0;
  };
  EXPECT_TRUE(isUsed((folder / "a").bytes(), folder / "a/state.json"));
  const Path own = *NoticeStorage::defaultDirectory() / "state.json";
  EXPECT_TRUE(isUsed("", own));
  EXPECT_FALSE(isUsed("a", own));
  EXPECT_FALSE(isUsed("a", Path("a/state.json")));
}
