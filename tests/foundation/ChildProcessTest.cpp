#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "foundation/ChildProcess.h"
#include "foundation/Clock.h"
#include "testsupport/TestFolder.h"

namespace {

using Failure = ChildProcess::Failure;

ChildProcess shell(std::string script) {
  return {.program = Path("/bin/sh"), .arguments = {"-c", std::move(script)}};
}

/// True when this process has no child left, running or waiting to be reaped.
bool hasNoChild() {
  return waitpid(-1, nullptr, WNOHANG) < 0 && errno == ECHILD;
}

}  // namespace

TEST(ChildProcess, PassesEveryByteOnAndNothingElse) {
  const TestFolder folder;
  ChildProcess child =
      shell("printf '%s|%s|%s|' \"$1\" \"$VALUE\" \"$PWD\"; cat; env | grep -c HOME; echo no >&2; exit 7");
  child.arguments.insert(child.arguments.end(), {"sh", "two words; $(x) \xFF"});
  child.environment = {{"VALUE=a\xFE b", "PATH=/usr/bin:/bin"}};
  child.folder = folder.path();
  child.input = "in\n";
  child.keepsErrors = true;
  const auto result = child.run();
  ASSERT_TRUE(result);
  EXPECT_EQ(result->output, "two words; $(x) \xFF|a\xFE b|" + folder.path().bytes() + "|in\n0\n");
  EXPECT_EQ(result->errors, "no\n");
  EXPECT_EQ(result->status, 7);
}

TEST(ChildProcess, ReadsAndWritesAtTheSameTime) {
  ChildProcess child = {.program = Path("/bin/cat"), .input = std::string(5'000'000, 'x')};
  const auto result = child.run();
  ASSERT_TRUE(result);
  EXPECT_EQ(result->output, child.input);
}

TEST(ChildProcess, TellsWhyItFailed) {
  ChildProcess noFolder = shell("true");
  noFolder.folder = Path("/no/such/folder");
  ChildProcess neverReads = shell("exec sleep 0.05");
  neverReads.input = std::string(1'000'000, 'x');
  ChildProcess prints100MB = shell("head -c 100000000 /dev/zero");
  prints100MB.outputLimit = 1'000'000;
  ChildProcess readsNothing = shell("sleep 60");
  readsNothing.input = std::string(1'000'000, 'x');
  readsNothing.timeout = 0.1;
  ChildProcess leavesAnHeir = shell("sleep 60 &");
  leavesAnHeir.timeout = 0.1;
  const struct {
    const char* name;
    ChildProcess child;
    Failure failure;
  } cases[] = {
      {"no program", {.program = Path("/no/such/program")}, Failure::notStarted},
      {"no folder", noFolder, Failure::notStarted},
      {"ends without reading", neverReads, Failure::inputNotTaken},
      {"prints more than allowed", prints100MB, Failure::tooMuchOutput},
      {"never reads", readsNothing, Failure::timedOut},
      {"output held open by a child of its own", leavesAnHeir, Failure::timedOut},
  };
  for (const auto& [name, child, failure] : cases) {
    const auto result = child.run();
    ASSERT_FALSE(result) << name;
    EXPECT_EQ(result.error(), failure) << name;
    EXPECT_TRUE(hasNoChild()) << name;
  }
}

TEST(ChildProcess, KillsWhatIgnoresTheRequestToEnd) {
  ChildProcess child = shell("trap '' TERM; while :; do sleep 0.01; done");
  child.timeout = 0.2;
  const std::uint64_t start = Clock::uptime();
  EXPECT_EQ(child.run().error(), Failure::timedOut);
  EXPECT_LT(Clock::uptime() - start, 9'000'000'000u);
  EXPECT_TRUE(hasNoChild());
}

TEST(ChildProcess, MayCloseItsOutputLongBeforeItEnds) {
  const auto result = shell("echo a; exec >&-; sleep 0.05; exit 3").run();
  ASSERT_TRUE(result);
  EXPECT_EQ(result->output, "a\n");
  EXPECT_EQ(result->status, 3);
}

TEST(ChildProcess, NamesTheSignalThatEndedIt) {
  EXPECT_EQ(shell("kill -HUP $$").run()->status, 128 + SIGHUP);
}

TEST(ChildProcess, InheritsNoFilesAndNoIgnoredOrBlockedSignals) {
  const int leaked = open("/dev/null", O_RDONLY);  // Without close-on-exec.
  const auto before = signal(SIGPIPE, SIG_IGN);
  sigset_t blocked, old;
  sigemptyset(&blocked);
  sigaddset(&blocked, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &blocked, &old);
  const auto signals =
      ChildProcess{.program = Path("/bin/grep"), .arguments = {"-E", "Sig(Blk|Ign)", "/proc/self/status"}}
          .run();
  const auto files = ChildProcess{.program = Path("/bin/ls"), .arguments = {"/proc/self/fd"}}.run();
  pthread_sigmask(SIG_SETMASK, &old, nullptr);
  signal(SIGPIPE, before);
  close(leaked);
  ASSERT_TRUE(signals && files);
  // The C library keeps two signals above the usual ones for itself.
  EXPECT_THAT(signals->output, testing::MatchesRegex("SigBlk:\t0+\nSigIgn:\t[0-9a-f]+0000000\n"));
  EXPECT_EQ(files->output, "0\n1\n2\n3\n");  // 3 is the folder that ls reads.
}

TEST(ChildProcess, LeavesNoFileOpenAndKeepsRunsOnManyThreadsApart) {
  const auto openFiles = [] {
    return std::distance(std::filesystem::directory_iterator("/proc/self/fd"),
                         std::filesystem::directory_iterator());
  };
  const auto before = openFiles();
  std::vector<std::thread> threads;
  for (int i = 0; i < 8; ++i)
    threads.emplace_back([i] {
      for (int round = 0; round < 10; ++round) {
        // A write end leaked into a neighbour would keep this one waiting for the end of its input.
        ChildProcess child = {.program = Path("/bin/cat"), .input = std::to_string(i), .timeout = 20};
        const auto result = child.run();
        ASSERT_TRUE(result);
        EXPECT_EQ(result->output, std::to_string(i));
      }
    });
  for (auto& thread : threads) thread.join();
  EXPECT_EQ(openFiles(), before);
}
