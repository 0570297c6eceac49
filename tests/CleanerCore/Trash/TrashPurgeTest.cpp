/*
 * Checks that deleting from the Trash removes what was asked for and nothing else, even when
 * links, mounts, kills or other programs interfere. Most tests move things in with trash(), then
 * either purge() one item by its path and identity or emptyTrash(), which measures the Trash and
 * runs over what it found. Many keep a folder outside and count its entries afterwards to prove it
 * untouched. Mounts are made in a child process.
 */
#include <atomic>
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

#include "CleanerCore/Trash/TrashContentsMeasurer.h"
#include "CleanerCore/Trash/TrashLook.h"
#include "CleanerCore/Trash/TrashPurgeRun.h"
#include "foundation/Files.h"
#include "foundation/Trash.h"
#include "testsupport/Fork.h"
#include "testsupport/Mutator.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using Outcome = TrashedItemPurger::Outcome;
using SymbolicLinks = TrashedItemPurger::SymbolicLinkHandling;

namespace {

// Runs that should go to their end and report to nobody use these two. The tests on stopping and
// progress bring their own.
constexpr auto neverStop = [] { return false; };
constexpr auto tellNobody = [](std::int64_t, std::int64_t) {};

/// A home folder with a Trash.
class TrashPurge : public testing::Test {
 protected:
  TrashPurge() { EXPECT_TRUE(Trash::ofHome().ensure()); }

  /// Puts the item into the Trash of its volume, and says where it lies.
  static Path trash(const Path& item) { return Trash::holding(item).value().moveIn(item).value(); }

  // The identity is read just before the removal and so fits what lies there. A test that wants a
  // mismatch has to read it earlier or from something else.
  static TrashedItemPurger::Report purge(const Path& item, SymbolicLinks links = SymbolicLinks::refuse) {
    return TrashedItemPurger(links).purge({item, FileResourceIdentity::of(item).value()});
  }
  TrashPurgeResult emptyTrash() const {
    const auto contents = TrashContentsMeasurer().measure().value();
    // The purger gets the identity that the Trash had when it was measured, and refuses if another
    // folder is in its place by then. Links are removed themselves here, because the Trash may
    // rightly hold some.
    const TrashedItemPurger purger(SymbolicLinks::removeLinkItself, contents.rootIdentity);
    return TrashPurgeRun{purger, neverStop, tellNobody}.run(contents.items);
  }
  static std::ptrdiff_t countBelow(const Path& folder) {
    // Counts all entries below the folder, at any depth. The iterator doesn't enter linked
    // folders, so a link counts as one.
    return std::distance(fs::recursive_directory_iterator(folder.bytes()),
                         fs::recursive_directory_iterator());
  }
  /// Whether neither an item nor a note is left.
  static bool isTrashEmpty() {
    const Path files = Trash::ofHome().folder();
    return fs::is_empty(files.bytes()) && fs::is_empty((files.parent() / "info").bytes());
  }

  const TestHome home_;
};

}  // namespace

TEST_F(TrashPurge, EmptiesTheTrashAndNothingThatLinksInItLeadTo) {
  const Path settings = home_.write("settings/app.conf").parent();
  home_.write("settings/other.conf");
  fs::create_directory_symlink(settings.bytes(), (home_ / "link to settings").bytes());
  fs::create_symlink("nowhere", (settings / "broken").bytes());
  home_.write("folder/deep/file");
  fs::create_directory_symlink(settings.bytes(), (home_ / "folder/deep/link").bytes());
  // Covers a link that is an item itself, a broken one, and one deep inside an item. Two of them
  // lead to settings, which must keep its two .conf files.
  for (const char* name : {"link to settings", "settings/broken", "folder"}) trash(home_ / name);

  const auto result = emptyTrash();
  EXPECT_THAT(result.purged, SizeIs(3));
  EXPECT_TRUE(isTrashEmpty());
  EXPECT_EQ(countBelow(settings), 2);
}

