#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "CleanerCore/Scan/StorageScanner.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "CleanupHome.h"
#include "foundation/Trash.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

/// The tests that hold for both modes.
class CleaningServiceTest : public testing::TestWithParam<CleaningMode> {
 protected:
  CleanResult clean(const std::vector<CleanupCandidate>& candidates) const {
    return home_.clean(candidates, GetParam());
  }
  /// Expects that the item stays, and why.
  void expectRefused(const CleanupCandidate& candidate, const std::string& reason) const {
    const auto result = clean({candidate});
    EXPECT_THAT(result.cleanedItems, IsEmpty()) << candidate.url.bytes();
    ASSERT_THAT(result.failedItems, SizeIs(1));
    EXPECT_EQ(result.failedItems[0].reason, reason);
    EXPECT_EQ(result.failedItems[0].candidate, candidate);
  }
  Path cache(std::string_view name) const { return home_.write("Library/Caches/" + std::string(name)); }

  const CleanupHome home_;
};
INSTANTIATE_TEST_SUITE_P(, CleaningServiceTest, testing::ValuesIn(allCases<CleaningMode>()),
                         [](const auto& mode) { return std::string(rawValue(mode.param)); });

}  // namespace

TEST(CleaningService, MovesToTheTrashAndSaysWhereItWent) {
  const CleanupHome home;
  const Path item = home.write("Library/Caches/app/inner/file").parent().parent();
  const auto candidate = home.candidate(item);
  const auto result = home.clean({candidate});
  ASSERT_THAT(result.cleanedItems, SizeIs(1));
  const CleanedItem& cleaned = result.cleanedItems[0];
  const Path trash = Trash::ofHome().folder();
  EXPECT_EQ(cleaned, (CleanedItem{candidate, trash / "app", trash, FileResourceIdentity::of(trash / "app"),
                                  getuid()}));
  EXPECT_TRUE(cleaned.isRestoreAuthorized());
  EXPECT_EQ(contentOf(trash / "app/inner/file"), "content");
  EXPECT_EQ(Trash::ofHome().originalPath(trash / "app"), item);
  EXPECT_FALSE(itemExists(item));
}

TEST(CleaningService, DeletesForGoodWithoutATrace) {
  const CleanupHome home;
  const Path folder = home.write("Library/Caches/app/inner/\xFF").parent().parent();
  const Path file = home.write("Library/Caches/file");
  const std::vector<CleanupCandidate> candidates = {home.candidate(folder), home.candidate(file)};
  const auto result = home.clean(candidates, CleaningMode::deletePermanently);
  EXPECT_THAT(result.cleanedItems, ElementsAre(CleanedItem{candidates[0]}, CleanedItem{candidates[1]}));
  EXPECT_TRUE(fs::is_empty(home.caches.bytes()));
  EXPECT_FALSE(itemExists(Trash::ofHome().folder()));
}

TEST_P(CleaningServiceTest, NeverFollowsALinkToAnImportantFolder) {
  const Path important = home_.write("Documents/thesis.txt", "precious").parent();
  const Path junk = cache("junk/file").parent();
  fs::create_directory_symlink(important.bytes(), (junk / "link").bytes());
  EXPECT_THAT(clean({home_.candidate(junk)}).cleanedItems, SizeIs(1));
  EXPECT_EQ(contentOf(important / "thesis.txt"), "precious");

  const Path link = home_.caches / "link";
  fs::create_directory_symlink(important.bytes(), link.bytes());
  expectRefused(home_.candidate(link), refusal(CleaningError::pathNotAllowed, important));
  expectRefused(home_.candidate(link / "thesis.txt"),
                refusal(CleaningError::pathNotAllowed, important / "thesis.txt"));
  fs::create_directory_symlink("real", (home_.caches / "inner link").bytes());
  cache("real/file");
  expectRefused(home_.candidate(home_.caches / "inner link"),
                refusal(CleaningError::symbolicLink, home_.caches / "inner link"));
  expectRefused(home_.candidate(home_.caches / "inner link/file"),
                refusal(CleaningError::symbolicLink, home_.caches / "inner link"));
}

