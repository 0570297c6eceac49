/*
 * Checks how the processes of an agent's session are found and measured. First the agent is looked
 * for upwards from the tool, then the processes started by its shells are gathered downwards, and
 * these are measured, sorted and given names fit to be shown. Most tests use invented process
 * tables, written as id, parent and name; the last one goes the same way with real processes.
 */
#include <csignal>
#include <cstdio>
#include <gmock/gmock.h>
#include <unistd.h>

#include "AgentSpaceNotice/Probes/SessionProcessFinder.h"

using testing::Contains;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

std::vector<std::int32_t> sessionIDs(std::int32_t agent, std::int32_t tool,
                                     const std::vector<RunningProcess>& table) {
  std::vector<std::int32_t> ids;
  for (const RunningProcess& process : SessionProcessFinder::sessionProcesses(agent, tool, table))
    ids.push_back(process.id);
  return ids;
}

}  // namespace

TEST(SessionProcessFinder, TakesNobodyForTheAgentWhenInDoubt) {
  // At most one shell may stand between the tool and the agent. In the second case 500 leads to
  // the shell 450 and on to 400, which is taken although it is called node; a second shell in
  // between gives no answer.
  const struct {
    const char* name;
    std::vector<RunningProcess> table;
    std::optional<std::int32_t> agent;
  } cases[] = {
      {"started by the agent", {{500, 400, "tool"}, {400, 1, "claude"}}, 400},
      {"by one of its shells", {{500, 450, "tool"}, {450, 400, "zsh"}, {400, 1, "node"}}, 400},
      {"by a shell in a shell",
       {{500, 450, "tool"}, {450, 420, "sh"}, {420, 400, "bash"}, {400, 1, "claude"}},
       std::nullopt},
      {"by a person's shell", {{500, 450, "tool"}, {450, 1, "fish"}}, std::nullopt},
      {"by the system", {{500, 1, "tool"}, {1, 0, "systemd"}}, std::nullopt},
      {"by something that has gone", {{500, 400, "tool"}}, std::nullopt},
      {"table unreadable", {}, std::nullopt},
  };
  for (const auto& [name, table, agent] : cases) {
    // Looks up one process at a time; an id without an entry stands for a process that has ended.
    const auto entry = [&](std::int32_t id) -> std::optional<RunningProcess> {
      const auto found = std::ranges::find(table, id, &RunningProcess::id);
      return found == table.end() ? std::nullopt : std::optional(*found);
    };
    EXPECT_EQ(SessionProcessFinder::agentProcessID(500, entry), agent) << name;
  }
}

TEST(SessionProcessFinder, ListsWhatTheAgentsShellsStartedAndNothingOfItsOwn) {
  // 410 is a shell of the agent, so it counts with all below it. 420 is a child but no shell, so
  // it is left out together with its own shell 421. 450 is the shell the tool runs in: it, the
  // tool and the tool's git are left out, but 451 beside the tool counts.
  const std::vector<RunningProcess> table = {{1, 0, "systemd"},  {400, 1, "claude"},  {410, 400, "zsh"},
                                             {411, 410, "make"}, {412, 411, "cc"},    {420, 400, "server"},
                                             {421, 420, "sh"},   {450, 400, "sh"},    {500, 450, "tool"},
                                             {501, 500, "git"},  {451, 450, "sleep"}, {600, 1, "neighbour"}};
  // In the second table below, the parents go round in circles: 400, 412, 410 and back to 400, and
  // likewise 500 and 501. The search has to end all the same and must not list the agent among its
  // own descendants.
  EXPECT_THAT(sessionIDs(400, 500, table), UnorderedElementsAre(410, 411, 412, 451));
  // The table is read piece by piece while processes come and go.
  EXPECT_THAT(
      sessionIDs(
          400, 500,
          {{400, 412, "claude"}, {410, 400, "sh"}, {412, 410, "sh"}, {500, 501, "tool"}, {501, 500, "x"}}),
      UnorderedElementsAre(410, 412));
  EXPECT_TRUE(sessionIDs(400, 500, {}).empty());
}

TEST(SessionProcessFinder, OrdersBySizeAndLetsNoProcessSpeakToTheAgent) {
  const auto footprint = [](std::int32_t id) -> std::optional<std::int64_t> {
    if (id == 4) return std::nullopt;
    return id == 5 ? 900 : 100;
  };
  // Brackets, spaces and the like are dropped from names, which are cut to 32 characters; a name
  // of which nothing is left becomes "(unnamed)". Processes 2 and 3 are equal in size and come out
  // with the lower id first.
  const SessionProcessSurvey survey = SessionProcessFinder::measure(
      {{3, 1, "[stop all now]"}, {2, 1, "\xED\x95\x9C | "}, {4, 1, "gone"}, {5, 1, std::string(40, 'x')}},
      footprint);
  EXPECT_THAT(survey.measuredProcesses,
              ElementsAre(MeasuredProcess{5, std::string(32, 'x'), 900}, MeasuredProcess{2, "(unnamed)", 100},
                          MeasuredProcess{3, "stopallnow", 100}));
  // Process 4 has no footprint; it is counted here instead of being listed with a size of zero.
  EXPECT_EQ(survey.unmeasuredCount, 1);
}

TEST(SessionProcessFinder, FindsRealProcesses) {
  const ProcessSource source = ProcessSource::live();
  // The wait keeps the shell alive, so that sleep keeps its parent and stays connected to this
  // process.
  const std::unique_ptr<FILE, int (*)(FILE*)> shell(popen("sleep 60 & echo $!; wait", "r"), &pclose);
  int sleeper = 0;
  // Reading the id also waits until sleep has been started, so the table read next contains it.
  ASSERT_EQ(fscanf(shell.get(), "%d", &sleeper), 1);
  const auto table = source.allEntries();
  ASSERT_TRUE(table);
  // This process plays the agent, and 0 means that there is no tool to leave out.
  const auto found = SessionProcessFinder::sessionProcesses(source.currentProcessID, 0, *table);
  const SessionProcessSurvey survey = SessionProcessFinder::measure(found, source.footprint);
  EXPECT_THAT(survey.measuredProcesses, Contains(testing::Field(&MeasuredProcess::pid, sleeper)));
  // Has to happen before the pointer closes the pipe: pclose waits for the shell, and the shell
  // for sleep.
  kill(sleeper, SIGKILL);
}
