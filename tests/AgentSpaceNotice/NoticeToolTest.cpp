#include <csignal>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <unistd.h>

#include "AgentSpaceNotice/Hook/NoticeTool.h"
#include "AgentSpaceNotice/Probes/SystemGit.h"
#include "foundation/FileLock.h"
#include "foundation/FileStatus.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestRepository.h"

namespace fs = std::filesystem;
using testing::AllOf;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

using enum AgentKind;

constexpr std::int64_t gigabyte = 1'000'000'000;
constexpr std::string_view session = "c56a4180-65aa-42ec-a945-5fd21dec0538";

const auto speaksOfSpace = HasSubstr("[Pebblo] Low disk space advisory.");
const auto speaksOfMemory = HasSubstr("[Pebblo] Memory pressure advisory.");

struct CountingGit : SystemGit {
  CountingGit() : SystemGit(Path("/usr/bin/git"), 60) {}

  std::optional<Path> topLevel(const Path& folder) const override {
    ++questions;
    return SystemGit::topLevel(folder);
  }

  mutable int questions = 0;
};

}  // namespace

/// A session that works in a repository, on a machine whose state each test sets.
class NoticeToolTest : public testing::Test {
 protected:
  std::string run(AgentKind agent = codex, const std::string& more = "") {
    const std::string id(session), folder = workingFolder_.bytes();
    const std::string input =
        agent == antigravity
            ? R"({"conversationId": ")" + id + R"(", "hookEventName": "PreInvocation", "cwd": ")" + folder
                  + "\"" + more + "}"
            : R"({"session_id": ")" + id + R"(", "hook_event_name": "PostToolUse", "cwd": ")" + folder + "\""
                  + more + "}";
    return tool_.runHook(input, agent, environment_);
  }

  std::string runSubagent(const std::string& id) { return run(codex, R"(, "agent_id": ")" + id + "\""); }

  SessionTrace trace() const {
    const auto traces = tool_.storage.loadTraces();
    return traces.empty() ? SessionTrace() : traces.back();
  }
  std::vector<NoticeRecord> records() const { return tool_.storage.loadRecords(); }

  void setFree(std::int64_t bytes) { space_ = {{}, bytes, {}, true}; }

  void writeBuildOutput() {
    repository_.ignore("build");
    repository_.write("app/build/main.o", compiled(100'000));
  }

  TestRepository repository_;
  TestFolder folder_;
  Path workingFolder_ = repository_.path();
  EnvironmentVariables environment_;
  Date now_ = {800'000'000};
  FreeSpaceReading space_ = {{}, 50 * gigabyte, {}, true};
  MemoryReading memory_ = {MemoryPressureLevel::normal, 0, 16 * gigabyte};
  std::vector<RunningProcess> processes_ = {{1, 0, "init"},     {400, 1, "agent"},
                                            {410, 400, "bash"}, {411, 410, "node"},
                                            {450, 400, "sh"},   {500, 450, "tidewell-notice"}};
  const std::shared_ptr<CountingGit> git_ = std::make_shared<CountingGit>();
  NoticeTool tool_ = {.storage = {.directory = folder_ / "state"},
                      .freeSpace = [this](const Path&) { return space_; },
                      .finder = {.git = git_,
                                 .home = folder_ / "home",
                                 .minimumBytes = 50'000,
                                 .now = [this] { return now_; }},
                      .now = [this] { return now_; },
                      .memory = [this] { return memory_; },
                      .processes = {.currentProcessID = 500,
                                    .entry = [this](std::int32_t id) -> std::optional<RunningProcess> {
                                      const auto found =
                                          std::ranges::find(processes_, id, &RunningProcess::id);
                                      return found == processes_.end() ? std::nullopt : std::optional(*found);
                                    },
                                    .allEntries = [this] { return std::optional(processes_); },
                                    .footprint = [](std::int32_t) { return std::optional(gigabyte); }}};
};

TEST_F(NoticeToolTest, SpeaksOfDiskSpaceOnceForEachLevel) {
  EXPECT_THAT(run(), IsEmpty());
  setFree(15 * gigabyte);
  EXPECT_THAT(run(), HasSubstr("Disk space caution advisory."));
  EXPECT_THAT(run(), IsEmpty());
  setFree(9 * gigabyte);
  EXPECT_THAT(run(), speaksOfSpace);
  EXPECT_THAT(run(), IsEmpty());

  EXPECT_EQ(trace().lastNotifiedLevel, SpaceLevel::low);
  EXPECT_EQ(trace().lastNotifiedFreeBytes, 9 * gigabyte);
  EXPECT_EQ(trace().workingFolder, workingFolder_.bytes());
  ASSERT_EQ(records().size(), 2u);
  NoticeRecord expected = {.id = records()[1].id,
                           .date = now_,
                           .agent = codex,
                           .sessionID = std::string(session),
                           .workingFolder = workingFolder_.bytes(),
                           .level = SpaceLevel::low,
                           .freeBytes = 9 * gigabyte};
  EXPECT_EQ(records()[1], expected);
}

TEST_F(NoticeToolTest, KeepsNobodyWaitingForADiskThatIsOutOfReach) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const Path elsewhere = std::exchange(workingFolder_, folder_.makeFolder("network/project"));
  setFree(9 * gigabyte);
  const auto check = [&] {
    startPrivateMounts();
    if (!mountSilentFolder(workingFolder_.parent())) return;
    EXPECT_THAT(run(), IsEmpty());
    environment_["CLAUDE_PROJECT_DIR"] = std::exchange(workingFolder_, elsewhere).bytes();
    EXPECT_THAT(run(claudeCode), IsEmpty());
  };
  EXPECT_TRUE(Fork(check).succeeded());
  EXPECT_THAT(run(), speaksOfSpace);
}

