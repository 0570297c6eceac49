/*
 * Moves files and folders into the trash of the home folder and of other volumes, and brings them
 * back. A trash keeps its items in one folder and, in `info` beside it, a note for each item that
 * says where it came from, so most tests compare the two after a success, a failure, a kill or a
 * lost answer. What mounts disks runs inside a Fork, and the parent then asks whether that child
 * succeeded. Helpers that interrupt a move get a closure that moves and one that checks, and the
 * latter must also tidy up where the next run needs a fresh start.
 */
#include <chrono>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <functional>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sched.h>
#include <sys/mount.h>
#include <sys/syscall.h>
#include <thread>
#include <unistd.h>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HeldItem.h"
#include "foundation/HostFolders.h"
#include "foundation/Trash.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"
#include "testsupport/TestZone.h"

namespace fs = std::filesystem;

namespace {

/// A home folder with an empty Trash.
class TrashTest : public testing::Test {
 protected:
  // Counts what lies in `info` beside the folder of items. The iterator throws if that folder
  // doesn't exist, so the trash must have been made before.
  static size_t noteCount() {
    const fs::path notes = (Trash::ofHome().folder().parent() / "info").bytes();
    return std::distance(fs::directory_iterator(notes), fs::directory_iterator());
  }

  // GoogleTest builds a new fixture for each test, so names and notes of one test can't disturb
  // the counts of the next.
  const TestHome home_;
};

/// What another program prints. Fails the test when it fails, or isn't there.
std::string outputOf(const std::string& command) {
  // The shell reads the command, so callers must quote paths. Errors are joined to the output so
  // that a failure shows them.
  FILE* pipe = popen((command + " 2>&1").c_str(), "r");
  std::string output;
  // An int, because EOF lies outside the range of a byte. Kept in a char, the byte 0xFF could look
  // like the end.
  for (int letter; (letter = std::fgetc(pipe)) != EOF;) output += static_cast<char>(letter);
  // This is the exit status of the shell, which is 127 for a program that it can't find, so a
  // missing tool fails here too.
  EXPECT_EQ(pclose(pipe), 0) << command << "\n" << output;
  return output;
}

// The folder at the root of a volume that belongs to one user, such as ".Trash-1000" for the user
// with number 1000.
std::string ownTrashName() {
  return ".Trash-" + std::to_string(getuid());
}

}  // namespace

TEST_F(TrashTest, KeepsBothOfTwoItemsWithOneName) {
  const Path item = home_.write("notes.txt", "first");
  const auto first = Trash::ofHome().moveIn(item);
  // The first move freed the path, so a second item can be written there.
  home_.write("notes.txt", "second");
  const auto second = Trash::ofHome().moveIn(item);
  ASSERT_TRUE(first && second);
  EXPECT_EQ(first->name(), "notes.txt");
  // The number goes before the extension, so the item keeps its type.
  EXPECT_EQ(second->name(), "notes 2.txt");
  EXPECT_EQ(contentOf(*first), "first");
  EXPECT_EQ(contentOf(*second), "second");
  // The note has the path from before the move, not one made from the numbered name.
  EXPECT_EQ(Trash::ofHome().originalPath(*second), item);
}

TEST_F(TrashTest, FindsAFreeNameAmongManyAndLeavesGapsAlone) {
  const Trash trash = Trash::ofHome();
  for (int number = 1; number <= 20; ++number) {
    // Writing the file makes the folder `build` again in each round, and the folder is what gets
    // moved.
    const auto trashed = trash.moveIn(home_.write("build/file").parent());
    ASSERT_TRUE(trashed);
    // The first keeps its plain name and numbers start at 2: "build", "build 2" and so on up to
    // "build 20".
    EXPECT_EQ(trashed->name(), number == 1 ? "build" : "build " + std::to_string(number));
  }
  // A program that was killed left a note, another one an item without.
  home_.write(".local/share/Trash/info/build 21.trashinfo");
  home_.makeFolder(".local/share/Trash/files/build 22");
  // A name is free only if neither an item nor a note has it: 21 is taken by the note, 22 by the
  // folder, which leaves 23.
  EXPECT_EQ(trash.moveIn(home_.makeFolder("build"))->name(), "build 23");
}