TEST_F(TrashPurge, RefusesALinkAmongWhatTheAppMovedThere) {
  const Path target = home_.write("folder/file").parent();
  fs::create_directory_symlink(target.bytes(), (home_ / "link").bytes());
  const Path link = trash(home_ / "link");
  // The default refuses a link and leaves it there, so the second call with the other handling
  // still finds it.
  EXPECT_EQ(purge(link).outcome, Outcome::notAPurgeableTrashItem);
  EXPECT_EQ(purge(link, SymbolicLinks::removeLinkItself).outcome, Outcome::purged);
  EXPECT_EQ(countBelow(target), 1);
}

TEST_F(TrashPurge, TakesOnlyWhatLiesDirectlyInATrash) {
  const Path item = trash(home_.write("folder/inner/file").parent().parent()), files = item.parent();
  const Path elsewhere = home_.write("elsewhere/file");
  const auto outcome = [](const Path& path, const Path& identified) {
    return TrashedItemPurger(SymbolicLinks::refuse)
        .purge({path, FileResourceIdentity::of(identified).value()})
        .outcome;
  };
  // Each path that exists is passed with its own identity, so the refusal can only come from where
  // it lies. The others borrow one from a file that exists. Paths with ".." are refused too, even
  // where they lead to a folder of the Trash.
  for (const Path& path : {files, files / "..", item / "inner", item / "..", elsewhere, Path("/"), Path()})
    EXPECT_EQ(outcome(path, itemExists(path) ? path : elsewhere), Outcome::notAPurgeableTrashItem)
        << path.display();
  EXPECT_EQ(outcome(files / "other", elsewhere), Outcome::missing);
  EXPECT_EQ(outcome(item, elsewhere), Outcome::identityChanged);

  const auto identity = FileResourceIdentity::of(item).value();
  // The new file is written after the identity was read. The item is refused as changed and keeps
  // its three entries: inner, its file and the new one.
  home_.write(".local/share/Trash/files/folder/new");
  EXPECT_EQ(TrashedItemPurger(SymbolicLinks::refuse).purge({item, identity}).outcome,
            Outcome::identityChanged);
  EXPECT_EQ(countBelow(item), 3);
}

TEST_F(TrashPurge, LeavesATrashAloneThatWasReplacedOrIsALink) {
  const Path files = trash(home_.write("file")).parent();
  const auto contents = TrashContentsMeasurer().measure().value();
  fs::rename(files.bytes(), (home_ / "other").bytes());
  // The path of the Trash still leads to the same files, but through a link. Both purging and
  // measuring have to refuse that, or a link could direct the removal to a folder anywhere.
  fs::create_directory_symlink((home_ / "other").bytes(), files.bytes());
  TrashedItemPurger purger(SymbolicLinks::refuse, contents.rootIdentity);
  const TrashItem& item = contents.items.at(0);
  EXPECT_EQ(purger.purge(item).outcome, Outcome::notAPurgeableTrashItem);
  EXPECT_TRUE(TrashedItemPurger::rootAccess());
  EXPECT_FALSE(TrashContentsMeasurer().measure());

  // Now there is a real folder again, but not the one that was measured. The purger that remembers
  // the old identity refuses, while one without such a memory takes the item.
  makeFolderUnlike(home_ / "other", files);
  fs::rename((home_ / "other/file").bytes(), item.url.bytes());
  EXPECT_EQ(purger.purge(item).outcome, Outcome::notAPurgeableTrashItem);
  EXPECT_EQ(purge(item.url).outcome, Outcome::purged);
}

