#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "foundation/Clock.h"
#include "foundation/FileStatus.h"
#include "foundation/SilentFolders.h"
#include "foundation/Task.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"

namespace {

/// Runs `body` in a process that sees a folder of a machine that is off.
void withSilentFolder(const std::function<void(const Path&)>& body) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestFolder folder;
  const Path silent = folder.makeFolder("silent");
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                if (mountSilentFolder(silent)) body(silent);
              }).succeeded());
}

}  // namespace

TEST(SilentFolders, WaitsOnceAndIsNotHeldByTheQuestion) {
  withSilentFolder([](const Path& silent) {
    EXPECT_TRUE(doesAnswer(silent.parent()));
    const std::uint64_t start = Clock::uptime();
    // What asks in this process can't be ended, so the end of this one would wait for the server.
    EXPECT_TRUE(Fork([&] {
                  EXPECT_FALSE(doesAnswer(silent / "below", 0.3));
                  for (int again = 0; again < 100; ++again) EXPECT_FALSE(doesAnswer(silent / "beside"));
                  EXPECT_EQ(silentFolders(), std::vector{silent});
                }).succeeded());
    EXPECT_LT(Clock::uptime() - start, 3'000'000'000u);
  });
}

TEST(SilentFolders, LeaveNoConnectionOpenWhenAProgramEndsThatWaitsForThem) {
  withSilentFolder([](const Path& silent) {
    int bus[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, bus), 0);
    const pid_t program = fork();
    if (program == 0) {
      close(bus[0]);
      std::thread([&] { itemExists(silent); }).detach();
      usleep(100'000);
      Task::endProgram(0);
    }
    close(bus[1]);
    pollfd end = {bus[0], POLLIN, 0};
    EXPECT_EQ(poll(&end, 1, 10'000), 1);
    EXPECT_EQ(waitpid(program, nullptr, WNOHANG), 0) << "the system has let it go, so this shows nothing";
  });
}