TEST_F(TrashTest, ChecksTheNamesThatItRemembersAndTheVolumeOfEachItem) {
  const Path volume = home_.makeFolder("volume");
  // Where mounting isn't possible, the rest of the test still runs and only the step with the
  // volume is left out.
  const bool hasVolume = canMountPrivately();
  Fork process([&] {
    if (hasVolume) {
      startPrivateMounts();
      ASSERT_EQ(mount("none", volume.c_str(), "tmpfs", 0, nullptr), 0);
    }
    // One mover makes all the moves, since what it remembers from one to the next is what's tested
    // here.
    TrashMover mover;
    const auto moved = [&](const char* folder) {
      return mover.moveIn(HeldItem::at(home_.makeFolder(folder)).value())->place.path();
    };
    const Path trash = Trash::ofHome().folder();
    EXPECT_EQ(moved("build"), trash / "build");
    EXPECT_EQ(moved("build"), trash / "build 2");
    // Made behind the back of the mover, which has just used 2 and would take 3 next. It has to
    // look at the disk to arrive at 4.
    home_.makeFolder(".local/share/Trash/files/build 3");
    EXPECT_EQ(moved("build"), trash / "build 4");
    if (hasVolume) {
      // The same mover must choose the trash by the volume of each item, and names there start
      // afresh without a number.
      EXPECT_EQ(moved("volume/build"), volume / ownTrashName() / "files/build");
    }
    // Back on the first volume, numbering goes on after 4 and isn't confused by the move in
    // between.
    EXPECT_EQ(moved("build"), trash / "build 5");
    EXPECT_EQ(Trash::ofHome().originalPath(trash / "build 5"), home_ / "build");
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashTest, BringsBackItemsOfAnyName) {
  // These are 255 bytes, the longest name that common Linux file systems take. Adding ".trashinfo"
  // for the note would make 265, so the name has to be shortened in the trash.
  const std::string longest = std::string(250, 'x') + ".html";
  // A note's name of 255 bytes leaves 245 for the item after the 10 of ".trashinfo". Cut there,
  // this name would end in two of its blanks, which the check below forbids.
  const std::string withBlankWhereItIsCut = std::string(243, 'x') + "   and more";
  for (const std::string& name :
       {std::string("line\nbreak\r \xE9\xFF"), std::string("50% #1?.txt"), longest, withBlankWhereItIsCut,
        std::string(".hidden"), std::string("[Trash Info]")}) {
    const Path item = home_.write(name);
    const Trash trash = Trash::ofHome();
    const auto trashed = trash.moveIn(item);
    ASSERT_TRUE(trashed) << name;
    EXPECT_FALSE(trashed->name().ends_with(' ') || trashed->name().ends_with('.'))
        << "as disks of Windows want it";
    EXPECT_FALSE(FileStatus::of(item)) << name;
    // However the name was changed in the trash, the note must give back each byte of the old one,
    // even those that aren't UTF-8.
    EXPECT_EQ(trash.originalPath(*trashed), item);
    // A Trash made from nothing but the folder that holds the item can bring it back too.
    EXPECT_TRUE(Trash(trashed->parent()).moveBack(*trashed, item)) << name;
    EXPECT_EQ(contentOf(item), "content");
    // Bringing an item back takes its note away as well, so each name starts with an empty trash.
    EXPECT_EQ(noteCount(), 0) << name;
  }
}

TEST_F(TrashTest, MovesADanglingLinkAndNotItsTarget) {
  // The target doesn't exist, so a move that followed the link would find nothing.
  fs::create_symlink("nowhere", (home_ / "link").bytes());
  const auto trashed = Trash::ofHome().moveIn(home_ / "link");
  ASSERT_TRUE(trashed);
  EXPECT_EQ(fs::read_symlink(trashed->bytes()), "nowhere");
}

TEST_F(TrashTest, LeavesEverythingInPlaceAfterAFailure) {
  const Trash trash = Trash::ofHome();
  const auto trashed = trash.moveIn(home_.write("item", "trashed"));
  ASSERT_TRUE(trashed);
  // Something new now has the old path, and bringing back the trashed item must not replace it.
  home_.write("item", "new");
  EXPECT_EQ(trash.moveBack(*trashed, home_ / "item").error().code, EEXIST);
  // A missing parent folder isn't made on the way; the call fails instead.
  EXPECT_EQ(trash.moveBack(*trashed, home_ / "missing/item").error().code, ENOENT);
  EXPECT_EQ(contentOf(*trashed), "trashed");
  EXPECT_EQ(contentOf(home_ / "item"), "new");
  EXPECT_EQ(trash.originalPath(*trashed), home_ / "item");

  // Refused are an item that doesn't exist, a path that ends in "..", the home folder that holds
  // the trash itself, the root and an empty path.
  for (const Path& refused : {home_ / "missing", home_ / "item/..", home_.path(), Path("/"), Path("")})
    EXPECT_FALSE(trash.moveIn(refused)) << refused.bytes();
  // The one note is that of the item still in the trash. The refused moves left none behind.
  EXPECT_EQ(noteCount(), 1);
}

TEST_F(TrashTest, HoldsNoPartOfAnItemThatDidNotFitOnItsVolume) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  const Path disk = home_.makeFolder("disk");
  Fork mover([&] {
    startPrivateMounts();
    // The item lies on another volume, so it can't simply be renamed into this trash. Copying a
    // million bytes to 64 KiB must fail halfway.
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, "size=64k"), 0);
    const Path item = home_.write("item/large", std::string(1'000'000, 'x')).parent();
    home_.write("item/small");
    const Trash trash(disk / "Trash/files");
    EXPECT_EQ(trash.moveIn(item).error().code, ENOSPC);
    // Both the part that was already copied and the note have to be gone, or the trash would show
    // an item that nobody can use.
    EXPECT_TRUE(fs::is_empty(trash.folder().bytes()));
    EXPECT_TRUE(fs::is_empty((disk / "Trash/info").bytes()));
    // The original may only be removed after a complete copy, so its full size must still be
    // there.
    EXPECT_EQ(contentOf(item / "large").size(), 1'000'000);
  });
  EXPECT_TRUE(mover.succeeded());
}