TEST_F(TrashPurge, LeavesTheOriginalOfABindMount) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    const Path original = home_.write("original/file").parent();
    const Path item = trash(home_.write("item/inner/file").parent().parent());
    const Path point = home_.makeFolder(".local/share/Trash/files/item/inner/mounted");
    // The mounted folder comes from the same disk, so both sides have the same device number.
    // Comparing those numbers wouldn't reveal the border, and the original's file would be deleted
    // through the mount.
    ASSERT_EQ(mount(original.c_str(), point.c_str(), nullptr, MS_BIND, nullptr), 0);
    const Path file = home_.write(".local/share/Trash/files/item/mounted");
    ASSERT_EQ(mount((original / "file").c_str(), file.c_str(), nullptr, MS_BIND, nullptr), 0);
    const auto result = emptyTrash();
    ASSERT_THAT(result.failed, SizeIs(1));
    EXPECT_EQ(result.failed[0].reason, "partially removed; entry is on another volume");
    // The item lost its inner/file and so changed. The identity given back is the one it has now,
    // with which a further attempt can be made.
    EXPECT_EQ(result.failed[0].remainingIdentity, FileResourceIdentity::of(item));
    EXPECT_EQ(countBelow(original), 1);

    // The reason lacks "partially removed" this time, since the first run already took what could
    // be taken.
    EXPECT_EQ(purge(item).reason, "entry is on another volume") << "nothing else was left to remove";

    // Here the item itself is the mount point, and not something below it, which has a reason of
    // its own.
    const Path itself = home_.makeFolder(".local/share/Trash/files/mounted");
    ASSERT_EQ(mount(original.c_str(), itself.c_str(), nullptr, MS_BIND, nullptr), 0);
    EXPECT_EQ(purge(itself).reason, "item is on another volume");
    EXPECT_EQ(countBelow(original), 1);
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashPurge, WorksOnEveryVolumeAndToleratesThatOneIsTakenAway) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    const Path stick = home_.makeFolder("stick");
    ASSERT_EQ(mount("none", stick.c_str(), "tmpfs", 0, nullptr), 0);
    const Path item = trash(home_.write("stick/project/build/file").parent());
    trash(home_.write("file"));
    EXPECT_TRUE(stick.holds(item));
    const auto identity = FileResourceIdentity::of(item).value();
    EXPECT_EQ(TrashLook().at({.url = item, .identity = identity}), TrashedState::whole);

    // Another one is mounted in its place, and then none.
    ASSERT_EQ(mount("none", stick.c_str(), "tmpfs", 0, nullptr), 0);
    trash(home_.write("stick/other"));
    const auto expectAway = [&] {
      EXPECT_EQ(TrashLook().at({.url = item, .identity = identity}), TrashedState::outOfReach);
      const auto report = TrashedItemPurger(SymbolicLinks::refuse).purge({item, identity});
      // Reporting it as missing would drop an item that is still there once its disk returns. The
      // purge fails instead and names the missing disk as the cause.
      EXPECT_EQ(report.outcome, Outcome::failed) << "it's neither gone nor changed";
      EXPECT_EQ(report.cause, ItemCause::diskMissing);
    };
    expectAway();
    // The first call takes off the upper disk and the second the one below it, after which the
    // path is an ordinary folder in the home.
    ASSERT_EQ(umount(stick.c_str()), 0);
    ASSERT_EQ(umount2(stick.c_str(), MNT_DETACH), 0);
    expectAway();

    ASSERT_EQ(mount("none", stick.c_str(), "tmpfs", 0, nullptr), 0);
    const Path again = trash(home_.write("stick/again")), kept = trash(home_.write("stick/kept"));
    EXPECT_EQ(purge(again).outcome, Outcome::purged);
    // Emptying the home folder's Trash leaves that of other volumes as it is.
    EXPECT_THAT(emptyTrash().purged, SizeIs(1));
    EXPECT_TRUE(isTrashEmpty());
    EXPECT_EQ(contentOf(kept), "content");
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashPurge, PassesOverAFolderThatAnotherVolumePassesOffAsItsTrash) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    const Path stick = home_.makeFolder("stick"), important = home_.write("important/files/file").parent();
    ASSERT_EQ(mount("none", stick.c_str(), "tmpfs", 0, nullptr), 0);
    // This is the name under which a volume keeps a user's Trash. The disk's own link of that name
    // leads to a folder in the home that is built like a Trash, with a "files" folder in it.
    const std::string name = ".Trash-" + std::to_string(getuid());
    fs::create_directory_symlink(important.parent().bytes(), (stick / name).bytes());
    EXPECT_THAT(emptyTrash().requested, IsEmpty());
    EXPECT_EQ(purge(stick / name / "files/file").outcome, Outcome::notAPurgeableTrashItem);
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashPurge, TakesNothingForGoneWhileALinkLeadsToTheTrashOfAnotherDisk) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    const Path stick = home_.makeFolder("stick"), aside = stick / "aside";
    ASSERT_EQ(mount("none", stick.c_str(), "tmpfs", 0, nullptr), 0);
    trash(home_.write("other"));
    // The second path is the Trash on the stick, two levels above the item. This whole folder is
    // what gets replaced by a link.
    const Path item = trash(home_.write("stick/item")), ownTrash = item.parent().parent();
    FileResourceIdentity identity;
    const auto putLink = [&] {
      // A purge that runs after the link was taken away may rightly delete the item, so it's made
      // anew for the next round. Its identity must be read before the link hides it.
      if (!itemExists(item)) home_.write("stick/" + std::string(*stick.relativeName(item)));
      identity = FileResourceIdentity::of(item).value();
      fs::rename(ownTrash.bytes(), aside.bytes());
      // The link leads to a real Trash in which this item doesn't exist. Whoever follows it would
      // conclude that the item is gone.
      fs::create_directory_symlink((home_ / ".local/share/Trash").bytes(), ownTrash.bytes());
    };
    const auto takeLinkAway = [&] {
      // "aside" exists just while the link is in place, so this may be called twice without harm.
      if (!itemExists(aside)) return;
      fs::remove(ownTrash.bytes());
      fs::rename(aside.bytes(), ownTrash.bytes());
    };
    putLink();
    TrashLook look;
    EXPECT_EQ(look.at({.url = item, .identity = identity}), TrashedState::outOfReach);
    takeLinkAway();
    EXPECT_EQ(look.at({.url = item, .identity = identity}), TrashedState::whole);
    putLink();
    // The link vanishes at each possible moment of the purge. As the item is there when the purge
    // starts, "missing" is a wrong answer at any of them. The file records such an answer where
    // the check after the round can find it.
    interruptAtEveryMoment(
        [&] {
          if (TrashedItemPurger(SymbolicLinks::refuse).purge({item, identity}).outcome == Outcome::missing)
            home_.write("said to be gone");
        },
        takeLinkAway,
        [&] {
          EXPECT_FALSE(itemExists(home_ / "said to be gone"));
          takeLinkAway();
          putLink();
        });
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_F(TrashPurge, SortsEveryItemIntoOneListAndStopsBetweenItems) {
  for (const char* name : {"a", "b", "c"}) trash(home_.write(name));
  auto contents = TrashContentsMeasurer().measure().value();
  ASSERT_GE(contents.items.size(), 3U);
  // The list may go on with items from other disks of whoever runs this. They are cut off before
  // anything is deleted.
  contents.items.resize(3);
  std::vector<std::pair<std::int64_t, std::int64_t>> progress;
  const auto note = [&](std::int64_t done, std::int64_t total) { progress.emplace_back(done, total); };
  const TrashedItemPurger purger(SymbolicLinks::removeLinkItself);

  // Asks to stop as soon as one item was reported. The first is purged, the progress ends at 1 of
  // 3, and the other two count as not attempted.
  const auto stopped = TrashPurgeRun{purger, [&] { return !progress.empty(); }, note}.run(contents.items);
  EXPECT_TRUE(stopped.wasStopped);
  EXPECT_EQ(stopped.notAttemptedCount(), 2);
  EXPECT_THAT(progress, ElementsAre(std::pair(1, 3)));

  progress.clear();
  const auto rest = TrashPurgeRun{purger, neverStop, note}.run(contents.items);
  // The list is the same as before, so its first item no longer exists. It's neither purged nor
  // failed but left alone, and still counts in the progress.
  EXPECT_EQ(rest.leftAlone, std::vector{contents.items[0]});
  EXPECT_EQ(rest.purged, (std::vector{contents.items[1], contents.items[2]}));
  EXPECT_FALSE(rest.wasStopped);
  EXPECT_THAT(progress, ElementsAre(std::pair(1, 3), std::pair(2, 3), std::pair(3, 3)));
}

