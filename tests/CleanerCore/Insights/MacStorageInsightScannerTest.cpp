#include <filesystem>
#include <gmock/gmock.h>
#include <random>
#include <sys/mount.h>
#include <sys/stat.h>
#include <unistd.h>

#include "CleanerCore/Insights/MacStorageInsightScanner.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/FileStatus.h"
#include "foundation/Task.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

using enum MacInsightResultList;
using StorageScannerSkipReason::folderIsClosed;
using StorageScannerSkipReason::protectedUserDataPath;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

constexpr double day = 86'400;

/// A home in which everything is 30 days old unless a test says otherwise.
class MacStorageInsightScannerTest : public testing::Test {
 protected:
  MacStorageInsightReport scan() const { return MacStorageInsightScanner(home_.path(), limits_).scan(); }
  void age() const { setModified(home_.path(), Date::now() - 30 * day); }

  std::vector<std::string> paths(const std::vector<FileInsight>& files) const {
    std::vector<std::string> paths;
    for (const FileInsight& file : files) paths.emplace_back(*home_.path().relativeName(file.url));
    return paths;
  }
  std::vector<std::pair<std::string, std::string>> skipped(const MacStorageInsightReport& report) const {
    std::vector<std::pair<std::string, std::string>> reasons;
    for (const SkippedItem& item : report.skippedItems)
      reasons.emplace_back(home_.path().relativeName(item.url).value_or(item.url.bytes()), item.reason);
    return reasons;
  }
  static std::map<std::string, std::int64_t> itemCounts(const MacStorageInsightReport& report) {
    std::map<std::string, std::int64_t> counts;
    for (const StorageMapItem& folder : report.heatmapItems) counts[folder.displayName] = folder.itemCount;
    return counts;
  }
  void writeFiles(const std::string& folder, int count) const {
    for (int file = 0; file < count; ++file) home_.write(folder + "/" + std::to_string(file));
  }

  const TestHome home_;
  MacStorageInsightScanner::Configuration limits_ = {.minimumLargeFileBytes = 10'000};
};

}  // namespace

TEST_F(MacStorageInsightScannerTest, FindsNothingInAnEmptyHome) {
  const auto report = scan();
  EXPECT_THAT(report.heatmapItems, IsEmpty());
  EXPECT_THAT(report.skippedItems, IsEmpty());
  EXPECT_FALSE(report.isTruncated);
  EXPECT_TRUE(report.hasCompletedScan);
}

