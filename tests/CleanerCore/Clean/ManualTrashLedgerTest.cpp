/*
 * Checks the record of what the app itself moved to the Trash: that it agrees with the Trash and
 * the history after moves, restores and purges. The steps follow one order: a note of the intended
 * work, the work on the files, the record in history and ledger, and then settling the note.
 * Several tests break that order off by killing a child, cutting a disk's power or taking a disk
 * away, and then expect settleUnfinished to bring the records back in line. Others hand the ledger
 * a full disk, an unreadable file or several writers at once. Tests that mount or kill run in
 * forked children.
 */
#include <fcntl.h>
#include <filesystem>
#include <future>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

#include "CleanerCore/Trash/ManualTrashWorkRecorder.h"
#include "CleanerCore/Trash/TrashLook.h"
#include "CleanerCore/Trash/TrashPurgeRun.h"
#include "CleanupHome.h"
#include "foundation/FileLock.h"
#include "foundation/FileStatus.h"
#include "foundation/Trash.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// With the default file number, entries differ in place and date but share an identity. Tests that
// match by identity therefore have to pass numbers of their own.
ManualTrashLedgerEntry entryOf(const std::string& name, double movedAt, std::uint64_t fileNumber = 1) {
  return {.id = Uuid::random(),
          .trashPath = "/trash/" + name,
          .identity = {.systemFileNumber = fileNumber, .systemNumber = 1},
          .sizeBytes = 10,
          .movedAt = {movedAt}};
}

std::vector<std::string> placesOf(const ManualTrashLedger::Entries& ledger) {
  std::vector<std::string> places;
  for (const ManualTrashLedgerEntry& entry : ledger) places.push_back(entry.trashPath);
  return places;
}

/// A home in which cleanups are recorded as the screens do it.
class ManualTrashLedgerTest : public testing::Test {
 protected:
  // Checks with EXPECT, since ASSERT cannot be used in a function that returns a value; a failed
  // move is reported and the test goes on. The move is recorded without a note, so nothing is left
  // to settle.
  std::vector<CleanedItem> moveToTrash(const std::vector<Path>& items) const {
    std::vector<CleanupCandidate> candidates;
    for (const Path& item : items) candidates.push_back(home_.candidate(item));
    const auto result = home_.clean(candidates);
    EXPECT_THAT(result.failedItems, IsEmpty());
    recorder().recordClean(result, candidates, CleaningMode::moveToTrash);
    return result.cleanedItems;
  }
  ManualTrashLedger::Entries ledger() const { return store_.load().value(); }
  /// For one run.
  ManualTrashWorkRecorder recorder() const {
    return {history_, ManualTrashLedgerRecorder(store_), CleanupAuditSource::cleanupDashboard};
  }

  // Members are built in the order of their declaration. The home must come first, because the
  // store and the history then ask for their default places, which have to lie in this home and
  // not in that of the person running the test.
  const CleanupHome home_;
  const ManualTrashLedgerStore store_ = ManualTrashLedgerStore::standard().value();
  const Path file_ = store_.directory / "manual-trash-ledger.json";
  const CleanupAuditStore history_{CleanupAuditStore::defaultFileURL()};
};

}  // namespace

TEST(ManualTrashLedger, KeepsOneEntryForEachPlaceAndTheNewestOfAll) {
  ManualTrashLedger::Entries ledger;
  // Fills the ledger to its limit with dates from 100 upwards, so that entry "7" has the date 107
  // and is not the oldest.
  for (size_t index = 0; index < ManualTrashLedger::maximumEntryCount; ++index)
    ledger.push_back(entryOf(std::to_string(index), 100 + static_cast<double>(index)));
  // It replaces the entry for its place, and is the oldest then.
  auto merged = ManualTrashLedger::appending({entryOf("7", 1)}, ledger);
  ASSERT_THAT(merged, SizeIs(ManualTrashLedger::maximumEntryCount));
  EXPECT_EQ(merged.front().trashPath, "/trash/7");
  // One entry too many now, so the oldest has to go. That is "7" with the date 1, and "new" with
  // 50 comes to the front, ahead of those from 100 on.
  merged = ManualTrashLedger::appending({entryOf("new", 50)}, merged);
  ASSERT_THAT(merged, SizeIs(ManualTrashLedger::maximumEntryCount));
  EXPECT_EQ(merged.front().trashPath, "/trash/new");
}

