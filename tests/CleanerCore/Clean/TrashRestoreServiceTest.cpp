/*
 * Moves things to the Trash and checks what restoring does with them, on a made-up home and on
 * disks mounted for the purpose. Most tests go the same way: make an item, clean it to get a
 * CleanedItem, change something around it, then restore and look at both the result and the disk.
 * A CleanedItem ties the former place to the place in the Trash and to the identity found there,
 * and tests alter one of these to provoke a refusal. Tests that mount do so in a forked process
 * with mounts of its own. Others cut restoring short at many moments and check that the item is
 * still in one of its two places.
 */
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <unistd.h>

#include "CleanupHome.h"
#include "foundation/FileStatus.h"
#include "foundation/Trash.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class TrashRestoreServiceTest : public testing::Test {
 protected:
  // Returns the path of the file, not of the folder around it. Tests that want a folder as the
  // item climb up with parent(), as in cache("build/one").parent().
  Path cache(std::string_view name, std::string_view content = "content") const {
    return home_.write("Library/Caches/" + std::string(name), content);
  }
  // The check is an EXPECT because gtest allows ASSERT only in functions that return nothing. If
  // nothing was cleaned, at(0) throws and ends the test, where [0] would read past the end.
  CleanedItem trashed(const Path& path) const {
    const auto result = home_.clean({home_.candidate(path)});
    EXPECT_THAT(result.cleanedItems, SizeIs(1)) << path.bytes();
    return result.cleanedItems.at(0);
  }
  // Compares the whole text of the reason, so it also fixes which check speaks first when several
  // would refuse. The ASSERT guards the [0] below it, but leaves only this helper: the calling
  // test goes on.
  void expectRefused(const CleanedItem& item, const std::string& reason) const {
    const auto result = home_.restore({item});
    EXPECT_THAT(result.restoredItems, IsEmpty());
    ASSERT_THAT(result.failedItems, SizeIs(1));
    EXPECT_EQ(result.failedItems[0].reason, reason);
    EXPECT_EQ(result.failedItems[0].cleanedItem, item);
  }

  const CleanupHome home_;
};

}  // namespace

TEST_F(TrashRestoreServiceTest, PutsEverythingBackAsItWas) {
  // Two steps up from the file is the folder app, so a whole tree is moved. The file's name holds
  // a line break and two bytes that are not valid UTF-8, so names have to be kept as plain bytes.
  const Path item = cache("app/inner/line\nbreak \xE9\xFF").parent().parent();
  // The target does not exist, so the link comes back only if it is handled as an entry of its own
  // and not followed.
  fs::create_symlink("nowhere", (item / "link").bytes());
  fs::permissions((item / "inner").bytes(), fs::perms(0750));
  // Gives one line for each entry below the folder. The inode is part of it, so a copy with the
  // same content, times and permissions would still be noticed. The lines are sorted because a
  // folder may list its entries in any order.
  const auto describe = [&] {
    std::vector<std::string> lines;
    for (const auto& entry : fs::recursive_directory_iterator(item.bytes())) {
      const auto status = FileStatus::of(Path(entry.path())).value();
      lines.push_back(entry.path().native() + toJson(status.modified).write().value()
                      + std::to_string(status.permissions) + std::to_string(status.inode));
    }
    std::ranges::sort(lines);
    return lines;
  };
  const auto before = describe();
  // The listing leaves out the folder it starts from, so the identity of that folder is compared
  // separately.
  const auto identity = FileResourceIdentity::of(item);
  const CleanedItem cleaned = trashed(item);
  EXPECT_EQ(home_.restore({cleaned}).restoredItems, (std::vector{RestoredCleanedItem{cleaned, item}}));
  EXPECT_EQ(describe(), before);
  EXPECT_EQ(FileResourceIdentity::of(item), identity);
  // Each item in the Trash has a note in info, beside the folder files. A note left behind would
  // speak of something that is no longer there.
  EXPECT_TRUE(fs::is_empty((Trash::ofHome().folder().parent() / "info").bytes()));
}

// All 600 items travel in one call each way, so the notes of a large batch have to be gone as
// well, not just that of a single item.
TEST_F(TrashRestoreServiceTest, LeavesNoNoteOfManyThings) {
  std::vector<CleanupCandidate> candidates;
  for (int number = 0; number < 600; ++number)
    candidates.push_back(home_.candidate(cache(std::to_string(number))));
  const auto cleaned = home_.clean(candidates).cleanedItems;
  EXPECT_THAT(home_.restore(cleaned).restoredItems, SizeIs(600));
  EXPECT_TRUE(fs::is_empty((Trash::ofHome().folder().parent() / "info").bytes()));
}

