#include <atomic>
#include <chrono>
#include <cmath>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <thread>
#include <vector>

#include "foundation/FileLock.h"
#include "foundation/FileStatus.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace {

double secondsFor(const std::function<void()>& action) {
  const auto start = std::chrono::steady_clock::now();
  action();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

TEST(FileLock, KeepsOutOtherThreadsUntilTheDeadline) {
  const TestFolder folder;
  const auto held = FileLock::take(folder / "lock", 0);
  ASSERT_TRUE(held);
  EXPECT_EQ(FileStatus::of(folder / "lock")->permissions, 0600);
  std::thread([&] {
    EXPECT_GE(secondsFor([&] { EXPECT_EQ(FileLock::take(folder / "lock", 0.1).error().code, EWOULDBLOCK); }),
              0.1);
    for (const double none : {0.0, -5.0, std::nan("")})
      EXPECT_EQ(FileLock::take(folder / "lock", none).error().code, EWOULDBLOCK) << none;
  }).join();
}

TEST(FileLock, KeepsOutOtherProcessesAndEndsWithTheHolder) {
  const TestFolder folder;
  Fork holder([&] {
    const auto held = FileLock::take(folder / "lock", 0);
    folder.write("is held");
    while (true) std::this_thread::sleep_for(std::chrono::seconds(1));
  });
  while (!itemExists(folder / "is held")) std::this_thread::yield();
  EXPECT_FALSE(FileLock::take(folder / "lock", 0));
  holder.kill();
  EXPECT_TRUE(FileLock::take(folder / "lock", 0));
}

TEST(FileLock, LetsOneInAtATime) {
  const TestFolder folder;
  std::atomic<int> inside = 0, total = 0;
  std::vector<std::thread> threads;
  for (int index = 0; index < 4; ++index)
    threads.emplace_back([&] {
      for (int turn = 0; turn < 10; ++turn) {
        const auto held = FileLock::takeFolder(folder.path());
        EXPECT_TRUE(held);
        EXPECT_EQ(++inside, 1);
        std::this_thread::yield();
        --inside;
        ++total;
      }
    });
  for (auto& thread : threads) thread.join();
  EXPECT_EQ(total, 40);
}

TEST(FileLock, RefusesWhatIsNoFileAtOnce) {
  const TestFolder folder;
  std::filesystem::create_symlink("target", (folder / "link").bytes());
  folder.makeFolder("folder");
  ASSERT_EQ(mkfifo((folder / "pipe").c_str(), 0600), 0);
  for (const char* name : {"link", "folder", "pipe", "missing/lock"}) {
    const auto lock = FileLock::take(folder / name, 60);
    ASSERT_FALSE(lock) << name;
    EXPECT_NE(lock.error().code, EWOULDBLOCK) << name;
  }
  EXPECT_FALSE(itemExists(folder / "target"));
  EXPECT_TRUE(FileLock::takeFolder(folder.path()));
  EXPECT_EQ(FileLock::takeFolder(folder / "missing").error().code, ENOENT);
}