TEST(ManualTrashLedger, FindsEntriesByTheVeryItem) {
  // The file numbers 1, 2 and 3 tell the entries apart.
  const ManualTrashLedger::Entries ledger = {entryOf("a", 1, 1), entryOf("b", 2, 2), entryOf("c", 3, 3)};
  // Another item got the name of "b" after the one that left; "a" was reached through a link.
  const std::vector<TrashItem> gone = {{.url = Path("/trash/b"), .identity = entryOf("b", 0, 9).identity},
                                       {.url = Path("/link/a"), .identity = ledger[0].identity}};
  // Identity decides, not the path: "b" stays because the item that is gone had the number 9 and
  // not 2, while "a" goes although it was reached by another path.
  EXPECT_THAT(placesOf(ManualTrashLedger::removing(gone, ledger)), ElementsAre("/trash/b", "/trash/c"));

  // Still the file number of "c", but with a new modification date, as a folder has when part of
  // its content is deleted.
  const FileResourceIdentity rest = {.systemFileNumber = 3, .systemNumber = 1, .modificationDate = Date{5}};
  // Only "c" comes with a remaining identity. "b" has none and must keep its entry as it was, as
  // must "a", which is not mentioned.
  const auto replaced = ManualTrashLedger::replacingRemains(
      {{.item = ledger[2].trashItem(), .remainingIdentity = rest, .isPartlyDeleted = true},
       {.item = ledger[1].trashItem()}},
      ledger);
  EXPECT_EQ(replaced[0], ledger[0]);
  EXPECT_EQ(replaced[1], ledger[1]);
  EXPECT_EQ(replaced[2], ledger[2].withRemainingIdentity(rest));
  // The 10 bytes no longer hold once part of the item is gone. The size starts again at 0 and is
  // marked as a lower bound.
  EXPECT_EQ(replaced[2].sizeBytes, 0);
  EXPECT_TRUE(replaced[2].isSizeLowerBound);
}

TEST_F(ManualTrashLedgerTest, FollowsItemsIntoTheTrashAndOut) {
  const std::string name = "no text \xFF é";
  const auto cleaned =
      moveToTrash({home_.write("Library/Caches/" + name), home_.write("Library/Caches/b/file").parent(),
                   home_.write("Library/Caches/c")});
  const auto entries = ledger();
  ASSERT_THAT(entries, SizeIs(3));
  struct stat status;
  ASSERT_EQ(stat(file_.c_str(), &status), 0);
  // The mask leaves the permission bits alone, without the file type. The ledger lists private
  // paths, so nobody but the owner may read it.
  EXPECT_EQ(status.st_mode & 0777, 0600U);

  for (const ManualTrashLedgerEntry& entry : entries)
    EXPECT_EQ(TrashLook().at(entry.trashItem()), TrashedState::whole) << entry.trashPath;

  const auto restored = home_.restore({cleaned[0]});
  EXPECT_THAT(restored.restoredItems, SizeIs(1));
  EXPECT_TRUE(recorder().recordRestore(restored, {cleaned[0]}).value().persistedEntries);
  EXPECT_THAT(ledger(), SizeIs(2));

  // Collected before the purge, since the ledger is empty afterwards and the last check needs the
  // same items once more.
  std::vector<TrashItem> rest;
  for (const ManualTrashLedgerEntry& entry : ledger()) rest.push_back(entry.trashItem());
  const auto result = TrashPurgeRun{
      TrashedItemPurger(TrashedItemPurger::SymbolicLinkHandling::refuse), [] { return false; },
      [](std::int64_t, std::int64_t) {
      }}.run(rest);
  EXPECT_THAT(result.purged, SizeIs(2));
  const auto write = recorder().recordPurge(result, TrashPurgeScope::itemsMovedFromApp);
  EXPECT_EQ(write.value().persistedEntries.value().front().trigger, CleanupAuditTrigger::manualTrashPurge);
  EXPECT_THAT(ledger(), IsEmpty());
  // A purge stopped before it deleted anything has nothing to tell, so there is no record even
  // though items were requested.
  EXPECT_FALSE(recorder().recordPurge({.requested = rest, .wasStopped = true}, TrashPurgeScope::wholeTrash));
}