TEST_P(CleaningServiceTest, LeavesAlonWhatIsMountedInAnItem) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  Fork process([&] {
    startPrivateMounts();
    const Path original = home_.write("server/share/old file", "of somebody else").parent();
    const Path build = cache("build/output").parent(), point = home_.makeFolder("Library/Caches/build/a/mnt");
    const Path file = cache("build 2/file"), whole = home_.makeFolder("Library/Caches/whole");
    const std::vector<CleanupCandidate> candidates = {home_.candidate(build), home_.candidate(file.parent()),
                                                      home_.candidate(whole)};
    // A folder of the same disk shows no other device number.
    ASSERT_EQ(mount(original.c_str(), point.c_str(), nullptr, MS_BIND, nullptr), 0);
    ASSERT_EQ(mount((original / "old file").c_str(), file.c_str(), nullptr, MS_BIND, nullptr), 0);
    ASSERT_EQ(mount("none", whole.c_str(), "tmpfs", 0, nullptr), 0);
    expectRefused(candidates[0], refusal(CleaningError::pathNotAllowed, point));
    expectRefused(candidates[1], refusal(CleaningError::pathNotAllowed, file));
    expectRefused(candidates[2], refusal(CleaningError::pathNotAllowed, whole));
    EXPECT_EQ(contentOf(original / "old file"), "of somebody else");
  });
  EXPECT_TRUE(process.succeeded());
}

TEST(CleaningService, KnowsItsWayAroundLayeredVolumes) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  const TestFolder layers;
  Fork process([&] {
    startPrivateMounts();
    // On two disks, else the layers share their numbers.
    ASSERT_EQ(mount("none", layers.makeFolder("lower").c_str(), "tmpfs", 0, nullptr), 0);
    const CleanupHome home;
    for (const char* name : {"a", "b", "c/inner/file"})
      layers.write(std::string("lower/Library/Caches/") + name, "content");
    const std::string options = "lowerdir=" + (layers / "lower").bytes()
                                + ",upperdir=" + layers.makeFolder("upper").bytes()
                                + ",workdir=" + layers.makeFolder("work").bytes();
    if (mount("overlay", home.path().c_str(), "overlay", 0, options.c_str()) != 0) return;  // Not everywhere.
    const Path file = home.caches / "a", other = home.caches / "b", inner = home.caches / "c";
    const auto moved = home.clean({home.candidate(file)});
    EXPECT_THAT(moved.cleanedItems, SizeIs(1));
    EXPECT_THAT(home.restore(moved.cleanedItems).restoredItems, SizeIs(1));
    EXPECT_EQ(contentOf(file), "content");
    // The folder has to keep its name until it's empty.
    const auto deleted =
        home.clean({home.candidate(other), home.candidate(inner)}, CleaningMode::deletePermanently);
    EXPECT_THAT(deleted.cleanedItems, SizeIs(2));
    EXPECT_FALSE(itemExists(other) || itemExists(inner));
  });
  EXPECT_TRUE(process.succeeded());
}

TEST_P(CleaningServiceTest, RefusesWhatIsNoLongerWhatTheScanSaw) {
  const Path replaced = cache("replaced/file").parent(), written = cache("written");
  const Path grown = cache("grown/inner/file").parent().parent(), gone = cache("gone");
  const std::vector<CleanupCandidate> candidates = {home_.candidate(replaced), home_.candidate(written),
                                                    home_.candidate(grown), home_.candidate(gone)};
  fs::rename(replaced.bytes(), (home_ / "elsewhere").bytes());
  cache("replaced/another file");
  home_.write("Library/Caches/written", "CONTENT");
  setModified(grown / "inner/file", Date::now() + 100);
  fs::remove(gone.bytes());
  expectRefused(candidates[0], refusal(CleaningError::cleanupCandidateChanged, replaced));
  expectRefused(candidates[1], refusal(CleaningError::cleanupCandidateChanged, written));
  expectRefused(candidates[2], refusal(CleaningError::cleanupCandidateRecentlyModified, grown));
  const CleanResult tooLate = clean({candidates[3]});
  EXPECT_THAT(tooLate.failedItems, IsEmpty());
  EXPECT_THAT(tooLate.goneItems, SizeIs(1));
  EXPECT_TRUE(itemExists(replaced / "another file"));
}

