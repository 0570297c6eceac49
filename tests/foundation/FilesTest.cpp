#include <algorithm>
#include <array>
#include <chrono>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <set>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/xattr.h>
#include <thread>
#include <unistd.h>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HeldItem.h"
#include "testsupport/Fork.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"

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
  // It takes no room on the disk, and would take all of the memory.
  fs::resize_file(file.bytes(), 1ull << 40);
  EXPECT_EQ(files::read(file).error().kind, Kind::tooLarge);
  // A file whose size the system doesn't tell.
  EXPECT_FALSE(files::read(Path("/proc/self/status"))->empty());
}

TEST(Files, ReadsAFileInPiecesOnlyWhileItStaysTheSame) {
  const TestFolder folder;
  const Path file = folder.write("file", "0123456789");
  const auto seen = FileStatus::of(file);
  const auto opened = files::openUnchanged(file, *seen);
  ASSERT_TRUE(opened);
  std::array<char, 4> piece;
  EXPECT_EQ(files::readAt(*opened, 3, piece), 4);
  EXPECT_EQ(std::string_view(piece.data(), 4), "3456");
  EXPECT_EQ(files::readAt(*opened, 8, piece), 2);
  EXPECT_EQ(files::readAt(*opened, 20, piece), 0);

  const auto reopened = [&] { return files::openUnchanged(file, *seen).error().code; };
  folder.write("file", "012345678");
  EXPECT_EQ(reopened(), ESTALE);
  fs::rename(file.bytes(), (folder / "other").bytes());
  EXPECT_EQ(reopened(), ENOENT);
  fs::create_symlink("other", file.bytes());
  EXPECT_EQ(reopened(), ESTALE);
}

