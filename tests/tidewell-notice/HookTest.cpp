#include <filesystem>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "AgentSpaceNotice/Hook/HookRegistration.h"
#include "AgentSpaceNotice/Notice/NoticeStorage.h"
#include "foundation/ChildProcess.h"
#include "foundation/FileStatus.h"
#include "testsupport/Fork.h"
#include "testsupport/HookInput.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"
#include "testsupport/TestRepository.h"

using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

struct Answer {
  int status;
  std::string output, errors;

  bool operator==(const Answer&) const = default;
};
const Answer silence = {0, "", ""};

std::ostream& operator<<(std::ostream& stream, const Answer& answer) {
  return stream << "status " << answer.status << ", output: " << answer.output.substr(0, 500)
                << ", errors: " << answer.errors;
}

}  // namespace

/// The program as agents start it, with a state folder and a repository of its own, on a disk that counts as
/// low.
class HookTest : public testing::Test {
 protected:
  HookTest() {
    constexpr std::int64_t everything = std::numeric_limits<std::int64_t>::max();
    EXPECT_TRUE(
        storage_.saveConfig({.thresholds = {everything, everything}, .isMemoryNoticeEnabled = false}));
    work_.makeFolder("repository");
    EXPECT_EQ(shell("git init -q repository").status, 0);
  }

  /// Runs a command line with the program as "$0".
  Answer shell(const std::string& line) const {
    const auto result =
        ChildProcess{
            .program = Path("/bin/sh"),
            .arguments = {"-c", line, PROGRAM_UNDER_TEST},
            .environment = std::vector<std::string>{"PATH=/usr/bin:/bin", "HOME=" + home_.path().bytes(),
                                                    "TIDEWELL_NOTICE_DIR=" + storage_.directory.bytes()},
            .folder = work_.path(),
            .keepsErrors = true,
            .timeout = 60}
            .run();
    return result ? Answer{result->status, result->output, result->errors} : Answer{-1, "", "did not end"};
  }

  /// What the agent is going to write to its hook.
  void write(std::string_view input) const { work_.write("input", input); }
  Answer hook(AgentKind agent) const {
    return shell(fmt::format("exec \"$0\" hook --agent {} < input", rawValue(agent)));
  }

  std::string call(std::string_view session = "s") const {
    return hookInput(AgentKind::codex, HookEvent::postToolUse, session, repository_);
  }

  const TestFolder work_, home_;
  const Path repository_ = work_ / "repository";
  const NoticeStorage storage_ = {.directory = work_ / "state"};
};

TEST_F(HookTest, TellsEachAgentAtEachOfItsEventsOnce) {
  for (const AgentKind agent : allCases<AgentKind>())
    for (const HookRegistration& registration : AgentAdapter::registrations(agent)) {
      const std::string_view event = rawValue(registration.event);
      write(hookInput(agent, registration.event, event, repository_));
      const Answer answer = hook(agent);
      EXPECT_EQ(answer.status, 0);
      EXPECT_THAT(answer.errors, IsEmpty());
      EXPECT_EQ(answer.output.find('\n'), answer.output.size() - 1) << answer;
      EXPECT_TRUE(Json::parse(answer.output)) << answer;
      const bool isAntigravity = agent == AgentKind::antigravity;
      EXPECT_THAT(
          answer.output,
          StartsWith(std::string(isAntigravity ? R"({"injectSteps":[{"systemMessage":{"systemMessage":")"
                                               : R"({"hookSpecificOutput":{"additionalContext":")")
                     + "[Pebblo] Low disk space advisory."));
      if (!isAntigravity) {
        EXPECT_THAT(answer.output, HasSubstr(fmt::format(R"("hookEventName":"{}")", event)));
      }
      EXPECT_EQ(hook(agent), silence) << "it was just told";
    }
}

TEST_F(HookTest, NamesWhatCouldBeRemoved) {
  work_.write("repository/.gitignore", "build\n");
  work_.reserve("repository/app/build/libapp.rlib", 110'000'000);
  // A search that takes too long on a busy machine says so. Then a new session asks again.
  std::string answer;
  for (int session = 0; session < 20 && !answer.contains("/app/build"); ++session) {
    write(call(std::to_string(session)));
    answer = hook(AgentKind::codex).output;
  }
  EXPECT_THAT(answer, HasSubstr(fmt::format(R"(\n[may be in use] {}/app/build | 0.1 GB | last modified )",
                                            (work_ / "repository").display())));
}

TEST_F(HookTest, MeetsAnyInputWithSilence) {
  const std::string whole = call();
  std::string wide;
  for (const char c : whole) wide += {c, '\0'};
  const std::pair<std::string_view, std::string> inputs[] = {
      {"nothing", ""},
      {"half a document", whole.substr(0, whole.size() / 2)},
      {"two documents", whole + whole},
      {"100 MB", whole + std::string(100'000'000, ' ')},
      {"brackets", std::string(2'000'000, '[')},
      {"braces", fmt::format("{{\"session_id\":{}", std::string(2'000'000, '{'))},
      {"another kind", R"({"session_id":5,"cwd":[],"hook_event_name":{}})"},
      {"UTF-16", wide},
      {"bytes", std::string("\0\xFF\xFE", 3)},
  };
  for (const auto& [name, input] : inputs) {
    write(input);
    for (const AgentKind agent : allCases<AgentKind>()) EXPECT_EQ(hook(agent), silence) << name;
  }
  EXPECT_FALSE(itemExists(storage_.directory / "state.json"));
}