TEST_P(CleaningServiceTest, LeavesWhatWasChosenFromTheStartOnceItsProgramRuns) {
  const CleanupScope scope({ScanLocation::make({.rootURL = home_.makeFolder(".cache")})});
  for (const Path& item : {home_.write(".cache/falkon/page").parent(), home_.write(".cache/qutebrowser")}) {
    auto candidate = CleanupCandidate::make({.url = item, .isSelectedByDefault = true});
    char testsName[16];
    prctl(PR_GET_NAME, testsName);
    prctl(PR_SET_NAME, std::string(item.name()).c_str());
    const CleanResult refused = CleaningService().clean({candidate}, scope, GetParam());
    candidate.isSelectedByDefault = false;
    const CleanResult chosenByHand = CleaningService().clean({candidate}, scope, GetParam());
    prctl(PR_SET_NAME, testsName);
    ASSERT_THAT(refused.failedItems, SizeIs(1));
    EXPECT_EQ(refused.failedItems[0].reason, refusal(CleaningError::cleanupCandidateInUse, item));
    EXPECT_THAT(chosenByHand.cleanedItems, SizeIs(1));
  }
}

TEST_P(CleaningServiceTest, TakesDatesThatDifferByASecondForTheSame) {
  const Path item = cache("item");
  const Date date = {700'000'000};
  setModified(item, date);
  auto candidate = home_.candidate(item);
  for (const double difference : {-1.001, 1.001}) {
    candidate.lastModified = date + difference;
    expectRefused(candidate, refusal(CleaningError::cleanupCandidateRecentlyModified, item));
  }
  candidate.lastModified = date + 1;
  EXPECT_THAT(clean({candidate}).cleanedItems, SizeIs(1));
}

TEST_P(CleaningServiceTest, RefusesPlacesThatMustNotBeTouched) {
  const TestFolder otherHome;
  const Path foreign = otherHome.write("Library/Caches/app/file");
  for (const Path& path : {home_.path(), home_.write("Documents/file"), home_.caches, foreign,
                           Path("/etc/passwd"), Path("/"), home_.write("Library/Mail/letter"),
                           cache("Pictures.photoslibrary/file"), cache("app/../../../Documents/file")})
    expectRefused(CleanupCandidate::make({.url = path}),
                  refusal(CleaningError::pathNotAllowed, path.standardized()));

  const Path library = cache("app/.hidden/Pictures.photoslibrary/file").parent();
  expectRefused(home_.candidate(home_.caches / "app"), refusal(CleaningError::protectedUserData, library));
  EXPECT_TRUE(itemExists(library / "file"));
}

TEST_P(CleaningServiceTest, LooksForLinksOfProgramsToAnItem) {
  const Path chats = cache("chats/database").parent();
  const auto candidate = home_.candidate(chats);
  fs::create_directory_symlink(chats.bytes(), (home_.makeFolder(".config") / "Signal").bytes());
  expectRefused(candidate, refusal(CleaningError::pathNotAllowed, chats));
}

TEST_P(CleaningServiceTest, LeavesAloneWhatOtherPeopleOwn) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  const Path film = cache("film"), inner = cache("folder/film");
  const std::vector<CleanupCandidate> candidates = {home_.candidate(film), home_.candidate(inner.parent())};
  for (const Path& file : {film, inner}) ASSERT_EQ(chown(file.c_str(), 65534, 65534), 0);
  expectRefused(candidates[0], refusal(CleaningError::protectedUserData, film));
  expectRefused(candidates[1], refusal(CleaningError::protectedUserData, inner));
}