TEST_F(TrashTest, LeavesTheItemInPlaceWhenThereIsNoRoomForItsNote) {
  const Path item = home_.write("item");
  // Made while there's still room, so that the failure strikes the note and not the folders.
  // Counting notes needs `info` too.
  ASSERT_TRUE(Trash::ofHome().ensure());
  const auto expectFailure = [&](int code, const std::function<void()>& fillDisk) {
    // Whatever `fillDisk` does to the process stays in the child, so the checks after it and the
    // next case run without it.
    Fork mover([&] {
      fillDisk();
      EXPECT_EQ(Trash::ofHome().moveIn(item).error().code, code);
    });
    EXPECT_TRUE(mover.succeeded());
    EXPECT_TRUE(itemExists(item));
    EXPECT_EQ(noteCount(), 0);
  };
  // A note can't fit into 10 bytes, as its first line "[Trash Info]" alone has 12.
  expectFailure(EFBIG, [] { limitFileSize(10); });
  // As drives do that store a file when it's closed.
  expectFailure(EIO, [] { takeAwayCall(SYS_close, EIO); });
}

TEST_F(TrashTest, IsMadeForItsOwnerAloneAndOnlyWhenNeeded) {
  const Trash trash = Trash::ofHome();
  EXPECT_EQ(trash.folder(), home_ / ".local/share/Trash/files");
  // Asking which trash belongs to an item gives only a path. The check for `.local` below proves
  // that nothing was made by it.
  EXPECT_EQ(Trash::holding(home_.write("folder/item"))->folder(), trash.folder());
  EXPECT_FALSE(Trash::holding(home_ / "missing"));
  EXPECT_FALSE(itemExists(home_ / ".local"));
  ASSERT_TRUE(trash.ensure());
  // The empty name stands for the folder `Trash` itself, so all three levels must be closed to
  // other users.
  for (const char* name : {"", "files", "info"})
    EXPECT_EQ(FileStatus::of(trash.folder().parent() / name)->permissions, 0700) << name;
}