// The folder build goes to the Trash twice, holding one and then two, so the second needs another
// name there. A third build then stands in the old place and has to win over both.
TEST_F(TrashRestoreServiceTest, KeepsBothOfTwoFoldersWithOneName) {
  const Path build = cache("build/one").parent();
  const CleanedItem first = trashed(build);
  cache("build/two");
  const CleanedItem second = trashed(build);
  cache("build/three");
  expectRefused(first, refusal(CleaningError::restoreDestinationExists, build));
  EXPECT_TRUE(itemExists(build / "three"));

  fs::remove_all(build.bytes());
  // The order decides: second goes back first and takes the free place, so first now finds it
  // occupied. It has to stay in the Trash, and the two folders must not be merged.
  const auto result = home_.restore({second, first});
  EXPECT_THAT(result.restoredItems, SizeIs(1));
  EXPECT_THAT(result.failedItems, SizeIs(1));
  EXPECT_TRUE(itemExists(build / "two"));
  EXPECT_TRUE(itemExists(*first.destinationURL / "one"));
}

TEST_F(TrashRestoreServiceTest, BringsItemsBackFromTheTrashOfTheirOwnDisk) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    // This has to come before the first mount, so that the mounts stay within this process.
    startPrivateMounts();
    const Path disk = home_.makeFolder("disk");
    CleanupScope scope = home_.scope();
    std::vector<CleanedItem> cleaned;
    // Each call mounts a new, empty tmpfs, so the items get new identities, and candidates, scope
    // and cleaned all have to be made again. The scope is built last because its root,
    // disk/projects, does not exist until the files are written.
    const auto mountAndClean = [&] {
      ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
      std::vector<CleanupCandidate> candidates;
      for (const char* file : {"disk/projects/one/file", "disk/projects/two/file"}) {
        const Path item = home_.write(file).parent();
        candidates.push_back(
            CleanupCandidate::make({.url = item, .resourceIdentity = FileResourceIdentity::of(item)}));
      }
      scope = CleanupScope({ScanLocation::make({.rootURL = disk / "projects"})});
      cleaned = CleaningService().clean(candidates, scope, CleaningMode::moveToTrash).cleanedItems;
      ASSERT_THAT(cleaned, SizeIs(2));
      // Renaming works only within one file system, so an item can be moved without copying only
      // to a Trash on its own disk.
      EXPECT_TRUE(disk.holds(*cleaned[0].destinationURL));
    };
    mountAndClean();
    EXPECT_THAT(TrashRestoreService::restore(cleaned, scope).restoredItems, SizeIs(2));
    EXPECT_EQ(contentOf(disk / "projects/one/file"), "content");
    // A plain umount fails while anything on the disk is open, so this also shows that restoring
    // left nothing open there.
    ASSERT_EQ(umount(disk.c_str()), 0);

    mountAndClean();
    int refusedCount = 0;
    // The first function is the work, the second the interruption, and the third checks and
    // prepares the next round. The disk is taken away with MNT_DETACH because restoring may have
    // files open on it at that moment, which would make a plain umount fail.
    interruptAtEveryMoment(
        [&] {
          for (const auto& failed : TrashRestoreService::restore(cleaned, scope).failedItems) {
            EXPECT_EQ(failed.cause, ItemCause::diskMissing) << failed.reason;
            // The mark lies in the home, outside the disk, so it is still there once the disk is
            // gone.
            home_.write("refused");
          }
        },
        [&] { ASSERT_EQ(umount2(disk.c_str(), MNT_DETACH), 0); },
        [&] {
          // Removing gives true only if the mark was there, so a round adds 1 at most, even if
          // both items were refused. The result of the umount2 below is ignored because the disk
          // may already be gone.
          refusedCount += fs::remove((home_ / "refused").bytes());
          umount2(disk.c_str(), MNT_DETACH);
          mountAndClean();
        });
    // Without at least one refusal, the check of the cause above would never have run.
    EXPECT_GT(refusedCount, 0);
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashRestoreServiceTest, PutsThingsBackForGoodWhereADiskStoresEachFolderOnItsOwn) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  Fork process([&] {
    startPrivateMounts();
    // The disk is mounted over the caches before anything is written, or the files would end up
    // hidden beneath it.
    mountDisk(home_.caches, 20, false);
    std::vector<CleanedItem> items;
    for (const char* name : {"one", "two"})
      items.push_back(trashed(home_.makeFolder("Library/Caches/" + std::string(name) + "/build")));
    // Writes out everything up to the move to the Trash. There is no such call between restoring
    // and pulling the disk out, so the restore itself has to see to it that its moves last. The
    // two items come from different folders, and both of these have to be stored.
    ASSERT_EQ(syncfs(Descriptor::openFolder(home_.caches)->get()), 0);
    EXPECT_THAT(home_.restore(items).restoredItems, SizeIs(2));
    pullOut(home_.caches);
    plugInAgain(home_.caches);
    for (const CleanedItem& item : items) EXPECT_TRUE(itemExists(item.candidate.url));
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashRestoreServiceTest, RefusesWhatIsNotTheItemThatWentToTheTrash) {
  const Path item = cache("item");
  const CleanedItem cleaned = trashed(item);
  const Path place = *cleaned.destinationURL;

  CleanedItem changed = cleaned;
  changed.restoreSourceIdentity = {};
  expectRefused(changed, refusal(CleaningError::missingRestoreSourceIdentity, place));
  changed = cleaned;
  changed.destinationURL = {};
  expectRefused(changed, refusal(CleaningError::restoreDestinationMissing, item));
  // Only what lies directly in the files folder of a Trash is accepted. Tried here are a file
  // outside it, the home, the files folder itself, and something deeper inside a trashed folder.
  for (const Path& elsewhere : {home_.write("Documents/file"), home_.path(), place.parent(),
                                home_.write(".local/share/Trash/files/folder/inside")}) {
    changed.destinationURL = elsewhere;
    expectRefused(changed, refusal(CleaningError::diskMissing, elsewhere));
  }

  // The item is moved aside, not deleted. It keeps its inode in use, so the new file written to
  // the same place below cannot get the same one by chance and pass for it.
  fs::rename(place.bytes(), (home_ / "aside").bytes());
  expectRefused(cleaned, refusal(CleaningError::restoreDestinationMissing, place));
  fs::create_symlink("nowhere", place.bytes());
  expectRefused(cleaned, refusal(CleaningError::restoreDestinationMissing, place));
  fs::remove(place.bytes());
  home_.write(".local/share/Trash/files/item");
  expectRefused(cleaned, refusal(CleaningError::restoreDestinationMissing, place));
  EXPECT_FALSE(itemExists(item));
}

TEST_F(TrashRestoreServiceTest, RefusesAPlaceThatIsNoLongerWhatItWas) {
  const Path item = cache("app/cache/item"), parent = item.parent();
  const CleanedItem cleaned = trashed(item);
  // A link that leads nowhere still occupies the place, though a check that follows links would
  // call it free.
  fs::create_symlink("nowhere", item.bytes());
  expectRefused(cleaned, refusal(CleaningError::restoreDestinationExists, item));
  fs::remove(item.bytes());
  fs::rename(parent.bytes(), (parent.parent() / "real").bytes());
  expectRefused(cleaned, refusal(CleaningError::folderMissing, parent));
  // A parent folder that is gone is not made again by the restore.
  EXPECT_FALSE(itemExists(parent));
  // The link leads to the very folder the item came from, and is refused all the same. The next
  // link leads out of the allowed locations, and there the reason names the place it really leads
  // to, Documents/item.
  fs::create_directory_symlink("real", parent.bytes());
  expectRefused(cleaned, refusal(CleaningError::symbolicLink, parent));
  fs::remove(parent.bytes());
  fs::create_directory_symlink(home_.makeFolder("Documents").bytes(), parent.bytes());
  expectRefused(cleaned, refusal(CleaningError::pathNotAllowed, home_ / "Documents/item"));

  // Made so that the refusal below comes from the rule about places and not from a folder that
  // does not exist.
  home_.makeFolder("Library/Mail");
  for (const auto& [forbidden, why] : {std::pair("Library/Mail/letter", CleaningError::pathNotAllowed),
                                       {"Documents/file", CleaningError::pathNotAllowed},
                                       {"", CleaningError::restoreDestinationExists},
                                       {"Library/Caches", CleaningError::restoreDestinationExists}}) {
    // The item in the Trash stays genuine and only the place to put it is changed. The empty name
    // stands for the home itself, which exists, as does Library/Caches, so these two are refused
    // as occupied.
    CleanedItem crafted = cleaned;
    crafted.candidate.url = (home_ / forbidden).standardized();
    expectRefused(crafted, refusal(why, crafted.candidate.url));
  }
  EXPECT_TRUE(itemExists(*cleaned.destinationURL));
}

TEST_F(TrashRestoreServiceTest, PutsThingsBackIntoAFolderThatWasMadeAnew) {
  // For anyone but root both rounds use the same owner.
  const uid_t colleague = getuid() == 0 ? 65534 : getuid();  // Only root can try it with another one.
  for (const uid_t owner : {getuid(), colleague}) {
    const Path item = cache("app/file").parent();
    ASSERT_EQ(chown(home_.caches.c_str(), owner, owner), 0);
    const auto candidate = home_.candidate(item);
    // The scope is made while the old folder is still there. By the time of the restore, another
    // folder with another identity stands at that path, and only the owner is the same.
    const CleanupScope scope = home_.scope();
    const auto cleaned = CleaningService().clean({candidate}, scope, CleaningMode::moveToTrash).cleanedItems;
    fs::rename(home_.caches.bytes(), (home_ / ("Library/of " + std::to_string(owner))).bytes());
    fs::create_directory(home_.caches.bytes());
    // A new folder belongs to whoever runs the test, so it has to be given to the owner of the old
    // one again.
    ASSERT_EQ(chown(home_.caches.c_str(), owner, owner), 0);
    EXPECT_THAT(TrashRestoreService::restore(cleaned, scope).restoredItems, SizeIs(1));
    EXPECT_TRUE(itemExists(item / "file"));
  }
}

TEST_F(TrashRestoreServiceTest, PutsThingsBackOnlyIntoAFolderOfTheSameOwner) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make what belongs to others.";
  const auto giveToNobody = [](const Path& folder) { ASSERT_EQ(chown(folder.c_str(), 65534, 65534), 0); };
  const Path own = cache("own/item"), theirs = cache("theirs/item");
  giveToNobody(theirs.parent());
  const CleanupScope scope = home_.scope();
  const std::vector cleaned = {trashed(own), trashed(theirs)};
  const Path aside = home_ / "Library/aside";
  fs::rename(home_.caches.bytes(), aside.bytes());
  // The empty name stands for Library/Caches itself, so both the top folder and own change hands.
  // Before, own belonged to root.
  for (const char* each : {"", "own"}) giveToNobody(home_.makeFolder("Library/Caches/" + std::string(each)));
  const auto refused = TrashRestoreService::restore({cleaned[0]}, scope);
  ASSERT_THAT(refused.failedItems, SizeIs(1));
  EXPECT_EQ(refused.failedItems[0].reason, "The folder it came from belongs to another user now: nobody");

  // With the old folders back, both items return, even the one whose folder belongs to nobody. A
  // foreign owner is no obstacle as long as it is the same one as before.
  fs::remove_all(home_.caches.bytes());
  fs::rename(aside.bytes(), home_.caches.bytes());
  EXPECT_THAT(TrashRestoreService::restore(cleaned, scope).restoredItems, SizeIs(2));
}