TEST_P(CleaningServiceTest, StaysAwayFromEveryTrash) {
  const Trash trash = Trash::ofHome();
  const Path trashed = trash.moveIn(home_.write("letter")).value();
  const Path volume = home_.makeFolder("volume"), data = home_.write(".local/share/app/file").parent();
  const bool hasVolume = canMountPrivately();
  Fork process([&] {
    if (hasVolume) {
      startPrivateMounts();
      ASSERT_EQ(mount("none", volume.c_str(), "tmpfs", 0, nullptr), 0);
      home_.write("volume/.Trash/1000/files/letter");
      home_.write("volume/.Trash-1000/info/letter.trashinfo");
    }
    std::vector<ScanLocation> locations;
    for (const Path& root :
         {trash.folder(), trash.folder().parent(), data.parent(), home_ / ".local", volume})
      locations.push_back(ScanLocation::make({.rootURL = root, .includesHiddenFiles = true}));
    const CleanupScope scope(locations);
    const auto offered = StorageScanner().scan(locations, Date::now()).candidates;
    ASSERT_THAT(offered, SizeIs(1));
    EXPECT_EQ(offered[0].url, data);

    std::vector<CleanupCandidate> candidates;
    for (const Path& path :
         {trashed, trash.folder(), trash.folder().parent() / "info", trash.folder().parent(), data.parent(),
          volume / ".Trash", volume / ".Trash-1000/info"})
      candidates.push_back(CleanupCandidate::make({.url = path}));
    EXPECT_THAT(CleaningService().clean(candidates, scope, GetParam()).cleanedItems, IsEmpty());
  });
  EXPECT_TRUE(process.succeeded());
  EXPECT_EQ(trash.originalPath(trashed), home_ / "letter");
}

TEST_P(CleaningServiceTest, RefusesEverythingBelowARootThatWasReplaced) {
  const Path item = cache("item");
  const auto candidate = home_.candidate(item);
  const CleanupScope scope = home_.scope();
  const auto clean = [&] {
    return CleaningService().clean({candidate}, scope, GetParam()).failedItems.at(0).reason;
  };
  fs::rename(home_.caches.bytes(), (home_ / "Library/old").bytes());
  EXPECT_THAT(CleaningService().clean({candidate}, scope, GetParam()).goneItems, SizeIs(1));
  makeFolderUnlike(home_ / "Library/old", home_.caches);
  EXPECT_THAT(CleaningService().clean({candidate}, scope, GetParam()).goneItems, SizeIs(1));
  fs::rename((home_ / "Library/old/item").bytes(), item.bytes());
  EXPECT_EQ(clean(), refusal(CleaningError::folderMissing, home_.caches));

  fs::rename(home_.caches.bytes(), (home_ / "Library/new").bytes());
  fs::create_directory_symlink("new", home_.caches.bytes());
  EXPECT_EQ(clean(), refusal(CleaningError::folderMissing, home_.caches));
  EXPECT_TRUE(itemExists(item));
}