TEST_F(ManualTrashLedgerTest, RecordsNothingWhenThereWasNothingToDo) {
  const auto early = home_.candidate(home_.write("Library/Caches/early"));
  // The candidate was taken while the file existed. The cleanup then finds nothing to move, and
  // such a run leaves no history entry.
  fs::remove(early.url.bytes());
  EXPECT_FALSE(recorder().recordClean(home_.clean({early}), {early}, CleaningMode::moveToTrash));

  const Path cache = home_.write("Library/Caches/cache");
  const auto cleaned = moveToTrash({cache});
  // Takes the place to which the item would return, so the restore fails for its one item and
  // nothing was changed.
  home_.write("Library/Caches/cache", "made anew by its program");
  const auto restored = home_.restore(cleaned);
  EXPECT_THAT(restored.failedItems, SizeIs(1));
  EXPECT_FALSE(recorder().recordRestore(restored, cleaned));
  EXPECT_THAT(history_.loadEntries(), SizeIs(1)) << "the move";
}

TEST_F(ManualTrashLedgerTest, KnowsWhatIsLeftAfterAPurgeThatWasKilled) {
  const Path trash = Trash::ofHome().folder();
  const auto prepare = [&] {
    // Two items reach the Trash: "build", a folder with three files at two depths that can be half
    // deleted, and "log", a single file that is either there or not.
    for (const char* file : {"build/a", "build/sub/b", "build/sub/c", "log"})
      home_.write("Library/Caches/" + std::string(file));
    moveToTrash({home_.caches / "build", home_.caches / "log"});
  };
  const auto purge = [&] {
    const auto recorder = this->recorder();
    std::vector<TrashItem> items;
    for (const ManualTrashLedgerEntry& entry : ledger()) items.push_back(entry.trashItem());
    // Written before the first deletion. If the run dies before settle, this note is what tells
    // the next start which items may be partly gone.
    const auto note = recorder.note({.purging = items});
    TrashPurgeRun run = {TrashedItemPurger(TrashedItemPurger::SymbolicLinkHandling::refuse),
                         [] { return false; }, [](std::int64_t, std::int64_t) {}};
    recorder.settle(note, recorder.recordPurge(run.run(items), TrashPurgeScope::itemsMovedFromApp));
  };
  prepare();
  EXPECT_TRUE(Fork([&] {
                // Makes fsync return 0 at once in this child. A killed process loses nothing that
                // it has written, so the test does not depend on the disk here.
                takeAwayCall(SYS_fsync, 0);  // Waiting for the disk would take most of the time.
                killAtEveryMoment(purge, [&] {
                  recorder().settleUnfinished();
                  for (const ManualTrashLedgerEntry& entry : ledger()) {
                    const Path item(entry.trashPath);
                    // If "build" still exists but "sub/c" does not, the deletion was under way and
                    // the entry must admit that its size is a lower bound. With "sub/c" in place
                    // nothing is demanded of the entry.
                    const bool isWhole = item.name() == "log" || itemExists(item / "sub/c");
                    EXPECT_TRUE(isWhole || !itemExists(item) || entry.isSizeLowerBound);
                  }
                  // A second purge must be able to finish what the killed one began, working from
                  // the settled ledger. After that, everything is set up anew for the next moment.
                  purge();
                  EXPECT_TRUE(fs::is_empty(trash.bytes()));
                  EXPECT_THAT(ledger(), IsEmpty());
                  prepare();
                });
              }).succeeded());
}

TEST_F(ManualTrashLedgerTest, TakesNothingForTheRestOfADeletionThatOthersHaveWrittenTo) {
  std::vector<Path> folders;
  for (const char* name : {"0", "a", "b", "c"})
    folders.push_back(home_.write("Library/Caches/" + std::string(name) + "/file").parent());
  moveToTrash(folders);
  UnfinishedTrashWork work;
  for (const ManualTrashLedgerEntry& entry : ledger()) work.purging.push_back(entry.trashItem());
  // Puts the items into a known order by path: 0, a, b, c.
  std::ranges::sort(work.purging, {}, &TrashItem::url);
  home_.write(".local/share/Tidewell/unfinished-work.json", toJson(work).write().value());  // As it once was.
  const Path trash = Trash::ofHome().folder();
  // Four states to tell apart: "a" is wholly gone, "b" is an emptied folder, and "0" and "c" have
  // each received a file that no deletion would add.
  fs::remove_all((trash / "a").bytes());
  fs::remove((trash / "b/file").bytes());
  home_.write(".local/share/Trash/files/0/letter");
  home_.write(".local/share/Trash/files/c/letter");

  const auto settle = [&] {
    recorder().settleUnfinished();
    return ledger();
  };
  // Settles on a second thread while this one does the same, so both compete for one note.
  auto other = std::async(std::launch::async, settle);
  for (const auto& entries : {settle(), other.get()}) {
    ASSERT_THAT(entries, SizeIs(3)) << "whoever comes second waits for the first";
    // Three of four entries remain, since "a" is gone. For "b" the emptied folder is accepted as
    // the rest of the deletion, while "0" and "c" keep their old identity and therefore count as
    // changed. Otherwise a later purge could delete somebody's letter.
    for (const ManualTrashLedgerEntry& entry : entries)
      EXPECT_EQ(TrashLook().at(entry.trashItem()),
                entry.trashPath.ends_with("b") ? TrashedState::partlyDeleted : TrashedState::changed);
  }
  EXPECT_FALSE(itemExists(store_.directory / "unfinished-work.json"));
}

