/*
 * Checks when two looks at a file count as the same item and when they don't. An identity has to
 * survive another way of reaching the file, a write-back, storage as JSON and a move of its mount,
 * yet change with a new modification date, a remade folder or another disk. The tests work on real
 * files in a test folder; those that mount something do so in a child process.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <unistd.h>

#include "CleanerCore/Model/FileResourceIdentity.h"
#include "foundation/Descriptor.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"

namespace {

// Sets the access and modification dates alike. ASSERT_EQ returns from the function on failure,
// which only works in one that returns void.
void setModified(const Path& path, timespec date) {
  const timespec times[] = {date, date};
  ASSERT_EQ(utimensat(AT_FDCWD, path.c_str(), times, 0), 0);
}

}  // namespace

TEST(FileResourceIdentity, IsTheSameHoweverTheItemIsReached) {
  const TestFolder folder;
  const Path file = folder.write("sub/file");
  const auto identity = FileResourceIdentity::of(file);
  ASSERT_TRUE(identity);
  EXPECT_TRUE(identity->creationDate);

  const auto parent = Descriptor::holding(file.parent()).value();
  // The name is looked up from the open parent folder, not from the working directory.
  EXPECT_EQ(FileResourceIdentity::ofEntry("file", parent.get()), identity);
  EXPECT_EQ(FileResourceIdentity::ofDescriptor(Descriptor::holding(file)->get()), identity);
  EXPECT_EQ(FileResourceIdentity::of(folder / "missing"), std::nullopt);
}

TEST(FileResourceIdentity, SurvivesWriteBackAndStorage) {
  const TestFolder folder;
  const Path file = folder.write("file", std::string(100'000, 'x'));
  const auto before = FileResourceIdentity::of(file).value();
  // A file system that delays allocation can change a file's block count when the data is written
  // out. The identity must not depend on such a value.
  ASSERT_EQ(fsync(Descriptor::open(file, O_WRONLY)->get()), 0);
  EXPECT_EQ(FileResourceIdentity::of(file), before);

  // Goes through written text, so a number that lost digits on the way would show.
  const auto json = Json::parse(toJson(before).write().value()).value();
  EXPECT_EQ(fromJson<FileResourceIdentity>(json), before);
  EXPECT_EQ(fromJson<FileResourceIdentity>(JsonObject()), FileResourceIdentity());
}

TEST(FileResourceIdentity, ChangesWithAWriteThatKeepsTheSize) {
  const TestFolder folder;
  const Path file = folder.write("file", "one");
  setModified(file, {1'700'000'000, 123'456'000});
  const auto before = FileResourceIdentity::of(file);
  // One microsecond later than before, with the size unchanged, so dates rounded to milliseconds
  // would miss it.
  setModified(file, {1'700'000'000, 123'457'000});
  EXPECT_NE(FileResourceIdentity::of(file), before);
}

TEST(FileResourceIdentity, TellsAFolderFromTheOneThatHadItsNumberBefore) {
  const TestFolder folder;
  const auto make = [&] {
    const Path made = folder.makeFolder("made");
    // The file system may hand out the same number again, and with equal modification dates
    // neither of the two would tell the folders apart.
    setModified(made, {1'700'000'000, 0});
    return FileResourceIdentity::of(made);
  };
  const auto old = make();
  ASSERT_EQ(rmdir((folder / "made").c_str()), 0);
  EXPECT_NE(make(), old);
}

TEST(FileResourceIdentity, IsThatOfALinkNotOfItsTarget) {
  const TestFolder folder;
  const Path file = folder.write("file");
  const Path link = folder / "link";
  ASSERT_EQ(symlink(file.c_str(), link.c_str()), 0);
  EXPECT_NE(FileResourceIdentity::of(link)->fileResourceIdentifier,
            FileResourceIdentity::of(file)->fileResourceIdentifier);
  // The link now leads nowhere. Following it would fail, but the link itself still has an
  // identity.
  ASSERT_EQ(unlink(file.c_str()), 0);
  EXPECT_TRUE(FileResourceIdentity::of(link));
}

TEST(FileResourceIdentity, StaysWhenItsDiskIsMountedElsewhere) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  const TestFolder folder;
  const Path before = folder.makeFolder("ada"), now = folder.makeFolder("ada2");
  Fork process([&] {
    startPrivateMounts();
    ASSERT_EQ(mount("none", before.c_str(), "tmpfs", 0, nullptr), 0);
    folder.write("ada/file");
    const auto identity = FileResourceIdentity::of(before / "file");
    ASSERT_TRUE(identity);
    // MS_MOVE takes the same mounted file system to another folder, so only the path of the file
    // changes.
    ASSERT_EQ(mount(before.c_str(), now.c_str(), nullptr, MS_MOVE, nullptr), 0);
    EXPECT_EQ(FileResourceIdentity::of(now / "file"), identity);
  });
  // A check that fails in the child isn't recorded in this process, so its end has to be looked at
  // here.
  EXPECT_TRUE(process.succeeded());
}

TEST(FileResourceIdentity, TellsFilesOfTwoDisksApartThatHaveOneNumber) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  const TestFolder folder;
  Fork process([&] {
    startPrivateMounts();
    std::vector<FileResourceIdentity> identities;
    for (const char* disk : {"one", "other"}) {
      ASSERT_EQ(mount("none", folder.makeFolder(disk).c_str(), "tmpfs", 0, nullptr), 0);
      const Path file = folder.write(std::string(disk) + "/file");
      setModified(file, {1'700'000'000, 0});
      identities.push_back(FileResourceIdentity::of(file).value());
      // With the modification dates set alike and the creation dates cleared, the dates can't be
      // what tells the files apart.
      identities.back().creationDate = {};
    }
    // Both disks are new and went through the same steps, so their files should have one number.
    // Otherwise the next check would prove nothing about the disks.
    EXPECT_EQ(identities[0].systemFileNumber, identities[1].systemFileNumber);
    EXPECT_NE(identities[0], identities[1]);
  });
  EXPECT_TRUE(process.succeeded());
}