TEST_P(CleaningServiceTest, NeverTakesWhatIsPutInTheWayWhileItWorks) {
  const Path documents = home_.write("Documents/app/file", "precious").parent().parent();
  const Path junk = home_.caches / "app", hidden = home_ / "hidden";
  const Path trashed = Trash::ofHome().folder() / "app";
  // A link to the documents takes the place of the junk, or of the folder around it.
  for (const auto& [place, target] : {std::pair(junk, documents / "app"), {home_.caches, documents}}) {
    CleanupCandidate candidate = home_.candidate(cache("app/file").parent());
    const auto putLink = [&] {
      if (rename(place.c_str(), hidden.c_str()) == 0)
        fs::create_directory_symlink(target.bytes(), place.bytes());
    };
    int cleaned = 0, refused = 0;
    const auto check = [&] {
      if (itemExists(hidden)) {
        fs::remove(place.bytes());
        fs::rename(hidden.bytes(), place.bytes());
      }
      EXPECT_EQ(contentOf(documents / "app/file"), "precious");
      const bool isLeft = itemExists(junk);
      ++(isLeft ? refused : cleaned);
      if (GetParam() == CleaningMode::moveToTrash) {
        EXPECT_EQ(contentOf((isLeft ? junk : trashed) / "file"), "content");
      }
      for (const Path& each : {junk, trashed.parent().parent()}) fs::remove_all(each.bytes());
      candidate = home_.candidate(cache("app/file").parent());
    };
    // While it looks at the item, and then while it moves or deletes it.
    for (int moment = 1, questions = 1; questions >= moment; ++moment) {
      questions = 0;
      const CleaningService service([&] {
        if (++questions == moment) putLink();
        return false;
      });
      service.clean({candidate}, home_.scope(), GetParam());
      check();
    }
    interruptAtEveryMoment([&] { clean({candidate}); }, putLink, check);
    EXPECT_GT(cleaned, 0);
    EXPECT_GT(refused, 0);
  }
}

TEST_P(CleaningServiceTest, EndsBetweenTwoItemsWhenCancelled) {
  std::vector<CleanupCandidate> candidates;
  for (const char* name : {"a", "b", "c", "d"}) candidates.push_back(home_.candidate(cache(name)));
  const CleaningService service([&] { return !itemExists(home_.caches / "b"); });
  const auto result = service.clean(candidates, home_.scope(), GetParam());
  EXPECT_TRUE(result.wasCancelled);
  EXPECT_THAT(result.cleanedItems, SizeIs(2));
  EXPECT_THAT(result.failedItems, IsEmpty());
  EXPECT_TRUE(itemExists(home_.caches / "c"));

  const CleaningService last([&] { return !itemExists(home_.caches / "d"); });
  EXPECT_FALSE(last.clean({candidates[3]}, home_.scope(), GetParam()).wasCancelled) << "everything was done";

  bool isCancelled = false;
  const auto whileAsked = CleaningService([&] {
                            return isCancelled;
                          }).clean({candidates[2]}, home_.scope(), GetParam(), [&](const Path&) {
    isCancelled = true;
    return ItemReason();
  });
  EXPECT_EQ(whileAsked, CleanResult{.wasCancelled = true});

  const auto none = CleaningService([] { return true; }).clean({}, home_.scope(), GetParam());
  EXPECT_EQ(none, CleanResult());
}

TEST_P(CleaningServiceTest, GoesOnAfterAFailureAndSaysWhatTheSystemSaid) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  const Path locked = cache("locked/inner/file").parent(), free = cache("free");
  for (const auto& entry : fs::recursive_directory_iterator(home_.path().bytes()))
    ASSERT_EQ(lchown(entry.path().c_str(), 65534, 65534), 0);
  ASSERT_EQ(chown(home_.path().c_str(), 65534, 65534), 0);
  for (const Path& folder : {locked, locked.parent()}) {
    ASSERT_EQ(chown(folder.c_str(), 0, 0), 0);
    fs::permissions(folder.bytes(), fs::perms(0755));
  }
  Fork user([&] {
    ASSERT_EQ(setresuid(65534, 65534, 65534), 0);
    const auto result = clean({home_.candidate(locked.parent()), home_.candidate(free)});
    ASSERT_THAT(result.failedItems, SizeIs(1));
    EXPECT_EQ(result.failedItems[0].reason, "Permission denied");
    EXPECT_THAT(result.cleanedItems, SizeIs(1));
  });
  EXPECT_TRUE(user.succeeded());
  EXPECT_TRUE(itemExists(locked / "file"));
}