TEST_F(TrashPurge, TakesUpAgainWhatWasStopped) {
  for (int index = 0; index < 200; ++index) home_.write("build/" + std::to_string(index));
  trash(home_ / "build");
  auto contents = TrashContentsMeasurer().measure().value();
  contents.items.resize(1);
  TrashedItemPurger purger(SymbolicLinks::refuse);
  int questions = 0;
  // Only the fourth question is answered with yes. By then 128 of the 200 files are removed, which
  // leaves 72.
  const auto result = TrashPurgeRun{purger, [&] { return ++questions == 4; }, tellNobody}.run(contents.items);
  ASSERT_THAT(result.failed, SizeIs(1));
  EXPECT_TRUE(result.wasStopped);
  const TrashPurgeFailure& failure = result.failed[0];
  EXPECT_EQ(failure.reason, "partially removed; stopped during removal");
  EXPECT_EQ(failure.interruption, TrashRemovalInterruption::stopped);
  ASSERT_TRUE(failure.remainingIdentity);
  EXPECT_EQ(countBelow(failure.item.url), 72);
  // Removing files changed the folder, so the identity from the list would no longer be accepted.
  // The one in the failure is what makes it possible to go on.
  EXPECT_EQ(purger.purge({failure.item.url, *failure.remainingIdentity}).outcome, Outcome::purged);
  EXPECT_TRUE(isTrashEmpty());
}