TEST(Files, LeavesNoTraceWhereItOnlyCompares) {
  const TestFolder folder;
  const Path file = folder.write("film");
  const timespec longAgo[] = {{.tv_sec = 1'000'000}, {.tv_nsec = UTIME_OMIT}};
  ASSERT_EQ(utimensat(AT_FDCWD, file.c_str(), longAgo, 0), 0);
  const auto seen = FileStatus::of(file);
  std::array<char, 4> piece;
  EXPECT_EQ(files::readAt(*files::openUnchanged(file, *seen), 0, piece), 4);
  EXPECT_EQ(FileStatus::of(file)->accessed, seen->accessed);

  // The date of other people's files can't be kept, and they are read all the same.
  fs::permissions(folder.path().bytes(), fs::perms(0755));
  EXPECT_TRUE(Fork([&] {
                ASSERT_TRUE(geteuid() != 0 || seteuid(65534) == 0);
                EXPECT_TRUE(files::openUnchanged(file, *seen));
              }).succeeded());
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

TEST(Files, WritesOnDisksThatKeepNoPermissions) {
  const TestFolder folder;
  for (const int error : {EPERM, EOPNOTSUPP, ENOSYS}) {
    Fork writer([&] {
      takeAwayCall(SYS_fchmod, static_cast<unsigned>(error));
      EXPECT_TRUE(files::write(folder / "file", std::to_string(error)));
    });
    EXPECT_TRUE(writer.succeeded());
    EXPECT_EQ(contentOf(folder / "file"), std::to_string(error));
  }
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

TEST(Files, SetsAsideWhateverWasThereOrLeavesItWhereItWas) {
  const std::string tooLarge(5000, 'x');
  for (const char* name : {"file", "folder", "link", "pipe"}) {
    const TestFolder folder;
    folder.write("file", "old");
    folder.makeFolder("folder");
    fs::create_symlink("file", (folder / "link").bytes());
    ASSERT_EQ(mkfifo((folder / "pipe").c_str(), 0600), 0);
    const Path taken = folder.write("taken", "untouched");
    const auto before = namesIn(folder.path());
    const Path path = folder / name;
    const auto old = FileStatus::of(path).value();

    Fork writer([&] {
      limitFileSize(1000);
      EXPECT_FALSE(files::writeSettingAside(path, tooLarge, folder / "aside"));
      EXPECT_FALSE(files::writeSettingAside(path, "new", taken));
    });
    EXPECT_TRUE(writer.succeeded()) << name;
    EXPECT_TRUE(FileStatus::of(path)->isSameItemAs(old)) << name;
    EXPECT_EQ(contentOf(taken), "untouched");
    EXPECT_EQ(namesIn(folder.path()), before);

    EXPECT_TRUE(files::writeSettingAside(path, "new", folder / "aside")) << name;
    EXPECT_EQ(contentOf(path), "new");
    EXPECT_TRUE(FileStatus::of(folder / "aside")->isSameItemAs(old)) << name;
  }
}

TEST(Files, KeepsAFileInItsPlaceUntilTheNewOneIsThere) {
  const TestFolder folder;
  const Path file = folder / "file", aside = folder / "aside";
  ASSERT_TRUE(files::write(file, "old"));
  killAtEveryMoment([&] { EXPECT_TRUE(files::writeSettingAside(file, "new", aside)); },
                    [&] {
                      const std::string content = contentOf(file);
                      EXPECT_EQ(content == "new" ? contentOf(aside) : content, "old");
                      fs::remove(aside.bytes());
                      ASSERT_TRUE(files::write(file, "old"));
                    });
}

TEST(Files, AFileThatOthersWriteIsReplacedOnlyWhileItIsAsExpectedAndStaysTheirs) {
  const TestFolder folder;
  const Path file = folder / "file";
  const auto write = [&] {
    EXPECT_EQ(files::writeUnlessChanged(file, "old", "new").error().code, ESTALE) << "missing";
    EXPECT_TRUE(files::writeUnlessChanged(file, {}, "old"));
    EXPECT_EQ(files::writeUnlessChanged(file, {}, "new").error().code, ESTALE);
    EXPECT_EQ(files::writeUnlessChanged(file, "older", "new").error().code, ESTALE);
    EXPECT_EQ(contentOf(file), "old");

    ASSERT_EQ(chmod(file.c_str(), 0640), 0);
    ASSERT_EQ(setxattr(file.c_str(), "user.note", "kept", 4, 0), 0);
    // Only root can give a file to any group.
    const auto group = chown(file.c_str(), getuid(), 12345) == 0 ? 12345 : getgid();
    EXPECT_TRUE(files::writeUnlessChanged(file, "old", "new"));
    EXPECT_EQ(contentOf(file), "new");
    EXPECT_EQ(permissionsOf(file), 0640u);
    EXPECT_EQ(FileStatus::of(file)->group, group);
    EXPECT_EQ(files::extendedAttribute(file, "note"), "kept");
    EXPECT_EQ(namesIn(folder.path()), std::vector<std::string>{"file"});
    fs::remove(file.bytes());
  };
  write();
  Fork onAnOlderSystem([&] {
    takeAwayCall(SYS_renameat2, EINVAL);
    write();
  });
  EXPECT_TRUE(onAnOlderSystem.succeeded());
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

TEST(Files, RemovesWhatKilledProgramsLeftAndNothingThatSomebodyMayNeed) {
  const TestFolder folder;
  const Path file = folder / "file";
  const auto names = [&] {
    std::set<std::string> found;
    for (const auto& entry : fs::directory_iterator(folder.path().bytes()))
      found.insert(entry.path().filename());
    return found;
  };
  const auto remove = [&] { return files::remove(HeldItem::at(file).value()); };
  size_t mostNames = 0;
  const auto check = [&] {
    mostNames = std::max(mostNames, names().size());
    const TestClock clock(Date::now() + 25 * 60 * 60);
    EXPECT_TRUE(files::write(file, "next"));
    EXPECT_EQ(names(), std::set<std::string>({"file"}));
  };
  killAtEveryMoment([&] { EXPECT_TRUE(files::write(file, "content")); }, check);
  EXPECT_EQ(mostNames, 2u) << "a draft";
  killAtEveryMoment([&] { EXPECT_TRUE(remove()); }, check);

  // A draft of a moment ago, the only copy of something, and an item that got a name on the way out.
  const std::set<std::string> kept = {"file", ".pebblo-draft-new", ".pebblo-other", ".pebblo-removed-1-x"};
  for (const std::string& name : kept) folder.write(name);
  setModified(folder / ".pebblo-other", Date());
  EXPECT_TRUE(files::write(file, "last"));
  EXPECT_EQ(names(), kept);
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
    takeAwayCall(SYS_renameat2, EINVAL);
    check(TestFolder().makeFolder("there"));
  });
  EXPECT_TRUE(withoutSupport.succeeded());
}

TEST(Files, MovesEverythingAboutATreeBetweenVolumes) {
  const TestFolder folder;
  const OtherVolume there;
  const std::string odd = "line\nbreak \xE9\xFF";
  const Path tree = folder.makeFolder("tree");
  const Path file = folder.write("tree/" + odd, "content");
  folder.write("tree/read only/file");
  fs::create_symlink("../nowhere", (tree / "link").bytes());
  ASSERT_EQ(mkfifo((tree / "pipe").c_str(), 0640), 0);
  ASSERT_EQ(setxattr(file.c_str(), "user.origin", "web", 3, 0), 0);
  fs::permissions(file.bytes(), fs::perms(0751));
  const Path sparse = folder.write("tree/sparse", "start");
  ASSERT_EQ(truncate(sparse.c_str(), 200'000'000), 0);
  const timespec dates[] = {{1'000'000'000, 123'456'789}, {1'100'000'000, 987'654'321}};
  for (const char* name : {"link", "pipe", "read only", odd.c_str(), ""})
    ASSERT_EQ(utimensat(AT_FDCWD, (tree / name).c_str(), dates, AT_SYMLINK_NOFOLLOW), 0) << name;
  fs::permissions((tree / "read only").bytes(), fs::perms(0555));

  const Path moved = there / "moved";
  ASSERT_TRUE(files::move(tree, moved));
  EXPECT_FALSE(FileStatus::of(tree));
  EXPECT_TRUE(namesIn(folder.path()).empty());
  EXPECT_EQ(namesIn(there.path()), std::vector<std::string>{"moved"});
  EXPECT_EQ(contentOf(moved / odd), "content");
  // Older systems keep no such attributes in memory: the file counts more than they do.
  if (setxattr(there.path().c_str(), "user.test", "", 0, 0) == 0) {
    EXPECT_EQ(files::extendedAttribute(moved / odd, "origin"), "web");
  }
  EXPECT_EQ(permissionsOf(moved / odd), 0751);
  EXPECT_EQ(permissionsOf(moved / "pipe"), 0640);
  EXPECT_EQ(permissionsOf(moved / "read only"), 0555);
  fs::permissions((moved / "read only").bytes(), fs::perms(0755));  // So that anybody can remove it again.
  EXPECT_EQ(fs::read_symlink((moved / "link").bytes()), "../nowhere");
  EXPECT_EQ(FileStatus::of(moved / "sparse")->size, 200'000'000);
  EXPECT_LT(FileStatus::of(moved / "sparse")->allocatedSize, 1'000'000);
  for (const char* name : {"link", "pipe", "read only", odd.c_str(), ""}) {
    struct stat status;
    ASSERT_EQ(lstat((moved / name).c_str(), &status), 0) << name;
    EXPECT_EQ(status.st_mtim.tv_sec, dates[1].tv_sec) << name;
    EXPECT_EQ(status.st_mtim.tv_nsec, dates[1].tv_nsec) << name;
  }
}

TEST(Files, LeavesTheOriginalWholeWhenTheOtherVolumeIsFull) {
  const TestFolder folder;
  const OtherVolume there;
  folder.write("tree/a", "small");
  folder.write("tree/b", std::string(5000, 'b'));
  Fork mover([&] {
    limitFileSize(1000);
    EXPECT_EQ(files::move(folder / "tree", there / "tree").error().code, EFBIG);
  });
  EXPECT_TRUE(mover.succeeded());
  EXPECT_TRUE(namesIn(there.path()).empty());
  EXPECT_EQ(namesIn(folder.path()), std::vector<std::string>{"tree"});
  EXPECT_EQ(contentOf(folder / "tree/a"), "small");
  EXPECT_EQ(contentOf(folder / "tree/b").size(), 5000);
}

TEST(Files, MovesNothingBetweenVolumesThatItCouldNotRemove) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make a folder that belongs to someone else.";
  const TestFolder folder;
  const OtherVolume there;
  folder.write("tree/of root/file");
  for (const Path& own : {folder.path(), folder / "tree", there.path()})
    ASSERT_EQ(chown(own.c_str(), 65534, 65534), 0);
  Fork user([&] {
    ASSERT_EQ(setresuid(65534, 65534, 65534), 0);
    EXPECT_EQ(files::move(folder / "tree", there / "tree").error().code, EACCES);
  });
  EXPECT_TRUE(user.succeeded());
  EXPECT_EQ(contentOf(folder / "tree/of root/file"), "content");
  EXPECT_TRUE(namesIn(there.path()).empty());
}