TEST(CleaningService, SaysWhenOnlyAPartWasDeletedAndWhenADiskHasNoTrash) {
  if (getuid() != 0 || !canMountPrivately()) GTEST_SKIP() << "Only root can make what others can't change.";
  const CleanupHome home;
  const Path disk = home.makeFolder("disk");
  ASSERT_EQ(chown(home.path().c_str(), 65534, 65534), 0);
  Fork user([&] {
    startPrivateMounts();
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, "mode=0755"), 0);
    for (const char* file : {"folder/item/free", "folder/item/locked/file"})
      home.write("disk/" + std::string(file));
    for (const auto& entry : fs::recursive_directory_iterator((disk / "folder").bytes()))
      ASSERT_EQ(lchown(entry.path().c_str(), 65534, 65534), 0);
    ASSERT_EQ(chown((disk / "folder").c_str(), 65534, 65534), 0);
    fs::permissions((disk / "folder/item/locked").bytes(), fs::perms(0755));
    ASSERT_EQ(chown((disk / "folder/item/locked").c_str(), 0, 0), 0);
    ASSERT_EQ(setresuid(65534, 65534, 65534), 0);

    const CleanupScope scope({ScanLocation::make({.rootURL = disk / "folder"})});
    const auto candidate = CleanupCandidate::make({.url = disk / "folder/item"});
    const auto reason = [&](CleaningMode mode) {
      return CleaningService().clean({candidate}, scope, mode).failedItems.at(0).reason;
    };
    EXPECT_EQ(reason(CleaningMode::moveToTrash),
              "The disk has no Trash, and none could be made there: Permission denied");
    fs::permissions((disk / "folder").bytes(), fs::perms(0555));
    EXPECT_EQ(reason(CleaningMode::moveToTrash), "Permission denied");
    fs::permissions((disk / "folder").bytes(), fs::perms(0755));
    EXPECT_TRUE(itemExists(disk / "folder/item/free"));
    EXPECT_EQ(reason(CleaningMode::deletePermanently),
              "Only a part of the folder could be deleted: Permission denied");
    EXPECT_FALSE(itemExists(disk / "folder/item/free"));
  });
  EXPECT_TRUE(user.succeeded());
}

TEST(CleaningService, TellsADiskThatStoresNothingFromAnItemThatCannotBeMoved) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  const CleanupHome home;
  const struct {
    unsigned call, error;  // Drives may say no more than that something failed.
    bool isFull;
    ItemReason reason;
  } cases[] = {{SYS_mkdirat, EIO, false, nothingStored},
               {SYS_mkdirat, EIO, true, {ItemCause::diskFull, "No space left on device"}},
               {SYS_mkdirat, EROFS, true, {ItemCause::diskReadOnly, "Read-only file system"}},
               {SYS_close, EIO, false, nothingStored},
               {SYS_renameat2, EIO, false, {ItemCause::unreadable, "Input/output error"}}};
  for (const auto& [call, error, isFull, reason] : cases) {
    Fork process([&] {
      startPrivateMounts();
      const Path disk = home.makeFolder("disk");
      ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, "size=64k"), 0);
      const Path item = home.write("disk/folder/item");
      if (isFull) home.reserve("disk/film", 60 << 10);
      const CleanupScope scope({ScanLocation::make({.rootURL = item.parent()})});
      takeAwayCall(call, error);
      const auto failed =
          CleaningService()
              .clean({CleanupCandidate::make({.url = item})}, scope, CleaningMode::moveToTrash)
              .failedItems.at(0);
      EXPECT_EQ(failed.cause, reason.cause);
      EXPECT_EQ(failed.reason, reason.text);
    });
    EXPECT_TRUE(process.succeeded()) << call << error << isFull;
  }
}