TEST_F(HookTest, EndsWellWhateverItsSurroundings) {
  write(call());
  ASSERT_EQ(mkfifo((work_ / "pipe").c_str(), 0600), 0);
  const std::string_view lines[] = {
      "exec \"$0\" hook --agent codex <&-",
      "exec \"$0\" hook --agent codex <> pipe",  // It never ends, and nobody writes.
      "exec \"$0\" hook --agent codex < .",
      "\"$0\" hook --agent codex < input | exec true",
      "TIDEWELL_NOTICE_DIR=/dev/null/x exec \"$0\" hook --agent codex < input",
  };
  for (const std::string_view line : lines) EXPECT_EQ(shell(std::string(line)), silence) << line;
  EXPECT_EQ(shell("exec \"$0\" hook --agent codex < input >&- 2>&-"), silence);
  EXPECT_TRUE(storage_.loadState()) << "the answer went into a file that took the number of standard output";

  write(call("in a folder that is gone"));
  EXPECT_THAT(
      shell("mkdir gone && exec < input && cd gone && rmdir ../gone && exec \"$0\" hook --agent codex")
          .output,
      StartsWith("{"));
}

TEST_F(HookTest, LeavesNothingBehindWhenTheDiskIsFull) {
  write(call());
  // With a notice to give, and with nothing but the session to record.
  for (const bool isEnabled : {true, false}) {
    NoticeConfig config = storage_.loadConfig();
    config.isEnabled = isEnabled;
    config.isMemoryNoticeEnabled = !isEnabled;
    ASSERT_TRUE(storage_.saveConfig(config));
    EXPECT_EQ(shell("ulimit -f 0; exec \"$0\" hook --agent codex < input"), silence);
    for (const auto& file : std::filesystem::directory_iterator(storage_.directory.bytes()))
      EXPECT_THAT(file.path().filename(), testing::AnyOf("config.json", "lock"));
  }
}

TEST_F(HookTest, SpeaksOnceWhenEightStartAtOnce) {
  for (int round = 0; round < 5; ++round) {
    unlink((storage_.directory / "state.json").c_str());
    unlink((storage_.directory / "lock").c_str());
    write(call());
    std::array<Answer, 8> answers;
    {
      std::vector<std::jthread> threads;
      for (Answer& answer : answers) threads.emplace_back([&] { answer = hook(AgentKind::codex); });
    }
    int notices = 0;
    for (const Answer& answer : answers) {
      EXPECT_EQ(answer.status, 0);
      notices += !answer.output.empty();
    }
    EXPECT_EQ(notices, 1);
    const auto state = storage_.loadState();
    ASSERT_TRUE(state);
    EXPECT_EQ(state->traces.size(), 1u);
    EXPECT_EQ(state->records.size(), 1u);
  }
}

TEST_F(HookTest, LeavesNobodyWaitingForADiskThatIsOutOfReach) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const Path disk = work_.makeFolder("disk");
  write(hookInput(AgentKind::codex, HookEvent::postToolUse, "s", disk / "project"));
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                if (!mountStoppedFolder(disk)) return;
                prctl(PR_SET_CHILD_SUBREAPER, 1);  // What the program leaves behind becomes a child of ours.
                EXPECT_EQ(hook(AgentKind::codex), silence);
                alarm(60);
                while (wait(nullptr) > 0) continue;
              }).succeeded());
}

TEST_F(HookTest, ReplacesAnUnreadableStateOnlyInItsOwnFolder) {
  const std::string own = ".local/share/Tidewell/AgentNotice/";
  for (const Path& state : {home_.write(own + "state.json", "{"), work_.write("state/state.json", "{")})
    ASSERT_EQ(contentOf(state), "{");
  home_.write(own + "config.json", contentOf(storage_.directory / "config.json"));
  write(call());
  EXPECT_EQ(hook(AgentKind::codex), silence);
  EXPECT_EQ(contentOf(storage_.directory / "state.json"), "{");
  EXPECT_THAT(shell("TIDEWELL_NOTICE_DIR= exec \"$0\" hook --agent codex < input").output, Not(IsEmpty()));
  EXPECT_THAT(contentOf(home_ / (own + "state.json")), HasSubstr("\"sessions\""));
}

TEST_F(HookTest, TellsPeopleHowThingsStand) {
  const Answer low = shell("exec \"$0\" status <> /dev/null");
  EXPECT_EQ(low.status, 0);
  EXPECT_THAT(low.output,
              testing::MatchesRegex("\\[Pebblo\\] Low disk space advisory\\.(.|\n)*\n\nMemory pressure.*\n"));
  EXPECT_THAT(low.errors, IsEmpty());
  EXPECT_THAT(
      shell("mkdir gone && cd gone && rmdir ../gone && TIDEWELL_NOTICE_DIR=x exec \"$0\" status").output,
      StartsWith("[Pebblo] "));
  const Answer wrong = shell("exec \"$0\" status now");
  EXPECT_EQ(wrong.status, 64);
  EXPECT_THAT(wrong.output, IsEmpty());
  EXPECT_THAT(wrong.errors, StartsWith("usage: "));
}