TEST_F(TrashTest, RefusesAFolderThatIsALink) {
  const Path elsewhere = home_.makeFolder("elsewhere");
  const Path item = home_.write("item");
  // In both cases `files` itself is the link, once in the trash of the home folder and once in one
  // named like that of a volume.
  for (const char* name : {".local/share/Trash/files", ".Trash-link/files"}) {
    const Path folder = home_ / name;
    fs::create_directories(folder.parent().bytes());
    fs::create_directory_symlink(elsewhere.bytes(), folder.bytes());
    EXPECT_FALSE(Trash(folder).moveIn(item)) << name;
  }
  // Now the link is one level higher: `files` would be an ordinary folder, but inside `elsewhere`.
  fs::create_directory_symlink(elsewhere.bytes(), (home_ / ownTrashName()).bytes());
  EXPECT_FALSE(Trash(home_ / ownTrashName() / "files").moveIn(item));
  // No item, note or folder may have been made through one of the links.
  EXPECT_TRUE(fs::is_empty(elsewhere.bytes()));
  EXPECT_TRUE(itemExists(item));
}

TEST_F(TrashTest, ForgetsOnlyWhatIsGone) {
  const Trash trash = Trash::ofHome();
  const auto trashed = trash.moveIn(home_.write("item"));
  ASSERT_TRUE(trashed);
  // The item is still in the trash, so its note must survive this call. Without it nobody could
  // tell where the item belongs.
  trash.forget(*trashed);
  EXPECT_EQ(trash.originalPath(*trashed), home_ / "item");
  fs::remove(trashed->bytes());
  // Now that the item is gone, the same call drops the note.
  trash.forget(*trashed);
  EXPECT_EQ(noteCount(), 0);
}

TEST_F(TrashTest, KnowsWhatWasThrownAwayOnceMore) {
  const Trash trash = Trash::ofHome();
  const Path item = home_.write("item");
  TestZone zone("Asia/Seoul");
  const Path trashed = trash.moveIn(item).value();
  // One second after the move, so the item counts as moved in before this moment.
  const Date then = Date::now() + 1;
  EXPECT_FALSE(trash.wasMovedInAfter(then, trashed));
  // Notes give local time without a zone. Written in Seoul and read in Los Angeles, this one seems
  // to lie 16 or 17 hours ahead, so its date alone would give the wrong answer.
  zone.moveTo("America/Los_Angeles");
  EXPECT_FALSE(trash.wasMovedInAfter(then, trashed)) << "a traveller's old note";

  ASSERT_TRUE(trash.moveBack(trashed, item));
  // The item isn't in the trash any more, so there's nothing that could have been moved in later.
  EXPECT_FALSE(trash.wasMovedInAfter(then, trashed));
  // The second move happens a minute after `then`. The name "item" is free again, so `trashed` is
  // the right path once more.
  const TestClock clock(then + 60);
  ASSERT_TRUE(trash.moveIn(item));
  // The file system stamps the note with the real time and not with that of the test clock, so its
  // time is set by hand.
  setModified(trash.folder().parent() / "info/item.trashinfo", Date::now());
  EXPECT_TRUE(trash.wasMovedInAfter(then, trashed));
}

