#include <cmath>
#include <filesystem>
#include <gmock/gmock.h>
#include <map>
#include <sys/mount.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "CleanerCore/Scan/StorageScanner.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/FileStatus.h"
#include "foundation/Task.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using namespace StorageScannerSkipReason;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

constexpr double day = 86'400;

/// A home whose "junk" folder is scanned. Everything in it is 30 days old unless a test says otherwise.
class StorageScannerTest : public testing::Test {
 protected:
  ScanReport scan(const StorageScanner::ProgressHandler& onProgress = {}) {
    return StorageScanner(configuration_).scan({ScanLocation::make(location_)}, now_, onProgress);
  }

  void age() { setModified(root_, now_ - 30 * day); }

  static std::vector<std::string> offered(const ScanReport& report) {
    std::vector<std::string> names;
    for (const CleanupCandidate& each : report.candidates) names.push_back(each.displayName);
    return names;
  }
  std::map<std::string, std::string> skipped(const ScanReport& report) const {
    std::map<std::string, std::string> reasons;
    for (const SkippedItem& each : report.skippedItems)
      reasons[std::string(root_.relativeName(each.url).value_or("."))] = each.reason;
    return reasons;
  }
  static std::int64_t spaceOf(const Path& file) { return FileStatus::of(file)->allocatedSize; }

  const TestHome home_;
  const Path root_ = home_.makeFolder("junk");
  const Date now_ = {std::ceil(Date::now().seconds)};
  ScanLocation location_ = {.rootURL = root_, .category = CleanupCategory::userCaches};
  StorageScanner::Configuration configuration_;
};

}  // namespace