TEST_F(ManualTrashLedgerTest, WaitsForTheDiskOnWhichAMoveWasKilled) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    // The second folder shows the same file system by a bind mount. It keeps the tmpfs and its
    // files alive while "disk" is unmounted.
    const Path disk = home_.makeFolder("disk"), parked = home_.makeFolder("parked");
    const auto show = [](const Path& from, const Path& at) {
      ASSERT_EQ(mount(from.c_str(), at.c_str(), nullptr, MS_BIND, nullptr), 0);
    };
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
    show(disk, parked);

    UnfinishedTrashWork work;
    // One folder lies on the disk that will go away and one in the home, so a single note covers
    // work that can be settled at different times.
    for (const char* place : {"disk/projects/build", "Library/Caches/log"})
      work.moving.push_back(home_.candidate(home_.write(std::string(place) + "/file").parent()));
    const CleanupScope scope({ScanLocation::make({.rootURL = disk / "projects"}), home_.locations[0]});
    // Moves without recording anything, which is the state a program leaves when it is killed
    // right after the move.
    EXPECT_THAT(CleaningService().clean(work.moving, scope, CleaningMode::moveToTrash).cleanedItems,
                SizeIs(2));
    // Writes the note by hand, so that the test can choose when the work began.
    const auto settle = [&](Date startedAt) {
      work.startedAt = startedAt;
      home_.write(".local/share/Tidewell/unfinished-work.json", toJson(work).write().value());
      recorder().settleUnfinished();
    };
    const auto hasNote = [&] { return itemExists(store_.directory / "unfinished-work.json"); };

    // From here on the path of the moved item leads nowhere, although the item still exists on the
    // parked file system.
    ASSERT_EQ(umount2(disk.c_str(), MNT_DETACH), 0);
    const bool isSilent = mountSilentFolder(disk);  // As a server that is off.
    settle(Date::now());
    // The item in the home is recorded at once. The note has to stay for the other, whose fate
    // cannot be known yet.
    EXPECT_THAT(ledger(), SizeIs(1));
    EXPECT_TRUE(hasNote());
    if (isSilent) ASSERT_EQ(umount2(disk.c_str(), MNT_DETACH), 0);
    // Now "disk" is a plain empty folder. Finding nothing there must not be taken as an answer, so
    // the history keeps its one entry.
    recorder().settleUnfinished();
    EXPECT_THAT(history_.loadEntries(), SizeIs(1));

    show(parked, disk);
    recorder().settleUnfinished();
    EXPECT_THAT(ledger(), SizeIs(2));
    const auto entries = history_.loadEntries();
    ASSERT_THAT(entries, SizeIs(2));
    // The work was settled in two parts, and each history entry counts its own item, not the two
    // of the whole note.
    for (const CleanupAuditEntry& entry : entries) EXPECT_EQ(entry.requestedItemCount, 1);
    EXPECT_FALSE(hasNote());

    ASSERT_EQ(umount2(disk.c_str(), MNT_DETACH), 0);
    // The disk is away again, but this time the work began forty days ago, and the note is dropped
    // without an answer.
    settle(Date::now() + -40.0 * 24 * 60 * 60);
    EXPECT_FALSE(hasNote()) << "nobody waits for ever";
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(ManualTrashLedgerTest, RecordsInTheHistoryAloneWhatALedgerOfALaterVersionCannotTake) {
  // A version above the one this code writes. Its content cannot be judged, so it must stay as it
  // is, byte for byte.
  const std::string later = R"({"schemaVersion": 2, "entries": []})";
  home_.write(".local/share/Tidewell/manual-trash-ledger.json", later);
  const auto candidate = home_.candidate(home_.write("Library/Caches/a"));
  const auto recorder = this->recorder();
  const auto note = recorder.note({.moving = {candidate}});
  const auto record = recorder.recordClean(home_.clean({candidate}), {candidate}, CleaningMode::moveToTrash);
  // The note is settled although the ledger took nothing. If it stayed, later starts would take up
  // this work again.
  recorder.settle(note, record);
  EXPECT_THAT(history_.loadEntries(), SizeIs(1));
  EXPECT_THAT(TrashWorkNote::leftovers(store_.directory), IsEmpty());
  EXPECT_EQ(contentOf(file_), later);
}