TEST_F(TrashTest, ReadsTheNotesOfOtherProgramsAndNoneThatLeadAstray) {
  // Both kinds of trash on a volume take relative paths from its root, which is one level above
  // `own` but two above `shared`.
  const Path root = home_.makeFolder("volume"), own = root / ownTrashName();
  const Path shared = root / ".Trash" / std::to_string(getuid());
  const std::string before = "[Trash Info]\n", after = "\nDeletionDate=2025-01-01T00:00:00\n";
  // Each case has a trash, the text of a note and the path expected from it, if any. Escapes give
  // raw bytes, the order of keys doesn't matter, and "#" or "?" may stand unescaped. Paths that
  // climb with "..", are empty, or end in half an escape give nothing, and neither does a relative
  // path in a trash of the home folder.
  const std::tuple<Path, std::string, std::optional<Path>> cases[] = {
      {own, before + "Path=a%20b/%E9" + after, root / "a b/\xE9"},
      {shared, before + "Path=a" + after, root / "a"},
      {own, before + "DeletionDate=2025-01-01T00:00:00\nPath=/a#b?c", Path("/a#b?c")},
      {own, before + "Path=../a" + after, std::nullopt},
      {own, before + "Path=" + after, std::nullopt},
      {own, before + "Path=a%2" + after, std::nullopt},
      {own, "", std::nullopt},
      {home_ / "Trash", before + "Path=relative" + after, std::nullopt},
  };
  for (const auto& [trash, note, expected] : cases) {
    for (const char* name : {"files", "info"}) fs::create_directories((trash / name).bytes());
    ASSERT_TRUE(files::write(trash / "info/item.trashinfo", note));
    // No item was put into `files`, so the answer comes from the note alone.
    EXPECT_EQ(Trash(trash / "files").originalPath(trash / "files/item"), expected) << note;
  }
}

TEST_F(TrashTest, LosesNoItemAndNoNoteWhenKilled) {
  const int count = 60;
  for (int round = 0; round < 25; ++round) {
    const TestFolder folder;
    // Each file contains its own number, which later tells where it came from although all are
    // called "cache".
    for (int index = 0; index < count; ++index)
      folder.write(std::to_string(index) + "/cache", std::to_string(index));
    const Trash trash(folder / "Trash/files");
    Fork mover([&] {
      for (int index = 0; index < count; ++index)
        EXPECT_TRUE(trash.moveIn(folder / std::to_string(index) / "cache"));
    });
    // Kills come from 0 to 9.6 milliseconds after the start, 0.4 later in each round, to strike at
    // different steps of the work.
    std::this_thread::sleep_for(std::chrono::microseconds(400 * round));
    mover.kill();

    int found = 0;
    std::error_code ignored;
    // If the kill came before the trash was made, the error is ignored and the loop has nothing to
    // visit.
    for (const auto& entry : fs::directory_iterator(trash.folder().bytes(), ignored)) {
      const Path trashed(entry.path());
      // Item 7 contains "7" and so belongs at "7/cache", whatever number its name got in the
      // trash.
      const Path original = folder / contentOf(trashed) / "cache";
      EXPECT_EQ(trash.originalPath(trashed), original);
      EXPECT_FALSE(itemExists(original));
      ++found;
    }
    // Adds the items that were never moved. Together with those in the trash they must make 60
    // again, or one was lost or doubled.
    for (int index = 0; index < count; ++index) found += itemExists(folder / std::to_string(index) / "cache");
    ASSERT_EQ(found, count);
  }
}