TEST(Files, LosesNothingWhenAMoveBetweenVolumesIsKilled) {
  const TestFolder folder;
  const OtherVolume there;
  const auto isWhole = [](const Path& tree) {
    return itemExists(tree / "b/file") && contentOf(tree / "a") == "content"
           && contentOf(tree / "b/file") == "content";
  };
  const auto startAgain = [&] {
    for (const Path& tree : {folder / "tree", there / "tree"}) fs::remove_all(tree.bytes());
    for (const char* file : {"tree/a", "tree/b/file"}) folder.write(file);
  };
  startAgain();
  killAtEveryMoment([&] { static_cast<void>(files::move(folder / "tree", there / "tree")); },
                    [&] {
                      EXPECT_TRUE(isWhole(folder / "tree") || isWhole(there / "tree"));
                      startAgain();
                    });
}

TEST(Files, TakesAMoveBetweenVolumesBackWhenSomethingIsAddedMeanwhile) {
  if (FileStatus::of(TestFolder().path())->isOnSameVolumeAs(*FileStatus::of(OtherVolume().path())))
    GTEST_SKIP() << "This machine has one volume only.";
  const TestFolder folder;
  const OtherVolume there;
  folder.write("tree/file");
  int takenBackCount = 0;
  interruptAtEveryMoment(
      [&] {
        const auto moved = files::move(folder / "tree", there / "tree");
        if (!moved) EXPECT_EQ(moved.error().code, EBUSY);
      },
      [&] {
        if (folderExists(folder / "tree")) folder.write("tree/added", "meanwhile");
      },
      [&] {
        const bool isTakenBack = folderExists(folder / "tree");
        takenBackCount += isTakenBack;
        const Path here = isTakenBack ? folder.path() : there.path();
        EXPECT_EQ(namesIn(here), std::vector<std::string>{"tree"});
        EXPECT_TRUE(namesIn(isTakenBack ? there.path() : folder.path()).empty());
        EXPECT_EQ(contentOf(here / "tree/file"), "content");
        if (isTakenBack) EXPECT_EQ(contentOf(here / "tree/added"), "meanwhile");
        for (const Path& tree : {folder / "tree", there / "tree"}) fs::remove_all(tree.bytes());
        folder.write("tree/file");
      });
  EXPECT_GT(takenBackCount, 0);
}

