/*
 * Takes a populated test home through scan, cleanup, history and restore, and compares the home
 * before and after by inode, permissions, dates and content. The first test also changes files
 * between scan and cleanup, so that candidates which no longer match are refused while the others
 * move to the Trash and come back. The second follows a link in the home to a folder on another
 * file system. Both do their work in a forked child, since changing the user or the mounts would
 * otherwise affect the whole test process.
 */
#include <algorithm>
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>
#include <sys/mount.h>
#include <unistd.h>

#include "CleanerCore/Clean/CleaningService.h"
#include "CleanerCore/Clean/TrashRestoreService.h"
#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "CleanerCore/History/CleanupAuditStore.h"
#include "CleanerCore/Safety/SafePathPolicy.h"
#include "CleanerCore/Scan/StorageProfiles.h"
#include "CleanerCore/Scan/StorageScanner.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

/// Everything that lies in the home: which item it is, with its permissions, dates and content. Left out are
/// the Trash, the history, and the dates of the scanned folders, which change with what leaves them.
std::map<std::string, std::string> contentsOf(const TestHome& home,
                                              const std::vector<ScanLocation>& locations) {
  // Keys are raw path bytes, so names that are no valid text can be compared too. Because the
  // inode is part of the value, a restore that copied an item instead of moving it back would show
  // up as a difference.
  std::map<std::string, std::string> items;
  const auto options = fs::directory_options::skip_permission_denied;
  // Without the option the walk would throw at the folder whose permissions are taken away before
  // the first snapshot.
  for (auto entry = fs::recursive_directory_iterator(home.path().bytes(), options); entry != fs::end(entry);
       ++entry) {
    const Path path(entry->path());
    // Keeps the walk from descending into these two folders, and the continue leaves out the
    // folders themselves.
    if (path == home / ".local/share/Trash" || path == home / ".local/share/Tidewell") {
      entry.disable_recursion_pending();
      continue;
    }
    const auto status = FileStatus::of(path).value();
    std::string& item = items[path.bytes()];
    item = std::to_string(status.inode) + " " + std::to_string(status.permissions) + " ";
    // Moving an entry out of a folder and back changes the modification date of that folder, so
    // the roots of the scan go without theirs. Their inode, permissions and creation date still
    // count.
    if (std::ranges::find(locations, path, &ScanLocation::rootURL) == locations.end())
      item += decimalText(status.modified.seconds) + " ";
    if (status.created) item += decimalText(status.created->seconds) + " ";
    if (status.isFile()) item += contentOf(path);
    // Records the text of the link, not what it points to, so a link that came back with another
    // target would be noticed.
    if (status.isLink()) item += fs::read_symlink(path.bytes()).native();
  }
  return items;
}