TEST_F(TrashTest, LosesNothingWhenAServersAnswerIsLost) {
  const Path item = home_ / "folder/item", info = Trash::ofHome().folder().parent() / "info";
  ASSERT_TRUE(Trash::ofHome().ensure());
  // Empties the folders of items and notes and writes the item anew. `check` calls it at its end,
  // so each run starts from the same state.
  const auto startAgain = [&](bool isFolder) {
    for (const Path& each : {item, Trash::ofHome().folder(), info}) fs::remove_all(each.bytes());
    ASSERT_TRUE(Trash::ofHome().ensure());
    home_.write(isFolder ? "folder/item/file" : "folder/item");
  };
  for (const bool isOlderDisk : {false, true})
    for (const bool isFolder : {false, true}) {
      startAgain(isFolder);
      int reportedCount = 0;
      const auto move = [&] {
        // File systems that don't support the flags of this call answer EINVAL, so the move has to
        // find another way.
        if (isOlderDisk) takeAwayCall(SYS_renameat2, EINVAL);
        const auto moved = Trash::ofHome().moveIn(item);
        // A move may fail here, but one that reports success must name the place where the whole
        // item lies.
        if (moved) EXPECT_EQ(contentOf(isFolder ? *moved / "file" : *moved), "content");
      };
      const auto check = [&] {
        std::vector<Path> places;
        for (const Path& folder : {item.parent(), Trash::ofHome().folder()})
          for (const auto& entry : fs::directory_iterator(folder.bytes())) places.emplace_back(entry.path());
        // The old folder and the trash together hold one entry: the item is neither lost nor there
        // twice, and no partial copy is left.
        ASSERT_EQ(places.size(), 1u) << isOlderDisk << isFolder;
        EXPECT_EQ(contentOf(isFolder ? places[0] / "file" : places[0]), "content");
        // In the trash, the item must have its note, even if the move was reported as failed.
        if (places[0] != item) {
          EXPECT_EQ(Trash::ofHome().originalPath(places[0]), item);
          ++reportedCount;
        }
        startAgain(isFolder);
      };
      loseAnswerAtEveryMoment(move, ETIMEDOUT, check);
      // At least one run must have ended in the trash, or the check of the note was never reached.
      EXPECT_GT(reportedCount, 0);
    }
}

