#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstddef>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <linux/filter.h>
#include <linux/seccomp.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/xattr.h>
#include <thread>
#include <unistd.h>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;
using Kind = files::ReadError::Kind;

namespace {

std::vector<std::string> namesIn(const Path& folder) {
  std::vector<std::string> names;
  for (const auto& entry : fs::directory_iterator(folder.bytes())) names.push_back(entry.path().filename());
  std::ranges::sort(names);
  return names;
}

std::uint32_t permissionsOf(const Path& path) {
  return FileStatus::of(path)->permissions;
}

/// Lets no file grow beyond `bytes`, as a full disk would.
void limitFileSize(rlim_t bytes) {
  std::signal(SIGXFSZ, SIG_IGN);
  const rlimit limit = {bytes, bytes};
  ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &limit), 0);
}

/// Makes the running process believe that its file systems cannot move without replacing.
void takeAwayRenameWithoutReplacing() {
  sock_filter filter[] = {
      BPF_STMT(BPF_LD | BPF_W | BPF_ABS, offsetof(seccomp_data, nr)),
      BPF_JUMP(BPF_JMP | BPF_JEQ | BPF_K, SYS_renameat2, 0, 1),
      BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ERRNO | EINVAL),
      BPF_STMT(BPF_RET | BPF_K, SECCOMP_RET_ALLOW),
  };
  const sock_fprog program = {std::size(filter), filter};
  ASSERT_EQ(prctl(PR_SET_NO_NEW_PRIVS, 1, 0, 0, 0), 0);
  ASSERT_EQ(prctl(PR_SET_SECCOMP, SECCOMP_MODE_FILTER, &program), 0);
}

/// A folder on another volume than the usual test folders.
class OtherVolume {
 public:
  OtherVolume() : path_("/dev/shm/pebblo-test-" + std::to_string(getpid())) {
    fs::create_directories(path_.bytes());
  }
  ~OtherVolume() { fs::remove_all(path_.bytes()); }
  Path operator/(std::string_view name) const { return path_ / name; }
  const Path& path() const { return path_; }

 private:
  Path path_;
};

}  // namespace

TEST(Files, ReadsOnlyRegularFilesAndNeverWaits) {
  const TestFolder folder;
  const Path file = folder.write("file", "content");
  fs::create_symlink(file.bytes(), (folder / "link").bytes());
  fs::create_symlink("nowhere", (folder / "dangling").bytes());
  ASSERT_EQ(mkfifo((folder / "pipe").c_str(), 0600), 0);
  folder.write("empty", "");

  EXPECT_EQ(files::read(file), "content");
  EXPECT_EQ(files::read(folder / "empty"), "");
  const std::pair<const char*, Kind> refused[] = {
      {"link", Kind::notRegularFile},       {"dangling", Kind::notRegularFile},
      {"pipe", Kind::notRegularFile},       {"missing", Kind::missing},
      {"missing/file", Kind::missing},      {"file/inside", Kind::failed},
      {"../../../..", Kind::notRegularFile}};
  for (const auto& [name, kind] : refused) {
    const auto result = files::read(folder / name);
    ASSERT_FALSE(result) << name;
    EXPECT_EQ(result.error().kind, kind) << name;
  }
}

TEST(Files, ReadsUpToTheLimitAndNoFurther) {
  const TestFolder folder;
  const Path file = folder.write("file", std::string(5000, 'x'));
  EXPECT_EQ(files::read(file, 5000)->size(), 5000);
  EXPECT_EQ(files::read(file, 4999).error().kind, Kind::tooLarge);
  // A file whose size the system doesn't tell.
  EXPECT_FALSE(files::read(Path("/proc/self/status"))->empty());
}

TEST(Files, WritesPrivatelyWhateverWasThere) {
  const TestFolder folder;
  const Path file = folder.write("file", "old");
  fs::permissions(file.bytes(), fs::perms(0644));
  ASSERT_TRUE(files::write(file, "new"));
  EXPECT_EQ(contentOf(file), "new");
  EXPECT_EQ(permissionsOf(file), 0600);

  const mode_t mask = umask(077);
  ASSERT_TRUE(files::write(file, "shared", 0644));
  umask(mask);
  EXPECT_EQ(permissionsOf(file), 0644);
  EXPECT_EQ(namesIn(folder.path()), std::vector<std::string>{"file"});
}

TEST(Files, NeverWritesThroughOrOverWhatIsNoFile) {
  const TestFolder folder;
  const Path target = folder.write("target", "untouched");
  fs::create_symlink("target", (folder / "link").bytes());
  folder.makeFolder("folder");
  ASSERT_EQ(mkfifo((folder / "pipe").c_str(), 0600), 0);
  const auto before = namesIn(folder.path());
  for (const char* name : {"link", "folder", "pipe", "target/inside", "missing/file"})
    EXPECT_FALSE(files::write(folder / name, "new")) << name;
  EXPECT_EQ(contentOf(target), "untouched");
  EXPECT_TRUE(FileStatus::of(folder / "link")->isLink());
  EXPECT_EQ(namesIn(folder.path()), before);
}

