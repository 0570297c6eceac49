/*
 * Compares what is said about volumes with what the system itself reports: their identity, name,
 * space, kind of disk and whether one is missing. Most tests mount something, so they first ask
 * whether that's allowed and skip otherwise. The mounting is done in a closure that a Fork runs
 * after `startPrivateMounts`, and the parent checks the result.
 */
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>
#include <sys/mount.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>

#include "foundation/ChildProcess.h"
#include "foundation/Descriptor.h"
#include "foundation/Volume.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"

TEST(Volume, IsTheSameForAllItsItems) {
  const TestFolder folder;
  // The target lies in /proc, which is another volume, so following the link would give a
  // different answer.
  std::filesystem::create_symlink("/proc/self", (folder / "link").bytes());
  const auto volume = Volume::holding(folder.path());
  ASSERT_TRUE(volume);
  EXPECT_EQ(Volume::holding(folder.write("file")), volume);
  EXPECT_EQ(Volume::holding(folder / "link"), volume) << "a link lies where its folder does";
  EXPECT_EQ(Volume::holding(folder / "missing").error(), (FileError{ENOENT, folder / "missing"}));
  // Neither the file nor its folder exists, so the answer comes from the nearest folder above that
  // does.
  EXPECT_EQ(Volume::around(folder / "missing/file"), volume);
  EXPECT_FALSE(Volume::around(Path())) << "and doesn't look for ever";
}