TEST_F(TrashTest, KeepsTheNoteOfWhatAServerMayStillMove) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  const Path disk = home_.makeFolder("disk");
  // An overlay needs three folders. The loop adds two of them, as in
  // ",upperdir=.../layers/upper,workdir=.../layers/work".
  std::string options = "lowerdir=" + home_.makeFolder("layers/low").bytes();
  for (const char* each : {"upper", "work"})
    options += "," + std::string(each) + "dir=" + home_.makeFolder("layers/" + std::string(each)).bytes();
  Fork process([&] {
    startPrivateMounts();
    // No disk of its own either: what answers there is unknown.
    if (mount("none", disk.c_str(), "overlay", 0, options.c_str()) != 0) return;
    const Path item = home_.write("disk/film"), note = disk / ownTrashName() / "info/film.trashinfo";
    // After such an error nobody can tell whether the item was moved or still will be.
    takeAwayCall(SYS_renameat2, EIO);
    const Trash trash = Trash::holding(item).value();
    EXPECT_EQ(trash.moveIn(item).error().code, EIO);
    // Soon after the failure the note has to stay: if the item does arrive late, only the note
    // knows its origin.
    trash.tidy();
    EXPECT_TRUE(itemExists(note));
    // An hour more than a day later, the same call may give up on the item and remove the note.
    const TestClock clock(Date::now() + 25 * 60 * 60);
    trash.tidy();
    EXPECT_FALSE(itemExists(note));
    EXPECT_EQ(contentOf(item), "content");
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashTest, LosesTheNotesThatKilledProgramsLeftADayLater) {
  const Trash trash = Trash::ofHome();
  // A new mover each time, so nothing remembered from an earlier run helps to find leftovers.
  const auto moveIn = [&](const char* name) {
    return TrashMover().moveIn(HeldItem::at(home_.write(name)).value()).value().place.path();
  };
  // The note is emptied and then written again, so that kills also strike while a note is being
  // mended.
  const auto moveInAndMendNote = [&] {
    const Path item = moveIn("item");
    home_.write(".local/share/Trash/info/" + std::string(item.name()) + ".trashinfo", "");
    trash.mendNote(item, home_ / "item");
  };
  const auto itemCount = [&] {
    return static_cast<size_t>(std::distance(fs::directory_iterator(trash.folder().bytes()), {}));
  };
  size_t mostNotes = 0;
  const auto check = [&] {
    // The kill came before the trash was made, so there's nothing to count.
    if (!itemExists(trash.folder().parent() / "info")) return;
    // Notes without an item. Were there fewer notes than items, this unsigned difference would
    // wrap to a huge number and fail the comparison with 1 at the end.
    mostNotes = std::max(mostNotes, noteCount() - itemCount());
    // Another move so soon may keep the leftover note, but must not leave an item without one.
    moveIn("soon after");
    EXPECT_GE(noteCount(), itemCount());
    const TestClock clock(Date::now() + 25 * 60 * 60);
    moveIn("a day later");
    // A day later, an ordinary move is enough to clear away what the killed program left.
    EXPECT_EQ(noteCount(), itemCount());
  };
  EXPECT_TRUE(Fork([&] {
                killAtEveryMoment(moveInAndMendNote, check);
                // Some kill did leave a note behind, so the test saw the case, and none left more
                // than one.
                EXPECT_EQ(mostNotes, 1);
              }).succeeded());
}

TEST_F(TrashTest, UsesTheRootOfAnotherVolumeIfThatIsSafe) {
  const Path volume = home_.makeFolder("volume");
  // Seen by this process alone, and gone with it.
  Fork process([&] {
    // A new mount namespace still passes mounts on to the old one where these are shared. Making
    // everything below "/" private stops that, so it has to come before the mount of the volume.
    if (unshare(CLONE_NEWNS) != 0 || mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) != 0
        || mount("none", volume.c_str(), "tmpfs", 0, "size=1m") != 0)
      return;  // Only some machines let tests mount.
    const Path item = volume / "folder/item", shared = volume / ".Trash";
    const Path own = volume / ownTrashName() / "files";
    fs::create_directories(item.bytes());
    // Without a shared `.Trash`, the user's own folder at the root is chosen.
    EXPECT_EQ(Trash::holding(item)->folder(), own);

    fs::create_directory(shared.bytes());
    EXPECT_EQ(Trash::holding(item)->folder(), own) << "without the sticky bit";
    // Everybody may write there, and the sticky bit keeps users from removing what belongs to
    // others. Only now is the shared folder used.
    fs::permissions(shared.bytes(), fs::perms(01777));
    const Path inShared = shared / std::to_string(getuid());
    EXPECT_EQ(Trash::holding(item)->folder(), inShared / "files");
    fs::create_directory(inShared.bytes());
    // A folder with this user's number, but owned by somebody else, must not get the items.
    ASSERT_EQ(chown(inShared.c_str(), 65534, 65534), 0);
    EXPECT_EQ(Trash::holding(item)->folder(), own) << "made by another user";
    fs::rename(shared.bytes(), (volume / "real").bytes());
    fs::create_directory_symlink("real", shared.bytes());
    EXPECT_EQ(Trash::holding(item)->folder(), own) << "a link";

    const auto trashed = Trash::holding(item)->moveIn(item);
    ASSERT_TRUE(trashed);
    EXPECT_EQ(*trashed, own / "item");
    // The path starts at the root of the volume, so the note stays right when the volume is
    // mounted elsewhere.
    EXPECT_THAT(contentOf(volume / ownTrashName() / "info/item.trashinfo"),
                testing::HasSubstr("\nPath=folder/item\n"));
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashTest, StaysOutOfAFolderThatAnotherUserPutsInItsPlace) {
  if (getuid() != 0 || !canMountPrivately()) GTEST_SKIP() << "Only root can make what belongs to others.";
  const Path disk = home_.makeFolder("disk"), own = disk / ownTrashName(), theirs = disk / "theirs";
  Fork process([&] {
    startPrivateMounts();
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
    home_.makeFolder("disk/theirs/files");
    // A million seconds is more than 11 days, old enough to be cleared away as a leftover. It
    // belongs to somebody else, though, and must stay.
    setModified(home_.write("disk/theirs/info/old.trashinfo"), Date::now() - 1e6);
    for (const char* each : {"", "files", "info", "info/old.trashinfo"})
      ASSERT_EQ(chown((theirs / each).c_str(), 65534, 65534), 0);
    // Exchanges the two folders in one step. That fails while one of them is missing, and then the
    // one that exists takes the name of the other.
    const auto swap = [&] {
      if (renameat2(AT_FDCWD, own.c_str(), AT_FDCWD, theirs.c_str(), RENAME_EXCHANGE) != 0)
        itemExists(own) ? fs::rename(own.bytes(), theirs.bytes()) : fs::rename(theirs.bytes(), own.bytes());
    };
    int movedCount = 0;
    const auto check = [&] {
      // After an odd number of swaps the names are the wrong way round. This puts the other user's
      // folder back under `theirs` before anything is counted.
      if (!itemExists(theirs) || FileStatus::of(theirs)->isOwn()) swap();
      int count = 0;
      for (const auto& entry : fs::recursive_directory_iterator(theirs.bytes())) {
        EXPECT_FALSE(FileStatus::of(Path(entry.path()))->isOwn()) << entry.path();
        ++count;
      }
      // `files`, `info` and the old note, without `theirs` itself. More would be something put
      // there, fewer something removed.
      EXPECT_EQ(count, 3);
      for (const char* name : {"first", "second"}) {
        // Each item is either in the trash with its note or in its old place without one.
        const bool isMoved = itemExists(own / "files" / name);
        EXPECT_NE(isMoved, itemExists(disk / name));
        EXPECT_EQ(isMoved, itemExists(own / "info" / (std::string(name) + ".trashinfo")));
        movedCount += isMoved;
      }
      // The next run needs to make its own trash again.
      fs::remove_all(own.bytes());
    };
    interruptAtEveryMoment(
        [&] {
          TrashMover mover;
          // The second move shows whether the mover still relies on a folder that was swapped
          // since the first. Either may fail, so the results are left to `check`.
          for (const char* name : {"first", "second"})
            static_cast<void>(mover.moveIn(HeldItem::at(home_.write("disk/" + std::string(name))).value()));
        },
        swap, check);
    EXPECT_GT(movedCount, 0);
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashTest, IsTheOneThatOtherProgramsUse) {
  // Blanks, "é" and "#" are written differently in notes and addresses, so they show whether both
  // sides agree on the escapes.
  const Path ours = home_.write("a folder/ours é.txt"), theirs = home_.write("theirs #1.txt");
  // The tool for restoring offers what came from the current folder, so it has to be started in
  // the home folder.
  const std::string inHome = "cd '" + home_.path().bytes() + "' && ";
  ASSERT_TRUE(Trash::ofHome().moveIn(ours));
  EXPECT_THAT(outputOf("trash-list"), testing::HasSubstr(" " + ours.bytes() + "\n"));
  // This program needs a session bus, which a test machine may lack, so it gets one of its own. It
  // prints "é" as its two UTF-8 bytes, %C3%A9.
  EXPECT_THAT(outputOf("dbus-run-session -- gio trash --list"),
              testing::HasSubstr("trash:///ours%20%C3%A9.txt\t"));
  // Picks the first item offered, which is the only one in the trash.
  outputOf(inHome + "echo 0 | trash-restore");
  EXPECT_EQ(contentOf(ours), "content");

  // Now the other way round: their program moves the item, and ours reads the note and brings it
  // back.
  outputOf("gio trash '" + theirs.bytes() + "'");
  const Path trashed = Trash::ofHome().folder() / theirs.name();
  EXPECT_EQ(Trash::ofHome().originalPath(trashed), theirs);
  EXPECT_TRUE(Trash::ofHome().moveBack(trashed, theirs));
  EXPECT_THAT(outputOf("trash-list"), testing::Not(testing::HasSubstr(home_.path().bytes())));
}