TEST_F(StorageScannerTest, OffersOnlyWhatMayGo) {
  const TestFolder important;
  important.write("thesis", std::string(100'000, 'x'));
  for (const char* file : {"plain/file", "file", "Photos.photoslibrary/1.jpg", "phone/old.BACKUP/data",
                           "touched/file", "changed/old", "changed/new", "concealed/.file",
                           "com.example.app/file", "bundled/Tool.app/file", "new"})
    home_.write("junk/" + std::string(file));
  fs::create_directory_symlink(important.path().bytes(), (root_ / "link").bytes());
  fs::create_directories((root_ / "hollow/inside").bytes());
  fs::create_directory_symlink(important.path().bytes(), (root_ / "hollow/link").bytes());
  age();
  for (const char* name : {"changed/new", "new"}) setModified(root_ / name, now_ - 10);
  fs::rename((root_ / "touched/file").bytes(), (root_ / "touched/renamed").bytes());

  location_.minimumModificationAge = day;
  const ScanReport report = scan();
  EXPECT_THAT(offered(report), UnorderedElementsAre("plain", "file", "com.example.app"));
  EXPECT_THAT(skipped(report),
              UnorderedElementsAre(Pair("Photos.photoslibrary", protectedUserDataPath.text),
                                   Pair("phone", containsProtectedUserData.text),
                                   Pair("touched", recentlyModified.text),
                                   Pair("changed", recentlyModified.text), Pair("new", recentlyModified.text),
                                   Pair("concealed", emptyItem.text), Pair("bundled", emptyItem.text),
                                   Pair("hollow", emptyItem.text), Pair("link", symbolicLinkSkipped.text)));
  EXPECT_THAT(report.scannedRoots, ElementsAre(root_));
  EXPECT_TRUE(report.hasCompletedScan);

  location_.includesHiddenFiles = location_.includesPackageDescendants = true;
  location_.minimumModificationAge = 0;
  EXPECT_THAT(offered(scan()), UnorderedElementsAre("plain", "file", "com.example.app", "touched", "changed",
                                                    "new", "concealed", "bundled"));
}

TEST_F(StorageScannerTest, CountsNothingThatALinkLeadsTo) {
  const TestFolder important;
  important.write("thesis", std::string(100'000, 'x'));
  const Path file = home_.write("junk/build/output");
  fs::create_directory_symlink(important.path().bytes(), (root_ / "build/thesis").bytes());
  fs::create_directory_symlink("..", (root_ / "build/up").bytes());
  fs::create_hard_link(file.bytes(), (root_ / "build/second name").bytes());
  age();
  const auto report = scan();
  ASSERT_THAT(offered(report), ElementsAre("build"));
  EXPECT_EQ(report.candidates[0].sizeBytes, spaceOf(file));
  EXPECT_EQ(report.candidates[0].lastModified, now_ - 30 * day) << "the links or their targets are newer";
  EXPECT_EQ(report.candidates[0].resourceIdentity, FileResourceIdentity::of(root_ / "build"));
}

TEST_F(StorageScannerTest, CountsAFileWithSeveralNamesOnlyWhenAllOfThemGo) {
  const Path inside = home_.write("junk/packages/inside"), project = home_.makeFolder("project");
  fs::create_hard_link(inside.bytes(), (root_ / "packages/again").bytes());
  for (const char* file : {"packages/linked", "linked/file", "alone"})
    fs::create_hard_link(home_.write("junk/" + std::string(file), std::string(100'000, 'x')).bytes(),
                         (project / Path(file).name()).bytes());
  age();
  const auto report = scan();
  ASSERT_THAT(offered(report), ElementsAre("packages"));
  EXPECT_EQ(report.candidates[0].sizeBytes, spaceOf(inside));
  EXPECT_THAT(skipped(report),
              UnorderedElementsAre(Pair("linked", freesNothing.text), Pair("alone", freesNothing.text)));
}

TEST_F(StorageScannerTest, OffersNothingInWhichADiskIsMounted) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  home_.write("junk/build/output");
  const Path share = home_.makeFolder("junk/build/share"), alone = home_.makeFolder("junk/alone");
  home_.write("server/precious", std::string(100'000, 'x'));
  const auto check = [&] {
    startPrivateMounts();
    for (const Path& point : {share, alone})
      ASSERT_EQ(mount((home_ / "server").c_str(), point.c_str(), nullptr, MS_BIND, nullptr), 0);
    const ScanReport report = scan();
    EXPECT_THAT(offered(report), IsEmpty());
    EXPECT_THAT(skipped(report),
                UnorderedElementsAre(Pair("build/share", otherVolume.text), Pair("alone", otherVolume.text)));
    EXPECT_THAT(report.scannedRoots, IsEmpty());
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(StorageScannerTest, OffersNothingOnADiskThatCanHaveNoTrash) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  ASSERT_EQ(chmod(home_.path().c_str(), 0755), 0);
  const auto check = [&] {
    startPrivateMounts();
    constexpr uid_t user = 65'534;
    std::vector<ScanLocation> locations;
    for (const auto& [name, mode] : {std::pair("everybody's", "mode=1777"),
                                     {"root's", "mode=755"},
                                     {"everybody's with root's Trash", "mode=1777"}}) {
      ASSERT_EQ(mount("none", home_.makeFolder(name).c_str(), "tmpfs", 0, mode), 0);
      if (locations.size() == 2)
        ASSERT_EQ(chmod(home_.makeFolder(name + std::string("/.Trash-65534")).c_str(), 0777), 0);
      const Path file = home_.write(name + std::string("/mine/file"));
      for (const Path& each : {file, file.parent()}) ASSERT_EQ(chown(each.c_str(), user, user), 0);
      locations.push_back(ScanLocation::make({.rootURL = file.parent()}));
    }
    ASSERT_EQ(setresuid(user, user, user), 0);
    const ScanReport report = StorageScanner().scan(locations, Date::now() + day);
    EXPECT_THAT(report.candidates, SizeIs(1));
    EXPECT_THAT(report.skippedItems, ElementsAre(SkippedItem::make(locations[1].rootURL, noTrash),
                                                 SkippedItem::make(locations[2].rootURL, noTrash)));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(StorageScannerTest, NamesTheOptionThatHelpsOnADiskOfWindows) {
  if (!canMountDisks()) GTEST_SKIP() << "tests may not mount disks here";
  ASSERT_EQ(chmod(home_.path().c_str(), 0755), 0);
  const BareDisk bare;
  const auto check = [&] {
    startPrivateMounts();
    constexpr uid_t user = 65'534;
    const Path disk = home_.makeFolder("disk");
    if (!mountDiskOfAdministrator(disk, bare.name, user)) return;
    ASSERT_EQ(setresuid(user, user, user), 0);
    const auto reasonFor = [&](const Path& folder) {
      const auto added = ScanLocation::make({.rootURL = folder, .protectsRepositories = true});
      return StorageScanner().scan({added}, now_).skippedItems.at(0).reason;
    };
    EXPECT_EQ(reasonFor(disk / "folder"), std::string(diskOfAdministrator) + "uid=65534");
    EXPECT_EQ(reasonFor(disk / "own"),
              std::string(trashToBeAllowed) + "sudo mkdir -m 1777 '" + (disk / ".Trash").bytes() + "'");
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(StorageScannerTest, NamesAReadOnlyDiskOnce) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const auto check = [&] {
    startPrivateMounts();
    const Path disk = home_.makeFolder("disk");
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
    std::vector<ScanLocation> locations;
    for (const char* name : {"one", "two"})
      locations.push_back(
          ScanLocation::make({.rootURL = home_.write("disk/" + std::string(name) + "/file").parent()}));
    ASSERT_EQ(mount("none", disk.c_str(), nullptr, MS_REMOUNT | MS_RDONLY, nullptr), 0);
    EXPECT_THAT(StorageScanner().scan(locations, now_).skippedItems,
                ElementsAre(SkippedItem::make(disk, ItemReason::of({EROFS}))));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(StorageScannerTest, TellsFilesOfOneNumberOnTwoDisksApart) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const auto check = [&] {
    startPrivateMounts();
    std::vector<ScanLocation> locations;
    for (const char* name : {"one", "two"}) {
      const Path disk = home_.makeFolder(name);
      ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
      home_.write(name + std::string("/file"), std::string(5000, 'x'));
      setModified(disk, now_ - 30 * day);
      locations.push_back(ScanLocation::make({.rootURL = disk}));
    }
    const ScanReport report = StorageScanner().scan(locations, now_);
    ASSERT_THAT(report.candidates, SizeIs(2));
    const auto &one = *report.candidates[0].resourceIdentity, &two = *report.candidates[1].resourceIdentity;
    EXPECT_EQ(one.systemFileNumber, two.systemFileNumber) << "the test needs files of one number";
    EXPECT_NE(one.fileResourceIdentifier, two.fileResourceIdentifier);
    EXPECT_NE(one.systemNumber, two.systemNumber);
    EXPECT_GT(report.totalSizeBytes(), 2 * 5000);
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(StorageScannerTest, DoesNotOfferWhatTookAnItemsPlaceMeanwhile) {
  home_.write("junk/item/file");
  home_.write("another/file");
  age();
  setModified(home_ / "another", now_ - 30 * day);
  const auto report = scan([&](const StorageScanProgress& progress) {
    if (progress.currentURL != root_ / "item/file") return;
    fs::rename((root_ / "item").bytes(), (home_ / "moved").bytes());
    fs::rename((home_ / "another").bytes(), (root_ / "item").bytes());
  });
  EXPECT_THAT(offered(report), IsEmpty());
  EXPECT_THAT(skipped(report), ElementsAre(Pair("item", recentlyModified.text)));
}

TEST_F(StorageScannerTest, CountsAgesToTheSecond) {
  for (const char* name : {"young", "old", "future"}) home_.write("junk/" + std::string(name));
  setModified(root_ / "young", now_ - (day - 1));
  setModified(root_ / "old", now_ - (day + 1));
  setModified(root_ / "future", now_ + day);
  location_.isSelectedByDefault = true;
  const auto selected = [&] {
    std::vector<std::string> names;
    for (const CleanupCandidate& each : scan().candidates)
      if (each.isSelectedByDefault) names.push_back(each.displayName);
    return names;
  };
  EXPECT_THAT(selected(), UnorderedElementsAre("young", "old", "future"));
  location_.preselectionMinimumAge = day;
  EXPECT_THAT(selected(), ElementsAre("old"));
  EXPECT_THAT(offered(scan()), SizeIs(3));
  location_.minimumModificationAge = day;
  EXPECT_THAT(offered(scan()), ElementsAre("old"));
}

TEST_F(StorageScannerTest, StopsAtTheLimitButNotBefore) {
  for (int file = 0; file < 20; ++file) {
    if (file < 10) home_.write("junk/ten/" + std::to_string(file));
    home_.write("junk/many/" + std::to_string(file % 7) + "/" + std::to_string(file));
    home_.write("junk/protected/" + std::to_string(file) + ".backup");
  }
  home_.write("junk/last");
  configuration_.maximumInventoryItemsPerCandidate = 10;
  const auto report = scan();
  EXPECT_THAT(offered(report), UnorderedElementsAre("ten", "last"));
  EXPECT_THAT(skipped(report), UnorderedElementsAre(Pair("many", folderInventoryLimitExceeded.text),
                                                    Pair("protected", containsProtectedUserData.text)));
  EXPECT_THAT(report.scannedRoots, IsEmpty());
  configuration_ = {.maximumInventoryItemsPerCandidate = 0, .inventoryProgressItemInterval = 0};
  EXPECT_THAT(offered(scan()), ElementsAre("last"));
  location_.maximumInventoryItems = 9;
  EXPECT_THAT(offered(scan()), ElementsAre("last"));
  location_.maximumInventoryItems = 27;
  EXPECT_THAT(offered(scan()), UnorderedElementsAre("many", "ten", "last"));
}

TEST_F(StorageScannerTest, SaysWhyNothingIsOfferedInAHomeThatSeemsToBelongToSomebodyElse) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  home_.write("junk/old/file");
  age();
  for (const Path& each : {home_.path(), root_, root_ / "old"})
    ASSERT_EQ(chown(each.c_str(), 65'534, 65'534), 0);
  const auto report = scan();
  EXPECT_THAT(offered(report), IsEmpty());
  EXPECT_THAT(report.skippedItems, testing::Contains(SkippedItem::make(home_.path(), homeOfAnotherUser)));
}

TEST_F(StorageScannerTest, OffersNothingThatCouldNotBeCleanedUp) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  constexpr uid_t user = 65'534;
  for (const char* file : {"own/read-only/file", "closed inside/closed/file", "closed/file", "read-only/file",
                           "root's inside/root's/file", "root's/file", "another/file"})
    home_.write("junk/" + std::string(file));
  home_.makeFolder("junk/own/root's and empty");
  home_.write("somebody's/file");
  ASSERT_EQ(chown((home_ / "somebody's").c_str(), user - 1, user - 1), 0);
  age();
  const std::map<std::string, fs::perms> permissions = {{"own/read-only", fs::perms(0500)},
                                                        {"closed inside/closed", fs::perms(0)},
                                                        {"closed", fs::perms(0)},
                                                        {"read-only", fs::perms(0500)}};
  for (const auto& each : fs::recursive_directory_iterator(root_.bytes()))
    if (!each.path().filename().native().starts_with("root's"))
      ASSERT_EQ(chown(each.path().c_str(), user, user), 0);
  for (const Path& folder : {home_.path(), root_, root_ / "root's inside"})
    ASSERT_EQ(chown(folder.c_str(), user, user), 0);
  for (const auto& [name, bits] : permissions) fs::permissions((root_ / name).bytes(), bits);
  const auto check = [&] {
    ASSERT_EQ(setresuid(user, user, user), 0);
    const auto report = scan();
    EXPECT_THAT(offered(report), UnorderedElementsAre("own", "another"));
    // Each once.
    EXPECT_THAT(report.skippedItems,
                UnorderedElementsAre(SkippedItem::make(root_ / "closed inside/closed", folderIsClosed),
                                     SkippedItem::make(root_ / "closed", folderIsClosed),
                                     SkippedItem::make(root_ / "read-only", folderIsClosed),
                                     SkippedItem::make(root_ / "root's inside/root's", folderOfAdministrator),
                                     SkippedItem::make(root_ / "root's", folderOfAdministrator)));
    EXPECT_THAT(report.scannedRoots, IsEmpty());

    location_.rootURL = root_ / "root's";
    EXPECT_THAT(scan().skippedItems,
                ElementsAre(SkippedItem::make(location_.rootURL, folderOfAdministrator)));
    // Where people work, it may be the data of a service.
    location_.protectsRepositories = true;
    EXPECT_THAT(scan().skippedItems,
                ElementsAre(SkippedItem::make(location_.rootURL, protectedUserDataPath)));
    location_.protectsRepositories = false;
    // Nobody is told to take it over.
    location_.rootURL = home_ / "somebody's";
    EXPECT_THAT(scan().skippedItems,
                ElementsAre(SkippedItem::make(location_.rootURL, protectedUserDataPath)));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(StorageScannerTest, PassesOverWhatTheLocationLeavesOut) {
  for (const char* file : {"A.IPSW", "b.txt", "c.ipsw/file", "Homebrew/file"})
    home_.write("junk/" + std::string(file));
  fs::create_symlink("A.IPSW", (root_ / "d.ipsw").bytes());
  location_.excludedChildNames = {"homebrew"};
  EXPECT_THAT(offered(scan()), UnorderedElementsAre("A.IPSW", "b.txt", "c.ipsw"));
  location_.includedChildPathExtensions = {"ipsw"};
  const ScanReport report = scan();
  EXPECT_THAT(offered(report), ElementsAre("A.IPSW"));
  EXPECT_THAT(report.skippedItems, IsEmpty());
}

TEST_F(StorageScannerTest, RefusesRootsThatAreNoPlaceToCleanUp) {
  home_.write("file");
  using enum ItemCause;
  const std::map<std::string, ItemReason> reasons = {
      {(home_ / "missing").bytes(), {missing, "Folder does not exist"}},
      {(home_ / "file").bytes(), {missing, "Folder does not exist"}},
      {home_.path().bytes(),
       {outsideScope, "Path is outside the active scan scope: " + home_.path().bytes()}},
      {"/etc", {outsideScope, "Path is outside the active scan scope: /etc"}}};
  for (const auto& [root, reason] : reasons) {
    location_.rootURL = Path(root);
    const ScanReport report = scan();
    EXPECT_THAT(report.skippedItems, ElementsAre(SkippedItem::make(Path(root), reason)));
    EXPECT_THAT(report.scannedRoots, IsEmpty());
    EXPECT_THAT(report.candidates, IsEmpty());
  }
}

TEST_F(StorageScannerTest, TellsHowFarItIs) {
  for (const char* file : {"item/a", "item/b", "item/c"}) home_.write("junk/" + std::string(file));
  const auto itself = ScanLocation::make({.rootURL = root_, .depth = ScanDepth::directoryItself});
  const auto missing = ScanLocation::make({.rootURL = home_ / "missing"});
  const auto location = ScanLocation::make(location_);
  std::vector<StorageScanProgress> told;
  configuration_.inventoryProgressItemInterval = 3;
  StorageScanner(configuration_).scan({missing, itself, location, location}, now_, [&](const auto& progress) {
    told.push_back(progress);
  });

  const auto value = [&](std::optional<Path> url, int locations, int items, int inLocation,
                         std::optional<int> ofTotal, int found, int skips) {
    return StorageScanProgress{std::move(url), locations, 4,     items,          inLocation,
                               ofTotal,        found,     skips, locations / 4.0};
  };
  const Path item = root_ / "item";
  ASSERT_THAT(told, SizeIs(16));
  // Which of the three files comes first is up to the disk.
  for (const size_t index : {6, 7, 11, 12}) {
    EXPECT_TRUE(item.strictlyHolds(*told[index].currentURL));
    told[index].currentURL = item / "x";
  }
  EXPECT_THAT(told, ElementsAre(StorageScanProgress::idle(), value(home_ / "missing", 0, 0, 0, {}, 0, 0),
                                value(home_ / "missing", 1, 0, 0, {}, 0, 1), value(root_, 1, 0, 0, {}, 0, 1),
                                value(root_, 2, 1, 1, 1, 0, 2), value(root_, 2, 1, 0, {}, 0, 2),
                                value(item / "x", 2, 1, 1, {}, 0, 2), value(item / "x", 2, 1, 1, {}, 0, 2),
                                value(item, 2, 2, 1, {}, 1, 2), value(root_, 3, 2, 1, 1, 1, 2),
                                value(root_, 3, 2, 0, {}, 1, 2), value(item / "x", 3, 2, 1, {}, 1, 2),
                                value(item / "x", 3, 2, 1, {}, 1, 2), value(item, 3, 3, 1, {}, 2, 2),
                                value(root_, 4, 3, 1, 1, 2, 2), value({}, 4, 3, 0, {}, 2, 2)));

  told.clear();
  StorageScanner().scan({}, now_, [&](const auto& progress) { told.push_back(progress); });
  EXPECT_THAT(told, ElementsAre(StorageScanProgress::idle(), StorageScanProgress{.fractionCompleted = 1}));
}

TEST_F(StorageScannerTest, StopsWhenCancelledAndSaysSo) {
  for (const char* file : {"a", "b", "c/1", "c/2"}) home_.write("junk/" + std::string(file));
  const auto location = ScanLocation::make(location_);
  std::vector<StorageScanProgress> told;
  const auto scanning = Task::detached(TaskPriority::userInitiated, [&] {
    return StorageScanner().scan({location, location}, now_, [&](const auto& progress) {
      told.push_back(progress);
      if (progress.completedItems == 1) Task::cancelCurrent();
    });
  });
  const ScanReport report = scanning.wait();
  EXPECT_FALSE(report.hasCompletedScan);
  EXPECT_THAT(report.scannedRoots, IsEmpty());
  EXPECT_EQ(told.back().currentURL, root_);
  EXPECT_EQ(told.back().completedLocations, 1);
  EXPECT_EQ(told.back().completedItems, 1);
}

TEST_F(StorageScannerTest, TakesARepositoryForPeoplesOwnWorkWhereTheyMayWork) {
  for (const char* file :
       {"project/.git/HEAD", "project/source", "clones/of others/.svn/x", "notes.git/HEAD", "renders/1"})
    home_.write("junk/" + std::string(file), "x");
  age();
  location_.includesHiddenFiles = true;
  EXPECT_THAT(offered(scan()), SizeIs(4)) << "a package manager may keep clones in its cache";

  location_.protectsRepositories = true;
  EXPECT_THAT(offered(scan()), ElementsAre("renders"));
  EXPECT_THAT(skipped(scan()), UnorderedElementsAre(Pair("project", underVersionControl.text),
                                                    Pair("clones", underVersionControl.text),
                                                    Pair("notes.git", underVersionControl.text)));
  location_.rootURL = root_ / "project";
  EXPECT_THAT(offered(scan()), IsEmpty());
  EXPECT_THAT(skipped(scan()), ElementsAre(Pair("project", underVersionControl.text)));
}

TEST_F(StorageScannerTest, LeavesWholesAloneWherePeopleKeepTheirOwn) {
  for (const char* file :
       {"duplicity-full.1.vol1.difftar.gz", "notes.db", "notes.db-wal", "old/borg/hints.5",
        "old/borg/index.5", "old/borg/config", "old/borg/data/0/1", "laptop/duplicity-full.1.vol1.difftar.gz",
        "money/old/wallet.dat", "safe/Passwords.keyx", "laptop 2/ssh/id_rsa", "server.pem", "renders/1",
        "renders/tool/test.pem", "shop/node_modules/ssh2/test/id_rsa"})
    home_.write("junk/" + std::string(file), "x");
  home_.write("junk/machines/1/disk", "QFI\xfb");
  std::filesystem::resize_file((root_ / "machines/1/disk").bytes(), 100 << 20);
  age();
  location_.protectsRepositories = true;
  location_.category = CleanupCategory::customFolder;
  EXPECT_THAT(offered(scan()), ElementsAre("renders", "shop"));
  location_.rootURL = root_ / "old/borg/data";
  EXPECT_THAT(offered(scan()), IsEmpty());
  EXPECT_THAT(skipped(scan()), ElementsAre(Pair("old/borg/data", protectedUserDataPath.text)));
}

TEST_F(StorageScannerTest, KnowsWhatOtherDevicesMayLoseAsWell) {
  home_.write("junk/old/film");
  age();
  location_.category = CleanupCategory::customFolder;
  EXPECT_FALSE(scan().candidates.at(0).isSynced);
  home_.makeFolder("junk/.stfolder");
  EXPECT_TRUE(scan().candidates.at(0).isSynced);
}

TEST_F(StorageScannerTest, TakesNoUserFolderForAWholeForWhatLiesInIt) {
  for (const char* file : {"PG_VERSION", "films/1"}) home_.write("Downloads/" + std::string(file));
  setModified(home_ / "Downloads", now_ - 30 * day);
  location_ = {.rootURL = home_ / "Downloads",
               .category = CleanupCategory::customFolder,
               .protectsRepositories = true};
  EXPECT_THAT(offered(scan()), UnorderedElementsAre("PG_VERSION", "films"));
}

TEST_F(StorageScannerTest, LeavesToRunningProgramsWhatTheyListenTo) {
  location_.rootURL = home_ / ".cache";
  home_.write(".cache/unknown/data", "x");
  ASSERT_EQ(mkfifo((home_ / ".cache/unknown/control").c_str(), 0600), 0);
  EXPECT_THAT(scan().skippedItems, ElementsAre(SkippedItem::make(home_ / ".cache/unknown", listenedTo)));
}

TEST_F(StorageScannerTest, LeavesToOthersWhatIsTheirs) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  for (const char* file : {"theirs", "shared/theirs", "own"}) home_.write("junk/" + std::string(file), "x");
  age();
  for (const char* file : {"theirs", "shared/theirs"})
    ASSERT_EQ(chown((root_ / file).c_str(), 1234, 1234), 0);
  EXPECT_THAT(offered(scan()), ElementsAre("own"));
  EXPECT_THAT(skipped(scan()), UnorderedElementsAre(Pair("theirs", protectedUserDataPath.text),
                                                    Pair("shared", containsProtectedUserData.text)));
}

TEST_F(StorageScannerTest, TellsAClosedFolderFromOneThatIsGoneSilentOrDamaged) {
  const std::pair<int, ItemReason> reasons[] = {
      {EACCES, folderIsClosed},
      {ENOENT, {ItemCause::missing, "No such file or directory"}},
      {EHOSTDOWN, folderDoesNotAnswer},
      {EHOSTUNREACH, folderDoesNotAnswer},
      {ETIMEDOUT, folderDoesNotAnswer},
      {ENODEV, {ItemCause::diskMissing, "disk is missing or unreadable"}},
      {ENOTCONN, {ItemCause::diskMissing, "disk is missing or unreadable"}},
      {EIO, {ItemCause::unreadable, "Input/output error"}},
      {EUCLEAN, {ItemCause::unreadable, "Input/output error"}},
  };
  for (const auto& [code, reason] : reasons)
    EXPECT_EQ(closedFolder({code, home_.path()}), SkippedItem::make(home_.path(), reason)) << code;

  EXPECT_TRUE(Fork([&] {
                takeAwayCall(SYS_statx, EPERM);  // As disks do that a program shows.
                EXPECT_EQ(closedFolder({EPERM, home_.path()}).cause, ItemCause::noAccess);
              }).succeeded());
}