TEST(Files, KeepsTheOldContentWhenTheDiskIsFull) {
  const TestFolder folder;
  const Path file = folder.write("file", "old");
  Fork writer([&] {
    limitFileSize(1000);
    EXPECT_EQ(files::write(file, std::string(5000, 'x')).error().code, EFBIG);
  });
  EXPECT_TRUE(writer.succeeded());
  EXPECT_EQ(contentOf(file), "old");
  EXPECT_EQ(namesIn(folder.path()), std::vector<std::string>{"file"});
}

TEST(Files, ReadersOfTwoWritersSeeOneContentWholeEvenIfOneIsKilled) {
  const TestFolder folder;
  const size_t size = 300'000;
  const Path file = folder.write("file", std::string(size, 'a'));
  const auto writeForever = [&](char letter) {
    const std::string content(size, letter);
    while (files::write(file, content)) continue;
  };
  for (int round = 0; round < 20; ++round) {
    Fork first([&] { writeForever('a' + round % 20); });
    Fork second([&] { writeForever('A' + round % 20); });
    std::this_thread::sleep_for(std::chrono::microseconds(700 * round));
    first.kill();
    const auto content = files::read(file);
    ASSERT_TRUE(content);
    ASSERT_EQ(content->size(), size);
    ASSERT_EQ(content->find_first_not_of(content->front()), std::string::npos);
  }
}

TEST(Files, MakesNewFilesOnlyWhereNothingIs) {
  const TestFolder folder;
  ASSERT_TRUE(files::writeNew(folder / "new", "content"));
  EXPECT_EQ(permissionsOf(folder / "new"), 0600);
  fs::create_symlink("nowhere", (folder / "dangling").bytes());
  for (const char* name : {"new", "dangling"})
    EXPECT_EQ(files::writeNew(folder / name, "other").error().code, EEXIST) << name;
  EXPECT_EQ(contentOf(folder / "new"), "content");
}

TEST(Files, MakesPrivateFoldersAndLeavesOthersAsTheyAre) {
  const TestFolder folder;
  EXPECT_EQ(files::makeFolder(folder / "a/b").error().code, ENOENT);
  ASSERT_TRUE(files::makeFolders(folder / "a/b/c"));
  for (const char* name : {"a", "a/b", "a/b/c"}) EXPECT_EQ(permissionsOf(folder / name), 0700) << name;

  fs::permissions((folder / "a").bytes(), fs::perms(0755));
  fs::create_directory_symlink("a", (folder / "link").bytes());
  EXPECT_TRUE(files::makeFolders(folder / "a"));
  EXPECT_TRUE(files::makeFolder(folder / "link"));
  EXPECT_EQ(permissionsOf(folder / "a"), 0755);
  folder.write("file");
  EXPECT_EQ(files::makeFolder(folder / "file").error().code, EEXIST);
  EXPECT_FALSE(files::makeFolders(folder / "file/inside"));
}

TEST(Files, MovesWithoutEverReplacing) {
  const auto check = [](const Path& there) {
    const TestFolder folder;
    const Path file = folder.write("file"), tree = folder.write("tree/inner/file").parent().parent();
    const Path occupied = there / "occupied", dangling = there / "dangling", empty = there / "empty";
    ASSERT_TRUE(files::write(occupied, "other's"));
    fs::create_symlink("nowhere", dangling.bytes());
    fs::create_directory(empty.bytes());
    const auto before = namesIn(there);
    for (const Path& item : {file, tree})
      for (const Path& taken : {occupied, dangling, empty})
        EXPECT_EQ(files::move(item, taken).error().code, EEXIST) << item.bytes() << taken.bytes();
    EXPECT_FALSE(files::move(tree, tree / "inner/itself"));
    EXPECT_FALSE(files::move(file, there / "missing/file"));
    EXPECT_EQ(files::move(folder / "missing", there / "new").error().code, ENOENT);
    EXPECT_EQ(namesIn(there), before);
    EXPECT_EQ(namesIn(folder.path()), (std::vector<std::string>{"file", "tree"}));
    EXPECT_EQ(contentOf(occupied), "other's");

    EXPECT_TRUE(files::move(file, there / "moved"));
    EXPECT_TRUE(files::move(tree, there / "moved tree"));
    EXPECT_EQ(contentOf(there / "moved"), "content");
    EXPECT_EQ(contentOf(there / "moved tree/inner/file"), "content");
    EXPECT_TRUE(namesIn(folder.path()).empty());
  };
  {
    SCOPED_TRACE("on one volume");
    check(TestFolder().makeFolder("there"));
  }
  {
    SCOPED_TRACE("to another volume");
    check(OtherVolume().path());
  }
  Fork withoutSupport([&] {
    takeAwayRenameWithoutReplacing();
    check(TestFolder().makeFolder("there"));
  });
  EXPECT_TRUE(withoutSupport.succeeded());
}