TEST_F(TrashRestoreServiceTest, SaysWhetherItWasCancelled) {
  const CleanedItem cleaned = trashed(cache("item"));
  const auto restore = [&](std::vector<CleanedItem> items) {
    return Task::detached(TaskPriority::utility,
                          [&, items] {
                            // The task cancels itself before it restores, so the outcome does not
                            // depend on timing.
                            Task::cancelCurrent();
                            return home_.restore(items);
                          })
        .wait();
  };
  // The whole result is compared, so the item may be listed neither as restored nor as failed. An
  // empty list still reports the cancelling, and without one it reports none.
  EXPECT_EQ(restore({cleaned}), RestoreResult{.wasCancelled = true});
  EXPECT_EQ(restore({}), RestoreResult{.wasCancelled = true});
  EXPECT_FALSE(home_.restore({}).wasCancelled);
}

TEST_F(TrashRestoreServiceTest, LosesNothingOnADriveThatDoesNotKnowWhatItsServerDid) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    const Path drive = home_.makeFolder("drive"), film = drive / "folder/film";
    if (!mountForgetfulDrive(drive)) return;
    const Path trashed = Trash::holding(film.parent())->folder() / "film";
    // This item is put together by hand from what lies in the Trash of the drive, without any
    // cleaning before it.
    const CleanedItem item = {.candidate = CleanupCandidate::make({.url = film}),
                              .destinationURL = trashed,
                              .restoreSourceIdentity = FileResourceIdentity::of(trashed)};
    const CleanupScope scope({ScanLocation::make({.rootURL = film.parent()})});
    // Repeated because a later attempt meets whatever the failed one before it left behind.
    for (int press = 0; press < 3; ++press) {
      const auto result = TrashRestoreService::restore({item}, scope);
      ASSERT_THAT(result.failedItems, SizeIs(1));
      EXPECT_EQ(result.failedItems[0].reason, "Input/output error");
      EXPECT_FALSE(itemExists(drive / "lost")) << press;
    }
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashRestoreServiceTest, PutsBackWhatCouldNotGoBackBefore) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  // Nobody knows where the second keeps its files: it may be a drive.
  for (const char* type : {"tmpfs", "ramfs"}) {
    Fork process([&] {
      startPrivateMounts();
      ASSERT_EQ(mount("none", home_.path().c_str(), type, 0, nullptr), 0);
      // Linux allows names of at most 255 bytes, so nothing can be added to this one, not even for
      // a moment while it is moved.
      const Path file = cache(std::string(255, 'x'));
      const CleanedItem item = trashed(file);
      const auto makeReadOnly = [&](unsigned long flag) {
        ASSERT_EQ(mount("none", home_.path().c_str(), nullptr, MS_REMOUNT | flag, nullptr), 0);
      };
      makeReadOnly(MS_RDONLY);
      expectRefused(item, "Read-only file system");
      makeReadOnly(0);
      EXPECT_THAT(home_.restore({item}).restoredItems, SizeIs(1));
      EXPECT_EQ(contentOf(file), "content");
      // Exactly one entry means that neither the refused attempt nor the successful one left
      // anything beside the file.
      EXPECT_EQ(std::distance(fs::directory_iterator(home_.caches.bytes()), {}), 1);
    });
    EXPECT_TRUE(process.succeeded()) << type;
  }
}

