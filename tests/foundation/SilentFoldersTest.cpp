/*
 * Checks how calls on files behave when a mounted folder doesn't answer. withSilentFolder runs a
 * test's body in a split-off process with private mounts, so the silent folder exists only there.
 * Asking with doesAnswer waits for a limited time; after that silentFolders lists the place, and
 * calls on paths in it fail with EHOSTDOWN instead of hanging. Mounting something anew in its
 * place ends this state, and the folder of the program's own data is exempt from it.
 */
#include <filesystem>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/mount.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "foundation/Clock.h"
#include "foundation/Files.h"
#include "foundation/FolderWalk.h"
#include "foundation/HeldItem.h"
#include "foundation/SilentFolders.h"
#include "foundation/Task.h"
#include "foundation/Volume.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"
#include "testsupport/TestHome.h"

namespace {

/// Runs `body` in a process that sees a folder of a machine that is off.
void withSilentFolder(const std::function<void(const Path&)>& body) {
  // The skip returns from this function only, which is enough because the tests that call it do
  // nothing afterwards.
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
                  {
                    std::vector<std::jthread> atOnce;
                    // Eight threads ask at the same time and should share one wait of 0.3 seconds.
                    for (int thread = 0; thread < 8; ++thread)
                      atOnce.emplace_back([&] { EXPECT_FALSE(doesAnswer(silent / "below", 0.3)); });
                  }
                  // These must be answered from what is already known: even at 0.1 seconds each, a
                  // hundred waits would take 10 seconds, and the limit below is 3.
                  for (int again = 0; again < 100; ++again) EXPECT_FALSE(doesAnswer(silent / "beside"));
                  // The paths asked about were "below" and "beside", but what is listed, and only
                  // once, is the mounted folder that holds them.
                  EXPECT_EQ(silentFolders(), std::vector{silent});
                }).succeeded());
    EXPECT_LT(Clock::uptime() - start, 3'000'000'000u);
  });
}

TEST(SilentFolders, HoldUpNobodyWhoHasTheirPath) {
  withSilentFolder([](const Path& silent) {
    const Path link = silent.parent() / "link", through = link / "folder/file";
    std::filesystem::create_directory_symlink(silent.bytes(), link.bytes());
    EXPECT_TRUE(FileStatus::of(link)) << "the link itself lies beside the folder";
    std::vector<std::optional<Path>> awaited;
    const WaitingNews news([&](const std::optional<Path>& place) { awaited.push_back(place); });
    EXPECT_FALSE(doesAnswer(through, 0.3));
    // The news names the place while it is waited for, then nullopt once the wait is over. The
    // place is the link, not the folder it leads to.
    EXPECT_EQ(awaited, (std::vector<std::optional<Path>>{link, std::nullopt}));
    EXPECT_EQ(silentFolders(), std::vector{link});

    // Success gives 0, so a call that got through fails the comparison just as a wrong error does.
    const auto code = [](const auto& answer) { return answer ? 0 : answer.error().code; };
    // The folder itself, a path in it and a path through the link have to be recognized alike by
    // each call that takes a path.
    for (const Path& path : {silent, silent / "file", through}) {
      EXPECT_EQ(code(FileStatus::of(path)), EHOSTDOWN);
      EXPECT_EQ(code(FileStatus::followingLinks(path)), EHOSTDOWN);
      EXPECT_EQ(code(Descriptor::openFolder(path)), EHOSTDOWN);
      EXPECT_EQ(code(Descriptor::holding(path)), EHOSTDOWN);
      EXPECT_EQ(code(HeldItem::at(path)), EHOSTDOWN);
      EXPECT_EQ(code(Volume::around(path)), EHOSTDOWN);
      EXPECT_EQ(code(VolumeSpace::at(path)), EHOSTDOWN);
      EXPECT_EQ(code(checkWritableFolder(path)), EHOSTDOWN);
      EXPECT_EQ(code(files::realPath(path)), EHOSTDOWN);
      EXPECT_EQ(code(files::write(path, "")), EHOSTDOWN);
      EXPECT_EQ(code(files::writeNew(path, "")), EHOSTDOWN);
      EXPECT_EQ(code(files::makeFolders(path)), EHOSTDOWN);
      EXPECT_EQ(code(FolderWalk::of(path)), EHOSTDOWN);
    }
  });
}

TEST(SilentFolders, GetTheTimeOfWhoeverHasMostPatience) {
  withSilentFolder([](const Path& silent) {
    const std::uint64_t start = Clock::uptime();
    bool hasJoined = false;
    const WaitingNews news([&](const std::optional<Path>&) {
      // Asks again from within the news of the first wait, with 2.5 seconds of patience against
      // its 2. The exchange lets this happen once, since news comes more than once.
      if (!std::exchange(hasJoined, true)) EXPECT_FALSE(doesAnswer(silent, 2.5));
    });
    EXPECT_FALSE(doesAnswer(silent, 2));
    // More than 2.4 seconds shows that the longer patience counted, also for the one who asked for
    // 2.
    EXPECT_GT(Clock::uptime() - start, 2'400'000'000u);
  });
}

TEST(SilentFolders, AreForgottenOnceTheyAreMountedAnew) {
  withSilentFolder([](const Path& silent) {
    EXPECT_FALSE(doesAnswer(silent, 0.1));
    // MNT_DETACH takes the folder out of the tree at once, even while calls still hang in it,
    // where a plain unmount could fail as busy.
    ASSERT_EQ(umount2(silent.c_str(), MNT_DETACH), 0);
    ASSERT_TRUE(mountCrashedFolder(silent)) << "of the same kind, but it says something at once";
    EXPECT_TRUE(expectAnswer(silent / "file", LastLink::itself));
    EXPECT_EQ(silentFolders(), std::vector<Path>());
  });
}

TEST(SilentFolders, AreNotThoseThatHoldTheProgramsOwnData) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestHome home;
  const Path data = home.makeFolder(".local/share"), other = home.makeFolder("Videos");
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                if (!mountSilentFolder(data) || !mountSilentFolder(other)) return;
                // Both folders are equally silent, but the one with the program's data is treated
                // as answering, while Videos is not.
                EXPECT_TRUE(expectAnswer(data, LastLink::itself)) << "whoever writes there waits";
                EXPECT_FALSE(doesAnswer(other, 0.1));
              }).succeeded());
}

TEST(SilentFolders, LeaveNoConnectionOpenWhenAProgramEndsThatWaitsForThem) {
  withSilentFolder([](const Path& silent) {
    // Stands for a connection of the program: poll reports its end on bus[0] once each copy of
    // bus[1] is closed.
    int bus[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, bus), 0);
    const pid_t program = fork();
    if (program == 0) {
      close(bus[0]);
      // This thread gets stuck in the system's call, and the 0.1 seconds after it give it time to
      // arrive there before the program ends.
      std::thread([&] { access(silent.c_str(), F_OK); }).detach();
      usleep(100'000);
      Task::endProgram(0);
    }
    // The parent's own copy has to be closed, or the other end would stay open whatever the child
    // does.
    close(bus[1]);
    pollfd end = {bus[0], POLLIN, 0};
    EXPECT_EQ(poll(&end, 1, 10'000), 1);
    // With WNOHANG, 0 means that the child hasn't ended yet, so its connection was closed while
    // the process itself was still held up.
    EXPECT_EQ(waitpid(program, nullptr, WNOHANG), 0) << "the system has let it go, so this shows nothing";
  });
}