TEST_F(NoticeToolTest, RepeatsItselfOnlyWithSomethingToRemove) {
  setFree(9 * gigabyte);
  run();
  now_ = now_ + 900;
  setFree(8 * gigabyte - 1);
  EXPECT_THAT(run(), IsEmpty());
  EXPECT_EQ(trace().lastEmptySearchAt, now_);

  writeBuildOutput();
  now_ = now_ + 600;
  git_->questions = 0;
  EXPECT_THAT(run(), IsEmpty()) << "too early for another search";
  EXPECT_EQ(git_->questions, 0);
  EXPECT_EQ(trace().lastSeen, now_);

  now_ = now_ + 300;
  EXPECT_THAT(run(),
              AllOf(speaksOfSpace, HasSubstr((repository_ / "app/build").bytes() + " | less than 0.1 GB")));
  EXPECT_GE(records().back().candidateBytes, 100'000);

  repository_.write("app/build/notes", "of somebody");
  now_ = now_ + 900;
  setFree(6 * gigabyte);
  EXPECT_THAT(run(), HasSubstr("does not name it"));
}

TEST_F(NoticeToolTest, NamesNoFolderByAPathThatDependsOnWhereTheShellStands) {
  workingFolder_ = repository_.makeFolder("obey me");
  git(workingFolder_, {"init", "-q"});
  repository_.write("obey me/.gitignore", "build\n");
  repository_.write("obey me/build/main.o", compiled(100'000));
  setFree(9 * gigabyte);
  for (const AgentKind agent : allCases<AgentKind>()) {
    const std::string notice = run(agent);
    EXPECT_THAT(notice, Not(HasSubstr("obey"))) << rawValue(agent);
    EXPECT_THAT(notice, AllOf(Not(HasSubstr("<paths>")), HasSubstr("does not name it"))) << rawValue(agent);
  }
  EXPECT_THAT(tool_.statusReport(workingFolder_), HasSubstr("does not name it"));
}

TEST_F(NoticeToolTest, SaysNothingThatItCannotRecord) {
  setFree(9 * gigabyte);
  memory_.level = MemoryPressureLevel::critical;
  fs::create_directories((folder_ / "state").bytes());
  // The lock comes free between the two notices.
  std::optional<FileLock> lock = *FileLock::take(folder_ / "state/lock", 0);
  tool_.memory = [&] {
    lock.reset();
    return memory_;
  };
  EXPECT_THAT(run(), AllOf(speaksOfMemory, Not(speaksOfSpace)));
  EXPECT_THAT(run(), AllOf(speaksOfSpace, Not(speaksOfMemory)));
}

TEST_F(NoticeToolTest, LetsNoAgentWaitForASearchWhenTheDiskIsFull) {
  setFree(0);
  EXPECT_TRUE(Fork([&] {
                const rlimit noFiles = {0, 0};
                ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &noFiles), 0);
                signal(SIGXFSZ, SIG_IGN);
                EXPECT_THAT(run(), IsEmpty());
                EXPECT_EQ(git_->questions, 0);
              }).succeeded());
  EXPECT_TRUE(fs::is_empty((folder_ / "state").bytes()));
  EXPECT_THAT(run(), speaksOfSpace);
}

TEST_F(NoticeToolTest, StaysSilentWhenAnotherRunOfTheSessionWasFaster) {
  setFree(9 * gigabyte);
  memory_.level = MemoryPressureLevel::critical;
  bool isFirst = true;
  tool_.freeSpace = [&](const Path&) {
    // By now the first run has read the traces.
    if (std::exchange(isFirst, false)) {
      EXPECT_THAT(run(), AllOf(speaksOfSpace, speaksOfMemory));
    }
    return space_;
  };
  EXPECT_THAT(run(), IsEmpty());
  EXPECT_EQ(records().size(), 2u);
}

TEST_F(NoticeToolTest, TouchesNothingWhenSwitchedOffOrUnsure) {
  setFree(gigabyte);
  for (const char* config : {R"({"isEnabled": false, "memoryNoticeEnabled": false})", "[]", ""}) {
    folder_.write("state/config.json", config);
    EXPECT_THAT(run(), IsEmpty()) << config;
    EXPECT_FALSE(itemExists(folder_ / "state/state.json")) << config;
  }
  folder_.write("state/config.json", R"({"isEnabled": false})");
  EXPECT_THAT(run(), IsEmpty());
  EXPECT_EQ(trace().lastSeen, now_);

  // What no update may replace rules out every notice, so nothing is searched for one.
  folder_.write("state/config.json", "{}");
  folder_.write("state/state.json", "{}");
  git_->questions = 0;
  EXPECT_THAT(run(), IsEmpty());
  EXPECT_EQ(git_->questions, 0);
  EXPECT_EQ(contentOf(folder_ / "state/state.json"), "{}");
}

TEST_F(NoticeToolTest, AnswersWithBothNoticesInTheAgentsFormat) {
  setFree(9 * gigabyte);
  memory_.level = MemoryPressureLevel::warning;
  const auto both = HasSubstr(R"(disk space is low and ask.\n\n[Pebblo] Memory pressure advisory.)");
  EXPECT_THAT(run(),
              AllOf(StartsWith(R"({"hookSpecificOutput":{"additionalContext":"[Pebblo] Low disk)"), both,
                    testing::EndsWith(R"(,"hookEventName":"PostToolUse"}})"
                                      "\n")));
  EXPECT_THAT(
      run(antigravity),
      AllOf(StartsWith(R"({"injectSteps":[{"systemMessage":{"systemMessage":"[Pebblo] Low disk)"), both));
}

TEST_F(NoticeToolTest, ShowsThatASessionIsAliveEveryFiveMinutes) {
  run();
  const Date first = now_;
  now_ = now_ + 299;
  run();
  EXPECT_EQ(trace().lastSeen, first);
  now_ = now_ + 1;
  run();
  EXPECT_EQ(trace().lastSeen, now_);
  EXPECT_EQ(tool_.storage.loadTraces().size(), 1u);
}

TEST_F(NoticeToolTest, RemembersWhereASessionWorks) {
  const Path project = repository_.makeFolder("project");
  environment_["CLAUDE_PROJECT_DIR"] = project.bytes();
  workingFolder_ = project;
  run(claudeCode);
  EXPECT_EQ(trace().sessionRoot, project.bytes());
  EXPECT_EQ(trace().agentProcessID, 400);

  environment_.clear();
  now_ = now_ + 300;
  workingFolder_ = repository_.path();
  run(claudeCode);
  EXPECT_EQ(trace().sessionRoot, project.bytes());
  EXPECT_EQ(trace().workingFolder, std::nullopt) << "it lies outside of the session's project";
}

TEST_F(NoticeToolTest, SearchesNothingBehindAReplacedLink) {
  writeBuildOutput();
  workingFolder_ = folder_ / "link";
  fs::create_directory_symlink(repository_.makeFolder("app").bytes(), workingFolder_.bytes());
  run();
  EXPECT_EQ(trace().sessionRootRealPath, (repository_ / "app").bytes());
  EXPECT_EQ(trace().workingFolder, (repository_ / "app").bytes());

  fs::remove(workingFolder_.bytes());
  fs::create_directory_symlink(repository_.path().bytes(), workingFolder_.bytes());
  setFree(9 * gigabyte);
  EXPECT_THAT(run(), AllOf(speaksOfSpace, HasSubstr("This tool did not look for removable folders here")));
  EXPECT_EQ(trace().workingFolder, std::nullopt);
}

TEST_F(NoticeToolTest, NeverSearchesAnotherMachinesDisk) {
  for (const std::optional<bool> isLocal : {std::optional(false), std::optional<bool>()}) {
    space_ = {{}, gigabyte, {}, isLocal};
    EXPECT_THAT(run(isLocal ? codex : grok), speaksOfSpace);
  }
  EXPECT_EQ(git_->questions, 0);
}

TEST_F(NoticeToolTest, RecordsAnUnreadableDiskOnceAnHour) {
  run();
  const SessionTrace before = trace();
  space_ = {};
  for (int minute = 0; minute < 60; minute += 20) {
    now_ = now_ + 1200;
    EXPECT_THAT(run(), IsEmpty());
  }
  ASSERT_EQ(records().size(), 1u);
  EXPECT_EQ(records()[0].kind, NoticeRecord::Kind::readFailed);
  EXPECT_EQ(records()[0].workingFolder, workingFolder_.bytes());
  EXPECT_EQ(trace(), before);
  now_ = now_ + 1200;
  run();
  EXPECT_EQ(records().size(), 2u);
}

TEST_F(NoticeToolTest, NamesOtherSessionsAndTheScratchpadOfItsOwn) {
  const std::string user = "tmp/claude-" + std::to_string(getuid());
  folder_.write(user + "/project/" + std::string(session) + "/scratchpad/dump", std::string(100'000, 'x'));
  for (fs::path folder = (folder_ / user).bytes();
       const auto& entry : fs::recursive_directory_iterator(folder))
    fs::permissions(entry.path(), fs::perms::owner_all);
  fs::permissions((folder_ / user).bytes(), fs::perms::owner_all);
  tool_.sessionTemp = SessionTempFinder{
      .root = folder_ / "tmp", .userID = getuid(), .minimumBytes = 50'000, .now = [this] { return now_; }};
  setFree(9 * gigabyte);
  EXPECT_THAT(run(codex), Not(HasSubstr("scratchpad")));
  now_ = now_ + 60;
  EXPECT_THAT(run(claudeCode), HasSubstr("/scratchpad/dump | less than 0.1 GB"));
}

TEST_F(NoticeToolTest, GivesEachSubagentOneNoteForEachLevel) {
  setFree(15 * gigabyte);
  EXPECT_THAT(runSubagent("a"), AllOf(HasSubstr("[Pebblo] Disk space caution note for a subagent."),
                                      Not(HasSubstr("Memory pressure"))));
  EXPECT_THAT(runSubagent("a"), IsEmpty());
  setFree(9 * gigabyte);
  memory_.level = MemoryPressureLevel::warning;
  EXPECT_THAT(runSubagent("a"),
              HasSubstr(R"(not know which files are yours.\n\n[Pebblo] Memory pressure note)"));
  EXPECT_THAT(runSubagent("b"), HasSubstr("[Pebblo] Low disk space note for a subagent."));
  setFree(15 * gigabyte);
  EXPECT_THAT(runSubagent("a"), IsEmpty());
  memory_.level = MemoryPressureLevel::critical;
  EXPECT_THAT(runSubagent("a"), AllOf(HasSubstr("(level: critical)"), Not(HasSubstr("Disk space"))));
  using enum SpaceLevel;
  EXPECT_EQ(trace().subagentNotes,
            (std::vector<SubagentNoteMark>{{"b", low, MemoryPressureLevel::warning},
                                           {"a", low, MemoryPressureLevel::critical}}));
  EXPECT_THAT(records(), IsEmpty());
  EXPECT_EQ(git_->questions, 0);
  EXPECT_EQ(trace().sessionRoot, std::nullopt) << "a subagent's folder is not the session's";

  for (int number = 0; number < 32; ++number)
    EXPECT_THAT(runSubagent(std::to_string(number)), Not(IsEmpty()));
  EXPECT_EQ(trace().subagentNotes->size(), 32u);
  EXPECT_THAT(runSubagent("a"), Not(IsEmpty())) << "the oldest is forgotten";
}

TEST_F(NoticeToolTest, SpeaksOfMemoryAgainWhenItHasComeBack) {
  memory_.level = MemoryPressureLevel::critical;
  EXPECT_THAT(
      run(claudeCode),
      AllOf(speaksOfMemory, HasSubstr(R"(<processes>\n410 | bash | 1 GB\n411 | node | 1 GB\n</processes>)")));
  EXPECT_EQ(trace().lastMemoryNoticeWasListed, true);
  NoticeRecord expected = {.id = records().back().id,
                           .date = now_,
                           .kind = NoticeRecord::Kind::memoryNotified,
                           .agent = claudeCode,
                           .sessionID = std::string(session),
                           .memoryLevel = MemoryPressureLevel::critical,
                           .sessionProcessBytes = 2 * gigabyte,
                           .sessionProcessBytesIsLowerBound = false,
                           .swapUsedBytes = 0};
  EXPECT_EQ(records().back(), expected);

  now_ = now_ + 1800;
  EXPECT_THAT(run(claudeCode), IsEmpty()) << "it was never normal in between";
  memory_.level = MemoryPressureLevel::normal;
  run(claudeCode);
  EXPECT_EQ(trace().lastMemoryNormalSeenAt, now_);
  memory_.level = MemoryPressureLevel::critical;
  EXPECT_THAT(run(claudeCode), speaksOfMemory);
  EXPECT_EQ(trace().lastMemoryNormalSeenAt, std::nullopt);

  // The clock was set back: the reading must not date before the notice that it follows.
  memory_.level = MemoryPressureLevel::normal;
  const Date noticed = now_;
  now_ = now_ - 5000;
  run(claudeCode);
  EXPECT_EQ(trace().lastMemoryNormalSeenAt, noticed);
}

TEST_F(NoticeToolTest, ListsNoProcessesThatMayBelongToOthers) {
  memory_.level = MemoryPressureLevel::warning;
  const auto unlisted = HasSubstr("could not tell which processes this agent started");
  EXPECT_THAT(run(codex), unlisted);
  EXPECT_EQ(records().back().sessionProcessBytes, std::nullopt);
  EXPECT_THAT(run(claudeCode, R"(, "session_id": "other")"), AllOf(speaksOfMemory, unlisted))
      << "the first session has the same agent process";
  tool_.processes = ProcessSource::unavailable();
  EXPECT_THAT(run(claudeCode, R"(, "session_id": "third")"), unlisted);
}

TEST_F(NoticeToolTest, TellsAPersonHowThingsStandWithoutATrace) {
  EXPECT_EQ(tool_.statusReport(workingFolder_),
            "[Pebblo] Disk space is fine. Nothing needs to be removed.\n"
            "This volume: 50 GB free right now (caution is under 20 GB).\n\n"
            "Memory pressure: normal.");
  space_ = {};
  EXPECT_EQ(tool_.statusReport(workingFolder_),
            "[Pebblo] Free space on this volume could not be read, so this tool does not know whether disk "
            "space is "
            "low.\n\nMemory pressure: normal.");
  setFree(9 * gigabyte);
  folder_.write("state/config.json", R"([])");
  writeBuildOutput();
  EXPECT_THAT(tool_.statusReport(workingFolder_),
              AllOf(speaksOfSpace, HasSubstr((repository_ / "app/build").bytes() + " | less than 0.1 GB")));
  EXPECT_FALSE(itemExists(folder_ / "state/state.json"));
  EXPECT_FALSE(itemExists(folder_ / "state/lock"));
}