TEST(CleaningService, KnowsATrashThatBelongsToTheAdministrator) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  const CleanupHome home;
  const Path item = home.write("Library/Caches/item"), trash = home.makeFolder(".local/share/Trash");
  for (const auto& entry : fs::recursive_directory_iterator(home.path().bytes()))
    ASSERT_EQ(lchown(entry.path().c_str(), 65534, 65534), 0);
  ASSERT_EQ(chown(home.path().c_str(), 65534, 65534), 0);
  for (const char* each : {"", "files", "info"}) {
    const Path folder = home.makeFolder(".local/share/Trash/" + std::string(each));
    ASSERT_EQ(chown(folder.c_str(), 0, 0) + chmod(folder.c_str(), 0700), 0);
  }
  Fork user([&] {
    ASSERT_EQ(setresuid(65534, 65534, 65534), 0);
    const auto result = home.clean({home.candidate(item)});
    ASSERT_THAT(result.failedItems, SizeIs(1));
    EXPECT_EQ(result.failedItems[0].cause, ItemCause::trashOfAdministrator);
    EXPECT_THAT(StorageScanner().scan(home.locations, Date::now()).skippedItems,
                ElementsAre(SkippedItem::make(home.caches, StorageScannerSkipReason::trashOfAdministrator)));
  });
  EXPECT_TRUE(user.succeeded());
}

TEST(CleaningService, CannotConfirmADeletionWhenAnUnknownItemTookThePlace) {
  const CleanupHome home;
  const Path item = home.write("Library/Caches/item"), caught = home / "caught";
  auto candidate = home.candidate(item);
  candidate.resourceIdentity = {};
  candidate.lastModified = {};
  int caughtCount = 0;
  interruptAtEveryMoment(
      [&] {
        const auto result = home.clean({candidate}, CleaningMode::deletePermanently);
        if (result.failedItems.empty()) return;
        EXPECT_EQ(result.failedItems[0].reason,
                  refusal(CleaningError::cleanupPostOperationVerificationFailed, item));
        home.write("caught");
      },
      // Another program makes it anew.
      [&] {
        if (!itemExists(item)) home.write("Library/Caches/item");
      },
      [&] {
        caughtCount += fs::remove(caught.bytes());
        home.write("Library/Caches/item");
      });
  EXPECT_GT(caughtCount, 0);
}

TEST(CleaningService, LosesNothingWheneverItIsKilled) {
  const CleanupHome home;
  std::vector<CleanupCandidate> candidates;
  for (const char* name : {"one", "two"})
    candidates.push_back(
        home.candidate(home.write(std::string("Library/Caches/") + name + "/build/file", name).parent()));
  const Trash trash = Trash::ofHome();
  killAtEveryMoment([&] { home.clean(candidates); },
                    [&] {
                      std::error_code none;
                      for (const auto& entry : fs::directory_iterator(trash.folder().bytes(), none)) {
                        const Path trashed(entry.path()),
                            original = home.caches / contentOf(trashed / "file") / "build";
                        EXPECT_EQ(trash.originalPath(trashed), original);
                        EXPECT_TRUE(trash.moveBack(trashed, original));
                      }
                      for (const auto& candidate : candidates)
                        EXPECT_EQ(FileResourceIdentity::of(candidate.url), candidate.resourceIdentity);
                      fs::remove_all(trash.folder().parent().bytes());
                    });
}

TEST(CleaningService, LeavesNothingHiddenWhenItIsKilledWhileDeleting) {
  const CleanupHome home;
  const auto remove = [&](const char* name) {
    const Path item = home.write(std::string("Library/Caches/") + name + "/file").parent();
    EXPECT_THAT(home.clean({home.candidate(item)}, CleaningMode::deletePermanently).cleanedItems, SizeIs(1));
  };
  killAtEveryMoment([&] { remove("one"); },
                    [&] {
                      remove("two");
                      for (const auto& entry : fs::directory_iterator(home.caches.bytes()))
                        EXPECT_EQ(entry.path().filename(), "one");
                    });
}