TEST_F(ManualTrashLedgerTest, MendsOnlyTheNotesOfWhatWasMovedFromHere) {
  const auto moved =
      moveToTrash({home_.write("Library/Caches/a/file").parent(), home_.write("Library/Caches/b")});
  const Trash trash = Trash::ofHome();
  // Empties the notes beside the trashed items, as they may be found after a power cut. File
  // managers could then no longer tell where the items came from.
  for (const CleanedItem& item : moved)
    home_.write(".local/share/Trash/info/" + std::string(item.destinationURL->name()) + ".trashinfo", "");
  // A file added later changes the folder's date, but it is still the folder that was moved, so
  // its note is mended.
  home_.write(".local/share/Trash/files/a/late");
  // The moved "b" leaves the Trash and another file takes its name. A mended note would send that
  // file to a place it never came from, so its original path must stay unknown.
  fs::rename(moved[1].destinationURL->bytes(), (home_ / "b").bytes());
  home_.write(".local/share/Trash/files/b", "another program's");
  ManualTrashLedgerRecorder(store_).mendNotes();
  EXPECT_EQ(trash.originalPath(*moved[0].destinationURL), moved[0].candidate.url);
  EXPECT_EQ(trash.originalPath(*moved[1].destinationURL), std::nullopt);
}