TEST_F(TrashPurge, GivesTheIdentityOfAFolderThatFilledAgain) {
  for (int index = 0; index < 65; ++index) home_.write("build/" + std::to_string(index));
  const Path item = trash(home_ / "build");
  int questions = 0;
  // A file that comes after the names were read isn't removed.
  const TrashTreeRemover remover([&] {
    // The second question comes while the removal is under way and the names are already read. The
    // late file therefore stays, and the folder can't be removed.
    if (++questions == 2) home_.write(".local/share/Trash/files/build/late");
    return false;
  });
  const auto report =
      TrashedItemPurger(SymbolicLinks::refuse).purge({item, FileResourceIdentity::of(item).value()}, remover);
  // On Linux 39 is ENOTEMPTY. The item exists with a new date, so the report has to carry its
  // present identity for the next attempt.
  EXPECT_EQ(report.reason, "remove failed (NSPOSIXErrorDomain 39)");
  EXPECT_EQ(report.remainingIdentity, FileResourceIdentity::of(item));
  EXPECT_EQ(purge(item).outcome, Outcome::purged);
}

TEST_F(TrashPurge, CanBeKilledAtAnyMomentAndTakenUpAgain) {
  const Path important = home_.write("important/file").parent();
  // A kill can come before the move, between the move and the removal, or amid the removal. In
  // each case emptying the Trash has to finish the work without following the link to "important".
  killAtEveryMoment(
      [&] {
        home_.write("build/inner/file");
        home_.write("build/file");
        fs::create_directory_symlink(important.bytes(), (home_ / "build/link").bytes());
        purge(trash(home_ / "build"));
      },
      [&] {
        emptyTrash();
        // Looks at the items alone, as a kill may leave a note whose item is already gone or never
        // came.
        EXPECT_TRUE(fs::is_empty(Trash::ofHome().folder().bytes()));
        EXPECT_EQ(countBelow(important), 1);
        // A note without an item would send the next round's elsewhere.
        for (const char* folder : {"build", ".local/share/Trash/info"})
          fs::remove_all((home_ / folder).bytes());
      });
}

namespace {

/// A program that goes on working in a folder while it's being deleted. It knows the names that the folder
/// held, and moves things out, renames them and puts links to `important` in their place.
class Meddler {
 public:
  Meddler(const Path& item, const Path& outside, const Path& important, size_t seed)
      : item_(item), outside_(outside), important_(important), random_(seed) {}

  // Runs in a thread of its own until the flag is set, so the thread has to be joined before
  // hasEverything() reads the list that meddle() fills.
  void run(const std::atomic<bool>& isDone) {
    while (!isDone) meddle();
  }