/// A home in which much has piled up, none of it new.
void fill(const TestHome& home) {
  // The two spellings of "café", one composed and one with a combining accent, are different names
  // on Linux and must stay two items. Another name has bytes that are not UTF-8 and a line break,
  // which the history has to bring back unchanged.
  const char* files[] = {"Documents/thesis.txt",
                         "Library/Caches/com.example.editor/Cache.db",
                         "Library/Caches/캐시/데이터 é.bin",
                         "Library/Caches/ذاكرة/ملف",
                         "Library/Caches/キャッシュ 🦊/ไฟล์",
                         "Library/Caches/caf\u00E9/one",
                         "Library/Caches/cafe\u0301/another",
                         "Library/Caches/\xFF\xFE no text/line\nbreak",
                         "Library/Caches/build/output",
                         "Library/Caches/busy/log",
                         "Library/Caches/replaced/file",
                         "Library/Caches/vanished/file",
                         "Library/Caches/rebuilt/old",
                         "Library/Caches/half readable/locked/secret",
                         "Library/Caches/half readable/file",
                         "Library/Caches/Photos.photoslibrary/1.jpg",
                         "Library/Logs/app/today.log",
                         "Library/Developer/Xcode/DerivedData/App-abc/Build/.hidden/object.o",
                         ".cache/build/output",
                         ".xsession-errors.old",
                         ".npm/_cacache/content/aa/bb"};
  // The content names its own path, so two items that were swapped on the way back could not pass
  // for each other.
  for (const char* file : files) home.write(file, std::string("content of ") + file);
  for (const char* link : {"Library/Caches/build/documents", "Library/Caches/way out"})
    fs::create_directory_symlink((home / "Documents").bytes(), (home / link).bytes());
  // Made on first use, which would change the dates around them.
  for (const char* folder : {".local/share/Trash", ".local/share/Tidewell"}) home.makeFolder(folder);
  // Has to come last, because anything written afterwards would carry a new date. It goes back 40
  // × 86,400 = 3,456,000 seconds, which is forty days.
  setModified(home.path(), Date::now() - 40 * 86'400.0);
}

/// What other programs do between the scan and the cleanup.
void changeMeanwhile(const TestHome& home) {
  // Each change leads to an outcome of its own: "busy" gets a new date, "replaced" keeps its path
  // but becomes another folder, "vanished" is gone, and "locked" cannot be read. The old
  // "replaced" lives on in Documents, where the cleanup must leave it.
  home.write("Library/Caches/busy/log", "still in use");
  fs::rename((home / "Library/Caches/replaced").bytes(), (home / "Documents/kept").bytes());
  home.write("Library/Caches/replaced/file", "another one");
  fs::remove_all((home / "Library/Caches/vanished").bytes());
  fs::permissions((home / "Library/Caches/half readable/locked").bytes(), fs::perms::none);
}

/// Scans the home, cleans everything up that is offered, puts it back, and records all of it.
void cleanAndRestore(const TestHome& home) {
  fill(home);
  const auto locations = StorageProfiles::defaultLocations(ScanScope::full, home.path());
  const CleanupScope scope(locations);
  const auto candidates = StorageScanner().scan(locations, Date::now()).candidates;
  // These 18 are accounted for below: 14 cleaned, 3 failed and 1 gone.
  ASSERT_THAT(candidates, SizeIs(18));

  changeMeanwhile(home);
  // Taken after the changes and before the cleanup. An earlier snapshot would differ at the end
  // because of what the other programs did, not because of the restore.
  const auto before = contentsOf(home, locations);
  const auto cleaned = CleaningService().clean(candidates, scope, CleaningMode::moveToTrash);
  // Builds a matcher for the message of a failure, since a failed item carries its reason as text.
  const auto reason = [&](CleaningError::Kind kind, const char* path) {
    return testing::Field(&FailedCleanItem::reason, CleaningError{kind, home / path}.message());
  };
  EXPECT_THAT(cleaned.failedItems,
              testing::UnorderedElementsAre(
                  reason(CleaningError::cleanupCandidateRecentlyModified, "Library/Caches/busy"),
                  reason(CleaningError::cleanupCandidateChanged, "Library/Caches/replaced"),
                  reason(CleaningError::unreadableAttributes, "Library/Caches/half readable/locked")));
  // What disappeared by itself is listed apart from the failures, which is why the history below
  // counts 3 failures and not 4.
  ASSERT_THAT(cleaned.goneItems, SizeIs(1));
  EXPECT_EQ(cleaned.goneItems[0].displayName, "vanished");
  EXPECT_THAT(cleaned.cleanedItems, SizeIs(14));
  for (const CleanedItem& item : cleaned.cleanedItems) EXPECT_FALSE(itemExists(item.candidate.url));

  const CleanupAuditStore store(CleanupAuditStore::defaultFileURL());
  const auto record = [&](const CleanupAuditEntry& entry) {
    EXPECT_TRUE(store.appendReportingSuccess(entry.sanitizedForStorage()));
  };
  record(CleanupAuditEntry::of(cleaned, candidates, CleanupAuditSource::cleanupDashboard,
                               CleaningMode::moveToTrash, Date::now()));
  const auto restore = [&](const std::vector<CleanedItem>& items) {
    auto result = TrashRestoreService::restore(items, scope);
    record(CleanupAuditEntry::of(result, items, CleanupAuditSource::cleanupDashboard, Date::now()));
    return result;
  };

  // What is put back is what the history remembers.
  const auto remembered = store.loadEntries().at(0).restorableCleanedItems();
  // The items went through the history file in between, so equality shows that paths and
  // identities survive being stored, unreadable names included.
  EXPECT_EQ(remembered, cleaned.cleanedItems);
  // A folder with the same name now stands where one of the 14 items belongs. The restore must
  // refuse that one, put back the other 13 and leave the new folder as it is.
  const Path rebuilt = home.write("Library/Caches/rebuilt/new").parent();
  const auto restored = restore(remembered);
  ASSERT_THAT(restored.failedItems, SizeIs(1));
  EXPECT_EQ(restored.failedItems[0].reason,
            (CleaningError{CleaningError::restoreDestinationExists, rebuilt}.message()));
  EXPECT_TRUE(itemExists(rebuilt / "new"));
  fs::remove_all(rebuilt.bytes());
  // With the place free again, the same item is restored from what the failure handed back.
  EXPECT_THAT(restore({restored.failedItems[0].cleanedItem}).failedItems, IsEmpty());

  EXPECT_EQ(contentsOf(home, locations), before);
  const auto history = store.loadEntries();
  EXPECT_EQ(CleanupAuditChainReport::verifying(history), (CleanupAuditChainReport{.verifiedEntryCount = 3}));
  // The history lists the newest entry first: the second restore with 1 item, the first with 13,
  // then the cleanup with 14. The item refused at first is in neither restore's failure count.
  const auto entry = [](CleanupAuditOperation operation, int succeeded, int failed) {
    return testing::AllOf(testing::Field(&CleanupAuditEntry::operation, operation),
                          testing::Field(&CleanupAuditEntry::succeededItemCount, succeeded),
                          testing::Field(&CleanupAuditEntry::failedItemCount, failed));
  };
  // What its program has made anew is no failure.
  EXPECT_THAT(history, testing::ElementsAre(entry(CleanupAuditOperation::restore, 1, 0),
                                            entry(CleanupAuditOperation::restore, 13, 0),
                                            entry(CleanupAuditOperation::clean, 14, 3)));
  EXPECT_EQ(history.at(2).affectedBytes, cleaned.cleanedBytes());
}

}  // namespace

