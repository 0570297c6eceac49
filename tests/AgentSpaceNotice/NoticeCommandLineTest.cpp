#include <gmock/gmock.h>
#include <unistd.h>

#include "AgentSpaceNotice/Hook/NoticeCommandLine.h"
#include "AgentSpaceNotice/Notice/NoticeStorage.h"
#include "testsupport/TestFolder.h"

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