TEST_F(ManualTrashLedgerTest, ForgetsNothingThatAnotherDiskPutsBackIntoItsTrashAfterAPowerCut) {
  const bool canMakeDisks = itemExists(Path("/dev/loop-control")) && itemExists(Path("/sbin/mkfs.ext4"));
  if (!canMountPrivately() || !canMakeDisks) GTEST_SKIP() << "This machine lets no test make a disk.";
  Fork process([&] {
    startPrivateMounts();
    const Path disk = home_.makeFolder("disk"), image = home_ / "image", asCut = home_ / "as cut";
    // Paths are put in single quotes for the shell, since one of them contains a space.
    const auto run = [](const std::string& command) { ASSERT_EQ(system(command.c_str()), 0) << command; };
    const auto plugIn = [&](const Path& which) {
      run("mount -o loop '" + which.bytes() + "' '" + disk.bytes() + "'");
    };
    run("truncate -s 16M '" + image.bytes() + "' && /sbin/mkfs.ext4 -q '" + image.bytes() + "'");
    plugIn(image);
    const auto candidate = home_.candidate(home_.write("disk/projects/build/file").parent());
    const CleanupScope scope({ScanLocation::make({.rootURL = disk / "projects"})});
    const auto moved = CleaningService().clean({candidate}, scope, CleaningMode::moveToTrash);
    recorder().recordClean(moved, {candidate}, CleaningMode::moveToTrash);
    ASSERT_THAT(ledger(), SizeIs(1));
    // Brings the move to the disk image. Without this the copy made later might not contain the
    // move at all, and the test would show nothing.
    ASSERT_EQ(syncfs(Descriptor::openFolder(disk).value().get()), 0);

    recorder().recordRestore(TrashRestoreService::restore(moved.cleanedItems, scope), moved.cleanedItems);
    // Copies the image while it is still mounted, so the copy holds just what had reached the disk
    // by then, as after a power cut.
    fs::copy_file(image.bytes(), asCut.bytes());
    ASSERT_EQ(umount(disk.c_str()), 0);
    plugIn(asCut);
    // The ledger has forgotten the item, so the restore itself must already be on the disk. Had it
    // still been in memory, the copy would show the item back in the Trash with no entry for it.
    EXPECT_THAT(ledger(), IsEmpty());
    EXPECT_TRUE(itemExists(candidate.url));
    ASSERT_EQ(umount(disk.c_str()), 0);
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(ManualTrashLedgerTest, MixesUpNoTwinsAfterAPowerCut) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    // It keeps no dates of creation. On others, things made within some milliseconds have the same.
    ASSERT_EQ(mount("none", home_.path().c_str(), "ramfs", 0, nullptr), 0);
    UnfinishedTrashWork work;
    for (const char* name : {"a", "b", "c"}) {
      // The three files have one byte each and get the same date, so neither size nor dates tell
      // them apart. The content is the file's own name, which lets the last check see which one it
      // is.
      const Path file = home_.write("Library/Caches/" + std::string(name), name);
      const timespec dates[] = {{1, 0}, {1, 0}};
      ASSERT_EQ(utimensat(AT_FDCWD, file.c_str(), dates, 0), 0);
      work.moving.push_back(home_.candidate(file));
    }
    auto note = recorder().note(work);
    // The items are moved but not recorded, and their notes in the Trash are emptied, so those
    // cannot say either where an item came from.
    for (const CleanedItem& item : home_.clean(work.moving).cleanedItems)
      home_.write(".local/share/Trash/info/" + std::string(item.destinationURL->name()) + ".trashinfo", "");
    note.reset();  // As when the program is gone.
    recorder().settleUnfinished();
    EXPECT_THAT(ledger(), SizeIs(3));
    // If two were mixed up, the entry for the original "a" would lead to a file that contains "b"
    // or "c".
    for (const ManualTrashLedgerEntry& entry : ledger())
      EXPECT_EQ(Path(entry.originalPath).name(), contentOf(Path(entry.trashPath)));
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(ManualTrashLedgerTest, LetsFileManagersPutThingsBackIntoAHomeWithAnotherName) {
  moveToTrash({home_.write("Library/Caches/a/file").parent()});
  // Has a comment with another line ending, the keys in another order, and a line with "Path=" in
  // its middle. Mending may change the path of the real key and must leave the other text alone.
  const auto noteOf = [](const Path& place) {
    return "# mine\r\n[Trash Info]\nDeletionDate=2025-01-01T00:00:00\nPath=" + place.bytes()
           + "\nOther=Path=/a";
  };
  home_.write(".local/share/Trash/info/a.trashinfo", noteOf(home_ / "Library/Caches/a"));
  const RenamedHome renamed(home_);
  // Asks for the standard store again, because store_ still holds a path under the old name of the
  // home.
  ManualTrashLedgerRecorder(*ManualTrashLedgerStore::standard()).mendNotes();
  EXPECT_EQ(contentOf(renamed / ".local/share/Trash/info/a.trashinfo"), noteOf(renamed / "Library/Caches/a"));
}

TEST_F(ManualTrashLedgerTest, AgreesWithHistoryAndTrashWheneverTheProgramIsKilled) {
  const Path trash = Trash::ofHome().folder(), ownData = home_ / ".local/share/Tidewell";
  std::vector<CleanupCandidate> candidates;
  std::vector<CleanedItem> moved;
  // The note covers the whole span from before the first move until the record is written.
  // Wherever the kill falls, either the note is still there or the record is complete.
  const auto move = [&] {
    const auto recorder = this->recorder();
    const auto note = recorder.note({.moving = candidates});
    const auto result = home_.clean(candidates);
    recorder.settle(note, recorder.recordClean(result, candidates, CleaningMode::moveToTrash));
    // Later restores work from this list, so a complete move has to run before them.
    moved = result.cleanedItems;
  };
  const auto restore = [&] {
    const auto recorder = this->recorder();
    const auto note = recorder.note({.restoring = moved});
    recorder.settle(note, recorder.recordRestore(home_.restore(moved), moved));
  };
  const auto purge = [&] {
    const auto recorder = this->recorder();
    std::vector<TrashItem> items;
    for (const ManualTrashLedgerEntry& entry : ledger()) items.push_back(entry.trashItem());
    const auto note = recorder.note({.purging = items});
    TrashPurgeRun run = {TrashedItemPurger(TrashedItemPurger::SymbolicLinkHandling::refuse),
                         [] { return false; }, [](std::int64_t, std::int64_t) {}};
    recorder.settle(note, recorder.recordPurge(run.run(items), TrashPurgeScope::itemsMovedFromApp));
  };
  const auto prepare = [&] {
    // The room for full disks stays, since it takes many steps, and has a test of its own.
    for (const Path& folder : {trash.parent(), home_.caches}) fs::remove_all(folder.bytes());
    for (const auto& file : fs::directory_iterator(ownData.bytes()))
      if (!file.is_directory()) fs::remove(file);
    candidates.clear();
    for (const char* file : {"build/a", "build/sub/b", "log"})
      home_.write("Library/Caches/" + std::string(file));
    for (const char* item : {"build", "log"}) candidates.push_back(home_.candidate(home_.caches / item));
    // Lies 7,200 seconds, or two hours, in the future. Entries written now are older by date than
    // this one, and recording must cope with that.
    history_.append({.id = Uuid::random(), .occurredAt = Date::now() + 7200});  // While the clock was wrong.
  };
  // Compares four witnesses after a kill: the history, the files in the Trash, the ledger and the
  // notes beside the files. The parameter says how many notes may be left over.
  const auto check = [&](std::ptrdiff_t notesTooMany) {
    recorder().settleUnfinished();
    // Moves add to the number and restores and purges take from it. After moving 2 items and
    // putting 2 back, 2 - 2 = 0 things may lie in the Trash.
    std::int64_t expected = 0;
    for (const CleanupAuditEntry& entry : history_.loadEntries())
      expected +=
          entry.mode == CleaningMode::moveToTrash ? entry.succeededItemCount : -entry.succeededItemCount;
    // The folders may not exist if the kill came early. With an error code the iterator is then
    // simply at its end and counts 0, where it would otherwise throw.
    std::error_code none;
    EXPECT_EQ(std::distance(fs::directory_iterator(trash.bytes(), none), {}), expected);
    EXPECT_THAT(ledger(), SizeIs(expected));
    const auto notes = std::distance(fs::directory_iterator((trash.parent() / "info").bytes(), none), {});
    EXPECT_LE(notes, expected + notesTooMany) << "no note without its thing";
    // Joins the extension and the first ten letters of the name, so "unfinished-work.json" gives
    // ".jsonunfinished". No such file may be left after settling, while lock files and other data
    // pass.
    for (const auto& file : fs::directory_iterator(ownData.bytes()))
      EXPECT_NE(file.path().extension().native() + file.path().stem().native().substr(0, 10),
                ".jsonunfinished");
  };
  EXPECT_TRUE(Fork([&] {
                takeAwayCall(SYS_fsync, 0);     // Waiting for the disk would take most of the time.
                recorder().settleUnfinished();  // As each start does.
                prepare();
                killAtEveryMoment(move, [&] {
                  check(1);  // That of the thing that was about to move.
                  prepare();
                });
                // The two lambdas have different types and share a list only as std::function.
                // Each is killed after a complete move, so there is something in the Trash to put
                // back or delete.
                for (const auto& work : {std::function(restore), std::function(purge)}) {
                  move();
                  killAtEveryMoment(work, [&] {
                    check(0);
                    prepare();
                    move();
                  });
                  prepare();
                }
              }).succeeded());
}

TEST_F(ManualTrashLedgerTest, CleansUpADiskThatIsFullToTheLastByte) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    // Covers the home with an empty file system of 24 MB, small enough to be filled quickly. What
    // the fixture created before is hidden, so the test has to write its files anew.
    ASSERT_EQ(mount("none", home_.path().c_str(), "tmpfs", 0, "size=24m"), 0);
    std::vector<CleanupCandidate> candidates;
    for (const char* name : {"a", "b", "c"})
      candidates.push_back(
          home_.candidate(home_.write("Library/Caches/" + std::string(name) + "/file").parent()));
    recorder().settleUnfinished();  // As each start does.
    // Writes until a write fails or takes nothing, which is when the file system has no room left.
    const auto fill = [&](const char* name) {
      const auto file = Descriptor::open(home_ / name, O_WRONLY | O_CREAT, 0600).value();
      const std::string block(4096, 'x');
      while (write(file.get(), block.data(), block.size()) > 0) {
      }
    };
    fill("film");
    const auto move = [&](const CleanupCandidate& candidate) {
      const auto recorder = this->recorder();
      const auto note = recorder.note({.moving = {candidate}});
      const auto result = home_.clean({candidate});
      const auto record = recorder.recordClean(result, {candidate}, CleaningMode::moveToTrash);
      recorder.settle(note, record);
      // Hands back both what was moved and whether the record is complete, since on a full disk
      // the first can succeed without the second.
      return std::pair(result, record.value().isWhole());
    };
    // The disk is already full here, yet the move and its entry must succeed.
    EXPECT_THAT(move(candidates[0]).first.cleanedItems, SizeIs(1));
    EXPECT_THAT(ledger(), SizeIs(1));

    // Takes whatever room the first move set free. Now the record cannot be complete, and the
    // caller has to be told.
    fill("second film");
    EXPECT_FALSE(move(candidates[1]).second);
    fs::remove((home_ / "film").bytes());
    const auto last = move(candidates[2]);
    EXPECT_TRUE(last.second);
    EXPECT_THAT(ledger(), SizeIs(last.first.cleanedItems.size() + 1)) << "what had no room is recorded now";

    const std::vector<CleanedItem>& moved = last.first.cleanedItems;
    // The note is made while there is room, and it stays alive until the restore is recorded. The
    // disk is filled only in between, so recording has to manage with what was set aside before.
    const auto note = recorder().note({.restoring = moved});
    fill("third film");
    EXPECT_TRUE(recorder().recordRestore(home_.restore(moved), moved).value().isWhole());
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(ManualTrashLedgerTest, HasNothingOfWhatWasDeletedAndDoesWithoutAHistory) {
  const auto candidate = home_.candidate(home_.write("Library/Caches/a"));
  const auto deleted = home_.clean({candidate}, CleaningMode::deletePermanently);
  const auto write = recorder().recordClean(deleted, {candidate}, CleaningMode::deletePermanently).value();
  EXPECT_THAT(write.persistedEntries.value(),
              ElementsAre(testing::Field(&CleanupAuditEntry::id, write.entry.id)));
  // Something deleted for good cannot be in the Trash, so the ledger file is not even created. The
  // history has the deletion all the same.
  EXPECT_FALSE(fs::exists(file_.bytes()));

  auto withoutHistory = recorder();
  // The parent of this path is a regular file, so nothing can be written there, whoever runs the
  // test.
  withoutHistory.auditStore = CleanupAuditStore(home_.write("a file") / "history.json");
  const auto other = home_.candidate(home_.write("Library/Caches/b"));
  const auto moved = home_.clean({other});
  EXPECT_FALSE(
      withoutHistory.recordClean(moved, {other}, CleaningMode::moveToTrash).value().persistedEntries);
  // The ledger takes the item although the history failed. Without the entry the app would no
  // longer know that it had moved the item.
  EXPECT_THAT(ledger(), SizeIs(1));
}

TEST_F(ManualTrashLedgerTest, NeverTouchesAFileThatItCannotRead) {
  // Replaces the entries with none. If the store let this through for a file it cannot read, the
  // content would be lost, which makes it a strict test.
  const auto change = [&] { return store_.update([](auto) { return ManualTrashLedger::Entries(); }); };
  const ManualTrashLedgerStoreError unreadable = {ManualTrashLedgerStoreError::unreadableFileInPlace};
  const Path lock = store_.directory / "manual-trash-ledger.lock";
  // In turn: a later version, no entries, an empty file, a broken one, and an entry with nothing
  // but an id. One bad entry is enough to refuse the file, since writing it back would drop that
  // entry.
  for (const char* content : {R"({"schemaVersion": 2, "entries": []})", R"({"schemaVersion": 1})", "", "{",
                              R"({"entries": [{"id": "C56A4180-65AA-42EC-A945-5FD21DEC0538"}]})"}) {
    home_.write(".local/share/Tidewell/manual-trash-ledger.json", content);
    EXPECT_FALSE(store_.load()) << content;
    EXPECT_EQ(change().error(), unreadable);
    EXPECT_EQ(contentOf(file_), content);
    // A refused change leaves no trace, not even the lock file.
    EXPECT_FALSE(fs::exists(lock.bytes()));
  }
  fs::remove(file_.bytes());
  // The link leads to nothing, but it is not the same as a missing file: it must be refused, not
  // replaced or written through.
  fs::create_symlink("elsewhere", file_.bytes());
  EXPECT_EQ(change().error(), unreadable);

  fs::remove(file_.bytes());
  // A missing version and version 0 are both accepted as older forms, as long as the entries can
  // be read.
  for (const char* content : {R"({"entries": []})", R"({"schemaVersion": 0, "entries": []})"}) {
    home_.write(".local/share/Tidewell/manual-trash-ledger.json", content);
    EXPECT_TRUE(change());
  }
  EXPECT_TRUE(fs::exists(lock.bytes()));
}

TEST_F(ManualTrashLedgerTest, LosesNoEntryWhenManyWriteAtOnce) {
  std::vector<std::thread> threads;
  for (int thread = 0; thread < 4; ++thread) {
    threads.emplace_back([this, thread] {
      for (int index = 0; index < 10; ++index) {
        // Names run from "0-0" to "3-9", so no two entries share a place and none replaces
        // another.
        const auto entry = entryOf(std::to_string(thread) + "-" + std::to_string(index), index);
        // The new entries are derived from the ledger that update passes in, not from one loaded
        // before. If two threads started from the same state, the later write would drop the
        // other's entry and fewer than 4 × 10 = 40 would remain.
        EXPECT_TRUE(store_.update(
            [&](auto ledger) { return ManualTrashLedger::appending({entry}, std::move(ledger)); }));
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
  EXPECT_THAT(ledger(), SizeIs(40));
}