TEST(Volume, NoticesThatAnotherDiskTookThePlace) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestFolder folder;
  // The system's list of mounts writes blanks and line breaks as escapes, so this name shows
  // whether they're decoded.
  const Path place = folder.makeFolder("my disk\n");
  const auto check = [&] {
    startPrivateMounts();
    const auto outside = Volume::holding(place);
    // The number of the folder without a disk comes first, followed by those of the two disks that
    // are mounted there in turn.
    std::vector<std::uint64_t> numbers = {outside->number};
    for (int disk = 0; disk < 2; ++disk) {
      ASSERT_EQ(mount("none", place.c_str(), "tmpfs", 0, "size=1m"), 0);
      const auto volume = Volume::holding(place);
      EXPECT_EQ(volume->name, "my disk\n");
      EXPECT_EQ(volume->mountPoint, place);
      EXPECT_EQ(VolumeSpace::at(place)->totalBytes, 1024 * 1024);
      numbers.push_back(volume->number);
      ASSERT_EQ(umount(place.c_str()), 0);
    }
    // With both disks gone, the place belongs to the same volume as before.
    EXPECT_EQ(Volume::holding(place), outside);
    EXPECT_NE(numbers[0], numbers[1]);
    EXPECT_NE(numbers[1], numbers[2]) << "the system uses the mount's number again";
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(Volume, SaysWhetherItsDiskTurns) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  const TestFolder folder;
  const auto check = [&] {
    startPrivateMounts();
    for (const char* answer : {"0", "1"}) {
      const Path place = folder.makeFolder(answer);
      mountDisk(place, 4);
      struct stat status;
      ASSERT_EQ(stat(place.c_str(), &status), 0);
      // The system's own setting for the disk, found by its device number, as in
      // "/sys/dev/block/7:0/queue/rotational".
      const std::string setting = "/sys/dev/block/" + std::to_string(major(status.st_dev)) + ":"
                                  + std::to_string(minor(status.st_dev)) + "/queue/rotational";
      std::ofstream(setting) << answer;
      char now = 0;  // Containers let nobody change it.
      // Reads back what is really set, since the write may have had no effect, and compares with
      // that instead of `answer`.
      ASSERT_TRUE(std::ifstream(setting) >> now);
      EXPECT_EQ(Volume::holding(place)->isTurning, now == '1');
    }
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(Volume, MayNeverAnswerWhenItIsNoDiskOfThisMachine) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  const TestFolder folder;
  const Path local = folder.makeFolder("local"), server = folder.makeFolder("server");
  const BareDisk disk;
  const auto check = [&] {
    startPrivateMounts();
    if (!mountCrashedFolder(server)) return;
    EXPECT_TRUE(doubtfulMountAt(server));
    // The same kind of mount, but with a disk of this machine as its source, so it isn't doubtful.
    ASSERT_TRUE(mountCrashedFolder(local, disk.name)) << "as ntfs-3g shows one";
    EXPECT_FALSE(doubtfulMountAt(local));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(VolumeSpace, SaysWhatDfSays) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  const TestFolder folder;
  const Path disk = folder.makeFolder("disk"), other = folder.makeFolder("other"),
             shown = folder.makeFolder("shown");
  const auto check = [&] {
    startPrivateMounts();
    mountDisk(disk, 20);
    mountDisk(other, 10);
    // Makes the used space of the two disks differ, so mixing them up would show.
    folder.write("disk/film", std::string(3'000'000, 'x'));
    const Path inside = folder.makeFolder("disk/folder");
    // Shows a folder of the first disk at a second place, which must not make that disk count
    // twice.
    ASSERT_EQ(mount(inside.c_str(), shown.c_str(), nullptr, MS_BIND, nullptr), 0);

    const auto df = ChildProcess{
        Path("/usr/bin/df"),
        {"-B1", "--total", "--output=size,used,avail", disk.bytes(),
         other.bytes()}}.run();
    std::istringstream lines(df.value().output);
    // Skips the headings. Three rows follow: the first disk, the other one and their total.
    lines.ignore(1000, '\n');
    const auto expectNext = [&](const VolumeSpace& space) {
      std::int64_t size, used, available;
      lines >> size >> used >> available;
      EXPECT_EQ(space.totalBytes, size);
      EXPECT_EQ(space.freeBytes, available);
      EXPECT_GT(space.reservedBytes, 0);
      // What is neither free nor reserved is in use, which has to match the number that df prints.
      EXPECT_EQ(space.totalBytes - space.freeBytes - space.reservedBytes, used);
    };
    expectNext(VolumeSpace::at(disk).value());
    expectNext(VolumeSpace::at(other).value());
    // Three of these paths lie on the first disk and one doesn't exist, yet the sum must equal
    // df's total of two disks.
    expectNext(VolumeSpace::ofDisksHolding({shown, disk / "film", other, folder / "missing", inside}));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(Volume, MissesOnlyDisksThatAreMountedAtEveryStart) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestFolder folder;
  const Path home = folder.makeFolder("var/home"), table = folder / "fstab";
  for (const char* each : {"disk", "away", "by hand", "empty"})
    folder.makeFolder("var/home/" + std::string(each));
  // The table names one disk by way of this link and others by the real path, so both spellings
  // must lead to the same place.
  std::filesystem::create_symlink(home.bytes(), (folder / "home").bytes());
  std::filesystem::create_symlink((home / "away").bytes(), (home / "link").bytes());
  // A comment, a swap entry, a path through the link, a tab with a trailing slash, and an escaped
  // blank with `noauto`, which means the disk isn't mounted at the start.
  folder.write("fstab", "# " + home.bytes() + "/empty\nUUID=1 none swap sw 0 0\nLABEL=disk "
                            + folder.path().bytes() + "/home/disk ext4 defaults 0 2\n/dev/sdb1\t"
                            + home.bytes() + "/away/ ntfs nofail 0 0\n/dev/sr0 " + home.bytes()
                            + "/by\\040hand auto user,noauto 0 0\n");
  const auto check = [&] {
    startPrivateMounts();
    ASSERT_EQ(mount("none", (home / "disk").c_str(), "tmpfs", 0, nullptr), 0);
    // Covers the real table for this process alone.
    ASSERT_EQ(mount(table.c_str(), "/etc/fstab", nullptr, MS_BIND, nullptr), 0);
    // In turn: mounted, inside what is mounted, not mounted at the start, named only in a comment,
    // and the home folder itself.
    for (const char* each : {"disk", "disk/film", "by hand", "empty", "."})
      EXPECT_FALSE(isDiskMissingAt(home / each)) << each;
    // The disk for `away` is in the table but not mounted. That also holds for paths below it and
    // for a link to it.
    for (const char* each : {"away", "away/film", "link"}) EXPECT_TRUE(isDiskMissingAt(home / each)) << each;
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(Volume, IsCalledAfterTheDiskThoughAFolderOfItIsShownElsewhere) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestFolder folder;
  const Path disk = folder.makeFolder("windows"), home = folder.makeFolder("home");
  const Path shown = folder.makeFolder("home/Documents"), own = folder.makeFolder("home/Videos");
  const auto check = [&] {
    startPrivateMounts();
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
    ASSERT_EQ(mount(folder.makeFolder("windows/Users/me").c_str(), shown.c_str(), nullptr, MS_BIND, nullptr),
              0);
    // This folder is mounted as well, but comes from the same disk as the home folder, so it must
    // not be named.
    ASSERT_EQ(mount(folder.makeFolder("videos").c_str(), own.c_str(), nullptr, MS_BIND, nullptr), 0);
    // `Documents` shows part of the disk mounted at "windows", so that name is expected and not
    // "Documents". The empty path adds nothing.
    EXPECT_EQ(otherDisksHolding({shown / "letter", disk / "Users", own / "film", home, Path()}, home),
              std::set<std::string>{"windows"});
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(Volume, EndsWhereAnotherFolderOfTheSameDiskIsMounted) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const TestFolder folder;
  const Path source = folder.makeFolder("source"), shown = folder.makeFolder("shown");
  const auto check = [&] {
    startPrivateMounts();
    ASSERT_EQ(mount(source.c_str(), shown.c_str(), nullptr, MS_BIND, nullptr), 0);
    const auto first = Volume::holding(shown);
    // Both places show the same folder of one disk, so a number taken from the disk alone couldn't
    // tell them apart.
    EXPECT_NE(first->number, Volume::holding(source)->number);
    ASSERT_EQ(umount(shown.c_str()), 0);
    ASSERT_EQ(mount(source.c_str(), shown.c_str(), nullptr, MS_BIND, nullptr), 0);
    EXPECT_EQ(Volume::holding(shown), first) << "a stored number must hold after the next start";
  };
  EXPECT_TRUE(Fork(check).succeeded());
}
