#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;

TEST(FileStatus, NeverMistakesALinkForWhatItLeadsTo) {
  const TestFolder folder;
  const Path file = folder.write("file", "12345"), toFile = folder / "to file";
  const Path toFolder = folder / "to folder", dangling = folder / "dangling", loop = folder / "loop";
  fs::create_symlink("file", toFile.bytes());
  fs::create_directory_symlink(".", toFolder.bytes());
  fs::create_symlink("nothing", dangling.bytes());
  fs::create_symlink("loop", loop.bytes());

  const auto descriptor = Descriptor::open(folder.path(), O_RDONLY);
  for (const Path& link : {toFile, toFolder, dangling, loop}) {
    EXPECT_TRUE(FileStatus::of(link)->isLink()) << link.bytes();
    EXPECT_TRUE(FileStatus::ofEntry(std::string(link.name()).c_str(), descriptor->get())->isLink());
  }
  EXPECT_TRUE(FileStatus::followingLinks(toFile)->isSameItemAs(*FileStatus::of(file)));
  EXPECT_TRUE(
      FileStatus::followingLinks(toFolder)->isSameItemAs(*FileStatus::ofDescriptor(descriptor->get())));
  EXPECT_EQ(FileStatus::followingLinks(loop).error(), (FileError{ELOOP, loop}));

  EXPECT_TRUE(itemExists(toFile) && itemExists(toFolder));
  EXPECT_FALSE(itemExists(dangling) || itemExists(loop));
  EXPECT_TRUE(folderExists(toFolder));
  EXPECT_FALSE(folderExists(toFile) || folderExists(dangling));
}

TEST(FileStatus, TellsContentFromSpaceOnDisk) {
  const TestFolder folder;
  const Path sparse = folder.write("sparse", "x");
  fs::resize_file(sparse.bytes(), 50'000'000);
  fs::create_hard_link(sparse.bytes(), (folder / "other name").bytes());
  const auto status = FileStatus::of(sparse);
  EXPECT_EQ(status->size, 50'000'000);
  EXPECT_LT(status->allocatedSize, 1'000'000);
  EXPECT_EQ(status->linkCount, 2);

  const auto container = FileStatus::of(folder.path());
  EXPECT_EQ(container->size, 0);
  EXPECT_EQ(container->allocatedSize, 0);
}

TEST(FileStatus, KeepsDatesToTheLastBit) {
  const TestFolder folder;
  const Path file = folder.write("file");
  const timespec times[] = {{1'700'000'000, 1}, {1'600'000'000, 123'456'789}};
  ASSERT_EQ(utimensat(AT_FDCWD, file.c_str(), times, 0), 0);
  const auto status = FileStatus::of(file);
  EXPECT_EQ(status->accessed, Date::fromTimespec(times[0]));
  EXPECT_EQ(status->modified, Date::fromTimespec(times[1]));
}