TEST_F(MacStorageInsightScannerTest, MeasuresFoldersWithoutLookingWhereItMustNot) {
  const std::string large(20'000, 'x');
  home_.write("Documents/folder/large", large);
  home_.write("Documents/folder/empty", "");
  home_.write("Documents/.hidden/large", large);
  home_.write("elsewhere/large", large);
  std::filesystem::create_directory_symlink((home_ / "elsewhere").bytes(),
                                            (home_ / "Documents/link").bytes());
  home_.write("Pictures/Library.photoslibrary/large", large);
  home_.write("Documents/chats/large", large);  // Of a program that keeps them elsewhere.
  std::filesystem::create_directory_symlink((home_ / "Documents/chats").bytes(),
                                            (home_.makeFolder(".config") / "Signal").bytes());
  home_.write("Library/Application Support/MobileSync/Backup/large", large);
  home_.write("Pictures/MobileSync/photo");  // No backup of a device.
  home_.write("Library/Application Support/App/large", large);
  home_.write("Library/Application Support/Tidewell/history.json", large);
  // Measured as one item each: the first is a finding, the second only a package.
  home_.write("Downloads/Game.app/Contents/large", large);
  home_.write("Downloads/Tool.framework/large", large);
  age();

  const auto report = scan();
  EXPECT_THAT(itemCounts(report),
              UnorderedElementsAre(Pair("~/Documents", 3), Pair("~/Pictures", 2),
                                   Pair("~/Library/Application Support", 2), Pair("~/Downloads", 5)));
  EXPECT_THAT(paths(report.largeFiles),
              ElementsAre("Documents/folder/large", "Library/Application Support/App/large"));
  EXPECT_THAT(report.downloadFiles, IsEmpty());
  EXPECT_THAT(paths(report.securityFindings), ElementsAre("Downloads/Game.app"));
  EXPECT_GE(report.securityFindings[0].sizeBytes, 20'000);
  EXPECT_EQ(report.securityFindings[0].detail, "Application bundle");
  // The protected library itself is never named.
  EXPECT_THAT(skipped(report), UnorderedElementsAre(Pair("Pictures", "Contains protected user data"),
                                                    Pair("Documents", "Contains protected user data")));
  EXPECT_FALSE(report.isTruncated);
  EXPECT_FALSE(report.mayBeIncomplete(largeFiles));
}

TEST_F(MacStorageInsightScannerTest, TakesNoPieceOutOfAWhole) {
  const std::string large(20'000, 'x');
  // Each with what tells that it's a whole.
  const std::pair<const char*, std::vector<const char*>> wholes[] = {
      {"borg", {"config", "hints.5", "index.5"}},       {"restic", {"keys/1", "snapshots/1", "index/1"}},
      {"vault", {"gocryptfs.conf", "gocryptfs.diriv"}}, {"notes.git", {"HEAD", "refs/1", "objects/1"}},
      {"profile", {"prefs.js", "compatibility.ini"}},   {"database", {"PG_VERSION"}},
      {"session", {"song.ardour", "interchange/1"}},    {"song_data/e00", {"d00/1"}}};
  for (const auto& [folder, marks] : wholes) {
    for (const char* mark : marks) home_.write("Downloads/" + std::string(folder) + "/" + mark);
    home_.write("Downloads/" + std::string(folder) + "/data/large", large);
  }
  for (const char* piece : {"duplicity-full.1.vol1.difftar.gz", "letters.mbox", "chat.db", "chat.db-wal",
                            "server.key", "id_ed25519_server", "Passwords.KEYX", "Photos.lrcat-data/1"})
    home_.write("Downloads/" + std::string(piece), large);
  // What people call as they like.
  for (const auto& [name, beginning] : {std::pair("backup", "-----BEGIN OPENSSH PRIVATE KEY-----\n"),
                                        {"old.asc", "-----BEGIN PGP PRIVATE KEY"},
                                        {"letters", "From somebody@example.com"},
                                        {"letters.old", "!BDN"},
                                        {"money", "{\n    \"addr_history\": {"},
                                        {"safe.bak", "\x03\xd9\xa2\x9a"},
                                        {"luks-header", "LUKS\xba\xbe"}})
    home_.write("Downloads/" + std::string(name), beginning + large);
  std::string random;  // A key of KeePassXC, and a container of VeraCrypt.
  for (std::minstd_rand next(1); random.size() < 128;) random += static_cast<char>(next() >> 8);
  home_.write("Downloads/for the safe", random);
  home_.write("Downloads/holiday", random + std::string(100'000, 'x'));
  for (const auto& [name, beginning, bytes] :
       {std::tuple("machine.before-update", "QFI\xfb", 100 << 20), {"plain.img", "", 1 << 30}}) {
    const Path disk = home_.write("Downloads/" + std::string(name), beginning);
    std::filesystem::resize_file(disk.bytes(), static_cast<std::uintmax_t>(bytes));
  }
  home_.write("Downloads/base.img", large);
  home_.write("Downloads/Changes.QCOW2", std::string("QFI\xfb\0\0\0\3\0\0\0\0\0\0\0\x14\0\0\0\x8"
                                                     "base.img",
                                                     28));
  // No wholes.
  const std::vector<std::string> others = {
      "Downloads/film",           "Downloads/travel-journal", "Downloads/PG_VERSION",
      "Downloads/game/config/1",  "Downloads/game/data",      "Downloads/game/hints.txt",
      "Downloads/source/db/1",    "Downloads/source/hooks/1", "Downloads/received/film",
      "Downloads/source/locks/1", "Downloads/talk.key",       "Downloads/card.img",
      "Downloads/tool.asc",       "Downloads/photos.zip"};
  for (const std::string& file : others) home_.write(file, large);
  home_.write("Downloads/received/gocryptfs.conf");              // A copy, as people are told to keep.
  home_.write("Downloads/talk.key", std::string(100'000, 'x'));  // Slides.
  home_.write("Downloads/photos.zip", random + large);
  home_.write("Downloads/tool.asc", "-----BEGIN PGP SIGNATURE-----" + large);
  age();
  const auto report = scan();
  for (const auto& list : {report.largeFiles, report.downloadFiles})
    EXPECT_THAT(paths(list), testing::UnorderedElementsAreArray(others));
  EXPECT_THAT(skipped(report), ElementsAre(Pair("Downloads", "Contains protected user data")));
}

TEST_F(MacStorageInsightScannerTest, ReadsNoHundredsOfFilesThatAProgramHasNamed) {
  const std::string key = "-----BEGIN OPENSSH PRIVATE KEY-----";
  for (int i = 0; i < 101; ++i) home_.write("Downloads/parts/" + std::to_string(i), key);
  for (int i = 0; i < 101; ++i) {
    home_.write("Downloads/letters/" + std::to_string(i), key);
    home_.write("Downloads/letters/" + std::to_string(i) + ".pdf");
    home_.write("Downloads/letters/" + std::to_string(i) + ".txt");
  }
  age();
  limits_.maximumResultCount = 1000;
  const auto report = scan();
  const auto countIn = [&](const std::string& folder) {
    return std::ranges::count(report.downloadFiles, home_ / folder,
                              [](const FileInsight& file) { return file.url.parent(); });
  };
  EXPECT_EQ(countIn("Downloads/parts"), 101);
  EXPECT_EQ(countIn("Downloads/letters"), 202);
}

TEST_F(MacStorageInsightScannerTest, OffersOnlyWhatIsLargeWherePeopleAndProgramsWork) {
  const std::pair<const char*, std::vector<const char*>> workplaces[] = {
      {"clone", {".git/HEAD", "text"}},
      {"sources", {"Cargo.toml", "LICENSE", "src/text", "README", "pictures/1"}},
      {"environment", {"pyvenv.cfg", "bin/python"}},
      {"conda", {"conda-meta/history", "bin/python"}},
      {"shop", {"package.json", "node_modules/tool/bin/tool", "shop.mjs", "letter.html"}},
      {"book", {"metadata.opf", "cover.jpg", "text.epub"}}};
  std::vector<std::string> models;
  for (const auto& [folder, files] : workplaces) {
    for (const char* file : files) home_.write("Downloads/" + std::string(folder) + "/" + file);
    models.push_back("Downloads/" + std::string(folder) + "/inner/model");
    home_.write(models.back(), std::string(20'000, 'x'));
  }
  // Pieces of installed programs, which no tool brings back by themselves.
  home_.write("Downloads/shop/node_modules/tool/bin/tool", std::string(20'000, 'x'));
  home_.write("Downloads/environment/lib/python3.11/site-packages/math.so", std::string(20'000, 'x'));
  // One stray file makes no workplace of other downloads.
  std::vector<std::string> others = {"Downloads/text"};
  for (const char* stray : {"package.json", "Makefile", "metadata.opf", "library.so", "thesis.tex"})
    for (const std::string& file :
         {std::string(stray), std::string("letter.pdf"), std::string("photos/1.jpg")})
      others.push_back("Downloads/with " + std::string(stray) + "/" + file);
  for (const char* file : {"configure.exe", "install.sh", "license.txt", "setup.exe"})
    others.push_back("Downloads/disc of a camera/" + std::string(file));
  for (const char* file : {"package.json", "photos/1.jpg", "letters/1.pdf"})
    others.push_back("Downloads/sorted/" + std::string(file));
  for (const char* file : {"setup.py", "install.sh", "LICENSE", "printer.deb", "manual.pdf"})
    others.push_back("Downloads/printer/" + std::string(file));
  for (const std::string& file : others) home_.write(file);
  age();
  limits_.minimumDuplicateFileBytes = 10'000;
  const auto report = scan();
  EXPECT_THAT(paths(report.downloadFiles), testing::UnorderedElementsAreArray(others));
  EXPECT_THAT(paths(report.largeFiles), testing::UnorderedElementsAreArray(models));
  EXPECT_THAT(report.duplicateGroups, IsEmpty());
}

TEST_F(MacStorageInsightScannerTest, KeepsNoCopyThatGoesAgainByItself) {
  for (const char* file :
       {"site/dist/film", "dist/film", "site/node_modules/tool/film", "old/$RECYCLE.BIN/1/film",
        "old/#recycle/film", "#snapshot/monday/film", "backup/daily.0/home/film"})
    home_.write("Documents/" + std::string(file), std::string(20'000, 'x'));
  home_.write("Downloads/film", std::string(20'000, 'x'));
  age();
  limits_.minimumDuplicateFileBytes = 10'000;
  EXPECT_THAT(scan().duplicateGroups, IsEmpty());
}

TEST_F(MacStorageInsightScannerTest, OffersNothingThatOtherPeopleOwn) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  limits_.minimumDuplicateFileBytes = 1;
  const std::string film(20'000, 'x');
  home_.write("Downloads/shared/own", film);
  for (const char* name : {"shared/film", "Game.app/film", "tool.dmg", "Own.app/film"})
    home_.write("Downloads/" + std::string(name), film);
  for (const char* name : {"shared", "shared/film", "Game.app", "Game.app/film", "tool.dmg", "Own.app/film"})
    ASSERT_EQ(chown((home_ / "Downloads" / name).c_str(), 65534, 65534), 0);
  age();
  const auto report = scan();
  EXPECT_THAT(paths(report.downloadFiles), ElementsAre("Downloads/shared/own"));
  EXPECT_THAT(paths(report.largeFiles), ElementsAre("Downloads/shared/own"));
  EXPECT_THAT(report.duplicateGroups, IsEmpty());
  EXPECT_THAT(report.securityFindings, IsEmpty());
  EXPECT_GE(report.heatmapItems.at(0).sizeBytes, 4 * 20'000);
}

TEST_F(MacStorageInsightScannerTest, NamesClosedFoldersInPlaceOfWhatCouldNotBeMovedOutOfThem) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  for (const char* file : {"open", "closed/one", "closed/two", "database/file", "lost+found/file"})
    home_.write("Downloads/" + std::string(file), std::string(20'000, 'x'));
  age();
  std::filesystem::permissions((home_ / "Downloads/closed").bytes(), std::filesystem::perms(0500));
  std::filesystem::permissions((home_ / "Downloads/lost+found").bytes(), std::filesystem::perms(0));
  constexpr uid_t user = 65'534;
  for (const char* name : {"", "Downloads", "Downloads/open", "Downloads/closed", "Downloads/closed/one",
                           "Downloads/closed/two"})
    ASSERT_EQ(chown((home_ / name).c_str(), user, user), 0);
  const auto check = [&] {
    ASSERT_EQ(setresuid(user, user, user), 0);
    const auto report = scan();
    EXPECT_THAT(paths(report.downloadFiles), ElementsAre("Downloads/open"));
    EXPECT_THAT(paths(report.largeFiles), ElementsAre("Downloads/open"));
    EXPECT_THAT(skipped(report),
                UnorderedElementsAre(Pair("Downloads/closed", folderIsClosed.text),
                                     Pair("Downloads/database", protectedUserDataPath.text)));
    EXPECT_FALSE(report.isTruncated);
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(MacStorageInsightScannerTest, FollowsTheNamesOfTheDesktopAndCountsNothingTwice) {
  home_.write(".config/user-dirs.dirs",
              "XDG_DOCUMENTS_DIR=\"$HOME/Dokumente\"\nXDG_MUSIC_DIR=\"$HOME/Dokumente/Musik\"\n"
              "XDG_DOWNLOAD_DIR=\"$HOME/Ladungen\"\nXDG_DESKTOP_DIR=\"$HOME/Ladungen\"");
  home_.write("Dokumente/text");
  home_.write("Dokumente/Musik/song");
  home_.write("Ladungen/file");
  age();
  limits_.minimumDuplicateFileBytes = 1;
  const auto report = scan();
  EXPECT_THAT(itemCounts(report), UnorderedElementsAre(Pair("~/Dokumente", 1), Pair("~/Dokumente/Musik", 1),
                                                       Pair("~/Ladungen", 1)));
  EXPECT_THAT(paths(report.downloadFiles), ElementsAre("Ladungen/file"));
  ASSERT_THAT(report.duplicateGroups, SizeIs(1));
  EXPECT_THAT(paths(report.duplicateGroups[0].files),
              UnorderedElementsAre("Dokumente/Musik/song", "Dokumente/text", "Ladungen/file"));
}

TEST_F(MacStorageInsightScannerTest, TakesNoFileThatWindowsHidesForADownload) {
  for (const char* name : {"desktop.ini", "Thumbs.db", "film.mp4"})
    home_.write("Downloads/" + std::string(name));
  age();
  EXPECT_THAT(paths(scan().downloadFiles), ElementsAre("Downloads/film.mp4"));
}

TEST_F(MacStorageInsightScannerTest, NamesFoldersWhoseDiskIsAwayOrHasNoTrash) {
  if (getuid() != 0 || !canMountPrivately()) GTEST_SKIP() << "Only root can make what belongs to others.";
  ASSERT_EQ(chmod(home_.path().c_str(), 0755), 0);
  home_.write(".config/user-dirs.dirs", R"(XDG_VIDEOS_DIR="$HOME/disk/films"
XDG_MUSIC_DIR="$HOME/link"
XDG_PICTURES_DIR="$HOME/Pictures")");
  std::filesystem::create_symlink((home_ / "away/songs").bytes(), (home_ / "link").bytes());
  const Path disk = home_.makeFolder("disk"), pictures = home_.makeFolder("Pictures");
  const Path table = home_.write("fstab", "# disks\n/dev/sdb1\t" + pictures.bytes() + "/ auto nofail 0 0\n");
  const auto check = [&] {
    startPrivateMounts();
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, "mode=755"), 0);
    ASSERT_EQ(mount(table.c_str(), "/etc/fstab", nullptr, MS_BIND, nullptr), 0);
    constexpr uid_t user = 65'534;
    const Path film = home_.write("disk/films/film", std::string(20'000, 'x'));
    for (const Path& each : {film, film.parent()}) ASSERT_EQ(chown(each.c_str(), user, user), 0);
    age();
    ASSERT_EQ(setresuid(user, user, user), 0);
    const auto report = scan();
    EXPECT_THAT(report.largeFiles, IsEmpty());
    const std::string command = "sudo mkdir -m 1777 '" + disk.bytes() + "/.Trash'";
    EXPECT_THAT(
        skipped(report),
        UnorderedElementsAre(
            Pair("disk/films", std::string(StorageScannerSkipReason::trashToBeAllowed.text) + command),
            Pair("link", StorageScannerSkipReason::folderOnMissingDisk.text),
            Pair("Pictures", StorageScannerSkipReason::folderOnMissingDisk.text)));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(MacStorageInsightScannerTest, StopsAtItsLimitsAndSaysSo) {
  limits_.maximumVisitedItemsPerRoot = 128;
  writeFiles("Music", 128);
  EXPECT_FALSE(scan().isTruncated);
  home_.write("Music/another");
  auto report = scan();
  EXPECT_TRUE(report.isTruncated);
  EXPECT_EQ(report.heatmapItems[0].itemCount, 128);

  // All packages share one limit.
  std::filesystem::remove_all((home_ / "Music").bytes());
  writeFiles("Desktop/One.app", 100);
  writeFiles("Videos/Two.app", 100);
  writeFiles("Pictures/Three.app", 1);
  report = scan();
  std::map<std::string, bool> truncated;
  for (const StorageMapItem& folder : report.heatmapItems) truncated[folder.displayName] = folder.isTruncated;
  EXPECT_THAT(truncated,
              ElementsAre(Pair("~/Desktop", false), Pair("~/Pictures", true), Pair("~/Videos", true)));
  EXPECT_EQ(itemCounts(report)["~/Videos"], 29);
  EXPECT_EQ(itemCounts(report)["~/Pictures"], 1);
}

TEST_F(MacStorageInsightScannerTest, LooksAtAllOfAHomeUntilItsTimeIsOver) {
  writeFiles("Documents", 9000);
  home_.write("Documents/film", std::string(20'000, 'x'));
  age();
  limits_ = MacStorageInsightScanner::Configuration::wholeHome();
  limits_.minimumLargeFileBytes = 1;
  auto report = scan();
  EXPECT_THAT(report.largeFiles, SizeIs(9001));
  EXPECT_FALSE(report.isTruncated);

  limits_.maximumDuration = 1e-9;
  report = scan();
  EXPECT_THAT(report.largeFiles, IsEmpty());
  EXPECT_TRUE(report.isTruncated);
  EXPECT_THAT(skipped(report), ElementsAre(Pair("Documents", "Not enough time to search all of it")));
}

TEST_F(MacStorageInsightScannerTest, HoldsBackWhatChangedJustNow) {
  limits_.maximumRecentReviewSkippedItems = 2;
  home_.write("Downloads/old");
  age();
  home_.write("Downloads/large.dmg", std::string(20'000, 'x'));
  home_.write("Downloads/small");
  auto report = scan();
  EXPECT_THAT(paths(report.downloadFiles), ElementsAre("Downloads/old"));
  EXPECT_THAT(report.largeFiles, IsEmpty());
  EXPECT_THAT(paths(report.securityFindings), ElementsAre("Downloads/large.dmg"));
  // Each once, though one would have been in two lists.
  EXPECT_THAT(skipped(report), UnorderedElementsAre(Pair("Downloads/large.dmg", "Recently modified"),
                                                    Pair("Downloads/small", "Recently modified")));
  EXPECT_FALSE(report.isTruncated);

  home_.write("Downloads/third");
  report = scan();
  EXPECT_THAT(report.skippedItems, SizeIs(2));
  EXPECT_TRUE(report.isTruncated);

  limits_.minimumReviewFileAge = 0;
  EXPECT_THAT(scan().downloadFiles, SizeIs(4));
}

TEST_F(MacStorageInsightScannerTest, KeepsTheLargestOfLongLists) {
  limits_ = {.minimumLargeFileBytes = 1, .minimumReviewFileAge = 0, .maximumResultCount = 20};
  writeFiles("Music", 20);
  EXPECT_FALSE(scan().wasTrimmedAtResultLimit(largeFiles));
  home_.write("Music/large", std::string(20'000, 'x'));
  const auto report = scan();
  EXPECT_THAT(report.largeFiles, SizeIs(20));
  EXPECT_EQ(paths(report.largeFiles)[0], "Music/large");
  EXPECT_THAT(report.listsTrimmedAtResultLimit, ElementsAre(largeFiles));
}

TEST_F(MacStorageInsightScannerTest, ReportsWhatItCannotRead) {
  home_.write("Music/open");
  home_.write("Music/closed/file");
  home_.write("Music/database/file");
  home_.write("Videos/Closed.app/file");
  std::filesystem::permissions(home_.path().bytes(), std::filesystem::perms(0755));
  for (const char* folder : {"Music/closed", "Music/database", "Videos/Closed.app"})
    std::filesystem::permissions((home_ / folder).bytes(), std::filesystem::perms::none);
  const bool isRoot = getuid() == 0;
  for (const char* folder : {"", "Music/closed", "Videos"})
    if (isRoot) ASSERT_EQ(chown((home_ / folder).c_str(), 65534, 65534), 0);
  const auto check = [&] {
    ASSERT_TRUE(geteuid() != 0 || seteuid(65534) == 0) << "nothing is closed to root";
    const auto report = scan();
    EXPECT_THAT(skipped(report),
                UnorderedElementsAre(
                    Pair("Music/closed", folderIsClosed.text),
                    Pair("Music/database", (isRoot ? protectedUserDataPath : folderIsClosed).text),
                    Pair("Videos/Closed.app", (isRoot ? protectedUserDataPath : folderIsClosed).text)));
    EXPECT_TRUE(report.mayBeIncomplete(downloadFiles));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(MacStorageInsightScannerTest, GoesOnWithoutAMachineThatIsOff) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  home_.write("Documents/file");
  const Path server = home_.makeFolder("server"), inside = home_.makeFolder("Music/server");
  std::filesystem::create_directory_symlink(server.bytes(), (home_ / "Downloads").bytes());
  const auto check = [&] {
    startPrivateMounts();
    if (!mountSilentFolder(server)) return;
    ASSERT_TRUE(mountSilentFolder(inside));
    const auto report = scan();
    EXPECT_THAT(itemCounts(report), ElementsAre(Pair("~/Documents", 1), Pair("~/Music", 0)));
    EXPECT_THAT(
        skipped(report),
        UnorderedElementsAre(Pair("Downloads", "Folder does not answer"),
                             Pair("Music/server", "Another disk, subvolume or network folder begins here")));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(MacStorageInsightScannerTest, RefusesAFolderThatLeadsToAnotherUser) {
  std::filesystem::create_directory_symlink("/usr/share", (home_ / "Music").bytes());
  const auto report = scan();
  EXPECT_THAT(report.heatmapItems, IsEmpty());
  EXPECT_THAT(skipped(report),
              ElementsAre(Pair("/usr/share", "Path is outside the active scan scope: /usr/share")));
  EXPECT_FALSE(report.isTruncated);
}

TEST_F(MacStorageInsightScannerTest, EndsWhenItsTaskIsCancelled) {
  home_.write("Music/file");
  const auto task = Task::detached(TaskPriority::utility, [this] {
    Task::cancelCurrent();
    return scan();
  });
  const auto report = task.wait();
  EXPECT_FALSE(report.hasCompletedScan);
  EXPECT_THAT(report.heatmapItems, IsEmpty());
}

TEST_F(MacStorageInsightScannerTest, OffersForCleanupWhatLiesInTheUsersFolders) {
  for (const char* folder : {"Documents", "Library/Developer", "Music"}) home_.makeFolder(folder);
  home_.write("Downloads", "no folder");
  std::vector<std::string> names;
  for (const ScanLocation& location : MacStorageInsightScanner::cleanupScanLocations(home_.path()))
    names.push_back(location.displayName);
  EXPECT_THAT(names, ElementsAre("~/Documents", "~/Music"));
}

TEST(MacStorageInsightScannerConfiguration, BringsLimitsIntoTheirRange) {
  using Configuration = MacStorageInsightScanner::Configuration;
  EXPECT_EQ(Configuration::make({}), Configuration());
  const auto least = Configuration::make({0, 0, -5, 0, 0, -1, 0, 0, 0, 0, 0});
  EXPECT_EQ(least, (Configuration{1, 1, 0, 128, 20, 0, 1, 1'048'576, 1'048'576, 1, 1}));
  EXPECT_EQ(Configuration::make({.minimumReviewFileAge = 40 * day}).minimumReviewFileAge, 30 * day);
  EXPECT_EQ(Configuration::make({.minimumReviewFileAge = 0.0 / 0.0}).minimumReviewFileAge, 0);
  const Date now = {1'000'000};
  EXPECT_TRUE(Configuration().isOldEnoughForReview(now - day, now));
  EXPECT_FALSE(Configuration().isOldEnoughForReview(now - day + 1, now));
  EXPECT_TRUE(Configuration().isOldEnoughForReview({}, now));
}