TEST(Cleanup, FindsMovesRestoresAndRemembersEverything) {
  const TestHome home;
  // Not as root, who could read everything.
  const uid_t user = getuid() == 0 ? 65534 : getuid();
  // When root runs the test, the home belongs to root and the child could not write to it after
  // giving up its rights.
  ASSERT_EQ(chown(home.path().c_str(), user, getgid()), 0);
  Fork process([&] {
    // Sets the real, effective and saved user at once, so the child cannot return to root. That is
    // why this happens in a fork.
    ASSERT_EQ(setresuid(user, user, user), 0);
    cleanAndRestore(home);
  });
  EXPECT_TRUE(process.succeeded());
}

TEST(CleanupEndToEnd, FollowsTheUsersOwnFoldersToAnotherDisk) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  const TestHome home;
  const auto check = [&] {
    startPrivateMounts();
    const Path disk("/media"), caches = disk / "caches";
    // A file system of its own, so nothing can be renamed between it and the home.
    ASSERT_EQ(mount("none", disk.c_str(), "tmpfs", 0, nullptr), 0);
    fs::create_directories((caches / "fontconfig").bytes());
    ASSERT_TRUE(files::write(caches / "fontconfig/list", "fonts"));
    fs::create_directory_symlink(caches.bytes(), (home / ".cache").bytes());
    // Asks for the locations anew at each call, since links and owners change in between. The time
    // lies ten seconds ahead, so files written a moment ago are older than it.
    const auto scan = [&] {
      return StorageScanner().scan(StorageProfiles::defaultLocations(ScanScope::full, home.path()),
                                   Date::now() + 10);
    };

    const CleanupScope scope(StorageProfiles::defaultLocations(ScanScope::full, home.path()));
    const auto candidates = scan().candidates;
    ASSERT_THAT(candidates, SizeIs(1));
    EXPECT_TRUE(candidates[0].isSelectedByDefault);
    const auto cleaned = CleaningService().clean(candidates, scope, CleaningMode::moveToTrash).cleanedItems;
    ASSERT_THAT(cleaned, SizeIs(1));
    // A Trash on the same file system takes the folder by a rename. In the home's Trash it would
    // have to be copied.
    EXPECT_TRUE(disk.holds(*cleaned[0].destinationURL)) << "it need not be copied";
    EXPECT_THAT(TrashRestoreService::restore(cleaned, scope).restoredItems, SizeIs(1));
    EXPECT_EQ(contentOf(caches / "fontconfig/list"), "fonts");

    // Nothing else there may be touched, and nothing at all in what is somebody else's.
    EXPECT_FALSE(SafePathPolicy::validateCustomRoot(disk));
    fs::create_directory((disk / "films").bytes());
    // The same folder is refused here and accepted two lines later; the link from the home is the
    // one thing that changed.
    EXPECT_FALSE(SafePathPolicy::validateCustomRoot(disk / "films"));
    fs::create_directory_symlink((disk / "films").bytes(), (home / "Videos").bytes());
    EXPECT_TRUE(SafePathPolicy::validateCustomRoot(disk / "films")) << "as the user's own folder";
    // Comes last, because from here on the folder belongs to another user: the scan must offer
    // nothing in it and report it as skipped once.
    ASSERT_EQ(chown(caches.c_str(), 12'345, 12'345), 0);
    const ScanReport report = scan();
    EXPECT_THAT(report.candidates, IsEmpty());
    EXPECT_EQ(std::ranges::count(report.skippedItems, caches, &SkippedItem::url), 1);
  };
  EXPECT_TRUE(Fork(check).succeeded());
}