TEST(Files, MovesBetweenVolumesOnlyItsOwnWhereOthersSwapNames) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make what belongs to others.";
  const TestFolder folder;
  const OtherVolume there;
  const Path sides[] = {folder.path(), there.path()};
  const auto swapHidden = [&] {
    for (const Path& side : sides)
      for (const std::string& name : namesIn(side))
        if (name.starts_with('.'))
          ASSERT_EQ(renameat2(AT_FDCWD, (side / name).c_str(), AT_FDCWD, (side / "another").c_str(),
                              RENAME_EXCHANGE),
                    0);
  };
  const auto prepare = [&] {
    for (const Path& side : sides) {
      for (const std::string& name : namesIn(side)) fs::remove_all((side / name).bytes());
      fs::create_directory((side / "another").bytes());
      ASSERT_TRUE(files::write(side / "another/file", "another's"));
      ASSERT_EQ(chown((side / "another").c_str(), 65534, 65534), 0);
    }
    folder.write("tree/file", "content");
  };
  const auto check = [&] {
    int othersCount = 0, wholeCount = 0;
    for (const Path& side : sides) {
      for (const auto& entry : fs::recursive_directory_iterator(side.bytes())) {
        if (!entry.is_regular_file()) continue;
        const Path file(entry.path());
        const bool isOthers = contentOf(file) == "another's";
        EXPECT_EQ(FileStatus::of(file.parent())->isOwn(), !isOthers) << entry.path();
        ++(isOthers ? othersCount : wholeCount);
      }
    }
    EXPECT_EQ(othersCount, 2);
    EXPECT_GE(wholeCount, 1);
    prepare();
  };
  prepare();
  interruptAtEveryMoment([&] { static_cast<void>(files::move(folder / "tree", there / "tree")); }, swapHidden,
                         check);
}

TEST(Files, ResolvesLinksAsFarAsThePathExists) {
  const TestFolder folder;
  const Path real = folder.makeFolder("real");
  fs::create_directory_symlink("real", (folder / "link").bytes());
  fs::create_symlink("nowhere", (folder / "dangling").bytes());
  EXPECT_EQ(files::realPath(folder / "link"), real);
  EXPECT_EQ(files::realPath(folder / "link/new").error().code, ENOENT);
  const std::pair<const char*, const char*> cases[] = {
      {"link", "real"},         {"link/new/item", "real/new/item"},  {"dangling", "dangling"},
      {"link/../real", "real"}, {"link/new/../other", "real/other"}, {"dangling/new", "dangling/new"},
  };
  for (const auto& [path, expected] : cases)
    EXPECT_EQ(files::resolvingLinks(folder / path), folder / expected) << path;
  EXPECT_EQ(files::resolvingLinks(Path("/missing/x")), Path("/missing/x"));
}

TEST(Files, ReadsAttributesThroughLinks) {
  const TestFolder folder;
  const Path file = folder / "file";
  ASSERT_TRUE(files::write(file, ""));
  fs::create_symlink("file", (folder / "link").bytes());
  ASSERT_EQ(setxattr(file.c_str(), "user.com.example.a", "value", 5, 0), 0);
  ASSERT_EQ(setxattr(file.c_str(), "user.empty", "", 0, 0), 0);
  EXPECT_EQ(files::extendedAttribute(folder / "link", "com.example.a"), "value");
  EXPECT_EQ(files::extendedAttribute(file, "empty"), std::nullopt);
  EXPECT_EQ(files::extendedAttribute(file, "missing"), std::nullopt);
}