TEST_F(TrashRestoreServiceTest, GivesNothingAStrangeNameWhenItsOwnIsTakenMeanwhile) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    const auto mountDrive = [&](unsigned long flags) {
      ASSERT_EQ(mount("none", home_.caches.c_str(), "ramfs", flags, nullptr), 0);
    };
    mountDrive(0);
    const Path film = cache("film");
    CleanedItem item = trashed(film);
    interruptAtEveryMoment(
        [&] {
          mountDrive(MS_REMOUNT | MS_RDONLY);
          home_.restore({item});
          mountDrive(MS_REMOUNT);
          home_.restore({item});
        },
        [&] { std::ofstream(film.bytes(), std::ios::app) << " and newer"; },
        [&] {
          // If the film does not start with "content", the newcomer has the place, and the item
          // must still be in the Trash.
          EXPECT_TRUE(contentOf(film).starts_with("content") || itemExists(*item.destinationURL));
          EXPECT_EQ(std::distance(fs::directory_iterator(home_.caches.bytes()), {}), 2) << "with the Trash";
          // A ramfs loses its content when it is unmounted, so the next round starts empty. The
          // new item is stored in the variable that the work above uses by reference.
          ASSERT_EQ(umount(home_.caches.c_str()), 0);
          mountDrive(0);
          item = trashed(cache("film"));
        });
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashRestoreServiceTest, LosesNothingWheneverItIsKilled) {
  std::vector<CleanupCandidate> candidates;
  for (const char* name : {"one", "two"})
    candidates.push_back(home_.candidate(cache(std::string(name) + "/build/file", name).parent()));
  std::vector<CleanedItem> items = home_.clean(candidates).cleanedItems;
  const Trash trash = Trash::ofHome();
  killAtEveryMoment([&] { home_.restore(items); },
                    [&] {
                      for (const CleanedItem& item : items) {
                        const Path &original = item.candidate.url, &trashed = *item.destinationURL;
                        // An item that is not back yet must still be in the Trash with a note that
                        // names its old place, so that it can be moved back by hand.
                        if (!itemExists(original)) {
                          EXPECT_EQ(trash.originalPath(trashed), original);
                          EXPECT_TRUE(trash.moveBack(trashed, original));
                        }
                        EXPECT_EQ(FileResourceIdentity::of(original), item.candidate.resourceIdentity);
                        trash.forget(trashed);
                      }
                      // The same candidates can be used again only because the identities were
                      // found unchanged just before.
                      items = home_.clean(candidates).cleanedItems;
                      ASSERT_THAT(items, SizeIs(2));
                    });
}