  /// Whether all that was moved out is still there as it was when it came out.
  bool hasEverything() const {
    return std::ranges::all_of(rescued_, [](const auto& each) { return count(each.first) == each.second; });
  }

  static constexpr const char* folders[] = {"a", "a/b", "a/b/c", "a/d", "e", "e/f"};
  static constexpr int filesInEach = 6;

 private:
  void meddle() {
    std::string name = folders[random_.below(std::size(folders))];
    // Numbers from 0 to 5 choose a file in the folder and those from 6 to 11 the folder itself, so
    // half of the attempts go for whole folders.
    const size_t file = random_.below(2 * filesInEach);
    if (file < filesInEach) name += "/" + std::to_string(file);
    const Path place = item_ / name;
    if (random_.below(4) == 0) {
      // The result doesn't matter: the place may be deleted or moved already, and then nothing
      // happens.
      rename(place.c_str(), (place.parent() / "renamed").c_str());
      return;
    }
    // The number of things rescued so far is a free name, as a failed move adds nothing to the
    // list.
    const Path rescued = outside_ / std::to_string(rescued_.size());
    if (rename(place.c_str(), rescued.c_str()) != 0) return;
    // Counted right after the move. If the removal goes on in a folder that it had opened before,
    // entries vanish later and the count no longer matches.
    rescued_.emplace_back(rescued, count(rescued));
    if (random_.below(2) == 0) (void)symlink(important_.c_str(), place.c_str());
  }

  static std::ptrdiff_t count(const Path& path) {
    std::error_code missing;
    // Looks at the entry itself and doesn't follow a link. A missing entry gives -1, so it differs
    // from an empty folder with 0 and from a single file with 1.
    if (!fs::is_directory(fs::symlink_status(path.bytes(), missing)))
      return fs::exists(fs::symlink_status(path.bytes(), missing)) ? 1 : -1;
    return std::distance(fs::recursive_directory_iterator(path.bytes()), fs::recursive_directory_iterator());
  }

  const Path item_, outside_, important_;
  Mutator random_;
  std::vector<std::pair<Path, std::ptrdiff_t>> rescued_;
};

}  // namespace

TEST_F(TrashPurge, RemovesNothingThatIsMovedOutMeanwhile) {
  // None of the Meddler's names occurs in here, so it can't move anything out through one of its
  // own links. A missing entry is then the remover's doing.
  const Path important = home_.write("important/folder/file").parent().parent();
  for (size_t round = 0; round < Mutator::rounds(200); ++round) {
    const Path outside = home_.makeFolder("outside");
    for (const char* folder : Meddler::folders) {
      const Path path = home_.makeFolder(std::string("item/") + folder);
      // mknod makes an empty file without opening it, which keeps many rounds quick.
      for (int file = 0; file < Meddler::filesInEach; ++file)
        ASSERT_EQ(mknod((path / std::to_string(file)).c_str(), S_IFREG | 0600, 0), 0);
    }
    const Path item = trash(home_ / "item");
    // The round is the seed, so a failing round repeats the same choices, though not the same
    // timing.
    Meddler meddler(item, outside, important, round);
    std::atomic<bool> isDone = false;
    std::thread thread;
    const TrashTreeRemover remover([&] {
      // The remover's first question starts the thread, so the meddling begins when the removal is
      // under way. The join below relies on at least one question being asked.
      if (!thread.joinable()) thread = std::thread([&] { meddler.run(isDone); });
      return false;
    });
    // The outcome isn't checked, as it depends on the timing. What counts is what survives
    // outside.
    TrashedItemPurger(SymbolicLinks::refuse).purge({item, FileResourceIdentity::of(item).value()}, remover);
    isDone = true;
    thread.join();
    ASSERT_TRUE(meddler.hasEverything()) << "round " << round;
    ASSERT_EQ(countBelow(important), 2) << "round " << round;
    // The next Meddler numbers its rescued things from 0 again and needs an empty folder. Emptying
    // the Trash afterwards also shows that whatever the disturbed purge left can still be removed.
    fs::remove_all(outside.bytes());
    emptyTrash();
    ASSERT_TRUE(isTrashEmpty()) << "round " << round;
  }
}
