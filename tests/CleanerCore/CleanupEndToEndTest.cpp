/*
 * Runs scanning, moving to the Trash, restoring and the audit history in one go on real files in a
 * test home. A child process without root rights fills the home, scans it and hands the candidates
 * to the cleaning service. The result goes into the history, and the restore works from what is
 * read back from there, not from the result in memory, so a field lost in storage would show. A
 * snapshot of the scanned folders taken just before cleaning must equal the one taken after the
 * restore.
 */
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>
#include <unistd.h>

#include "CleanerCore/Clean/CleaningService.h"
#include "CleanerCore/Clean/TrashRestoreService.h"
#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "CleanerCore/History/CleanupAuditStore.h"
#include "CleanerCore/Scan/StorageProfiles.h"
#include "CleanerCore/Scan/StorageScanner.h"
#include "foundation/FileStatus.h"
#include "testsupport/Fork.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

/// Everything that lies in the folders, with its permissions, date and content.
std::map<std::string, std::string> contentsOf(const std::vector<ScanLocation>& locations) {
  std::map<std::string, std::string> items;
  for (const ScanLocation& location : locations) {
    // The iterator below would throw for a root that is not there.
    if (!folderExists(location.rootURL)) continue;
    // The locked folder is listed itself but not entered, where the iterator would otherwise
    // throw. Links to folders are not followed, so Documents does not turn up again below
    // Caches/build.
    for (const auto& entry : fs::recursive_directory_iterator(
             location.rootURL.bytes(), fs::directory_options::skip_permission_denied)) {
      const Path path(entry.path());
      const auto status = FileStatus::of(path).value();
      // Keyed by path, so the order of the walk does not matter and an item reached through two
      // locations is stored once.
      std::string& item = items[path.bytes()];
      item = std::to_string(status.permissions) + " " + decimalText(status.modified.seconds) + " ";
      if (status.isFile()) item += contentOf(path);
      if (status.isLink()) item += fs::read_symlink(entry).native();
    }
  }
  return items;
}

/// A home in which much has piled up, none of it new.
void fill(const TestHome& home) {
  // Among the names are Korean and accented letters, bytes that are not UTF-8 and a line break.
  // Paths have to come through the scan, the history and the restore byte for byte.
  const char* files[] = {"Documents/thesis.txt",
                         "Library/Caches/com.example.editor/Cache.db",
                         "Library/Caches/캐시/데이터 é.bin",
                         "Library/Caches/\xFF\xFE no text/line\nbreak",
                         "Library/Caches/build/output",
                         "Library/Caches/busy/log",
                         "Library/Caches/half readable/locked/secret",
                         "Library/Caches/half readable/file",
                         "Library/Caches/Photos.photoslibrary/1.jpg",
                         "Library/Logs/app/today.log",
                         "Library/Developer/Xcode/DerivedData/App-abc/Build/.hidden/object.o",
                         ".cache/build/output",
                         ".npm/_cacache/content/aa/bb"};
  for (const char* file : files) home.write(file, std::string("content of ") + file);
  // Cleaning has to move the link and leave its target alone, which the check of the thesis at the
  // end proves.
  fs::create_directory_symlink(home.path().bytes() + "/Documents",
                               home.path().bytes() + "/Library/Caches/build/documents");
  // Has to follow the writes and the link, as creating entries renews the dates of their folders.
  setModified(home.path(), Date::now() - 40 * 86'400.0);
  // Comes last, since an ordinary user can no longer reach the file inside after this.
  fs::permissions(home.path().bytes() + "/Library/Caches/half readable/locked", fs::perms::none);
}

/// Scans the home, cleans everything up that is offered, puts it back, and records both.
void cleanAndRestore(const TestHome& home) {
  fill(home);
  const auto locations = StorageProfiles::defaultLocations(ScanScope::full, home.path());
  const CleanupEligibilityPolicy policy(locations,
                                        StorageScanner::Configuration().maximumInventoryItemsPerCandidate);
  const auto candidates = StorageScanner().scan(locations, Date::now()).candidates;
  // The later counts rest on these ten: eight get cleaned and two are refused.
  ASSERT_THAT(candidates, SizeIs(10));

  // Written between scan and cleaning, so the candidate is newer than the scan knew and must be
  // refused. The snapshot has to come after it, or the final comparison would fail on this file.
  home.write("Library/Caches/busy/log", "still in use");
  const auto before = contentsOf(locations);
  const auto cleaned = CleaningService().clean(candidates, locations, CleaningMode::moveToTrash, policy);
  const auto reason = [&](CleaningError::Kind kind, const char* path) {
    return testing::Field(&FailedCleanItem::reason, CleaningError{kind, home / path}.message());
  };
  // The second reason names the unreadable folder inside the candidate, not the candidate itself.
  EXPECT_THAT(cleaned.failedItems,
              testing::UnorderedElementsAre(
                  reason(CleaningError::cleanupCandidateRecentlyModified, "Library/Caches/busy"),
                  reason(CleaningError::unreadableAttributes, "Library/Caches/half readable/locked")));
  EXPECT_THAT(cleaned.cleanedItems, SizeIs(8));
  for (const CleanedItem& item : cleaned.cleanedItems) EXPECT_FALSE(itemExists(item.candidate.url));

  const CleanupAuditStore store(CleanupAuditStore::defaultFileURL());
  const auto record = [&](const CleanupAuditEntry& entry) {
    EXPECT_TRUE(store.appendReportingSuccess(entry.sanitizedForStorage()));
  };
  record(CleanupAuditEntry::of(cleaned, candidates, CleanupAuditSource::cleanupDashboard,
                               CleaningMode::moveToTrash, Date::now()));
  // What is put back is what the history remembers.
  const auto remembered = store.loadEntries().at(0).restorableCleanedItems();
  EXPECT_EQ(remembered, cleaned.cleanedItems);
  const auto restored = TrashRestoreService::restore(remembered, locations, policy);
  EXPECT_THAT(restored.failedItems, IsEmpty());
  record(CleanupAuditEntry::of(restored, remembered, CleanupAuditSource::cleanupDashboard, Date::now()));

  // Compares permissions and dates as well as content, and covers the two refused candidates,
  // which must not have been touched.
  EXPECT_EQ(contentsOf(locations), before);
  EXPECT_EQ(contentOf(home / "Documents/thesis.txt"), "content of Documents/thesis.txt");
  const auto history = store.loadEntries();
  ASSERT_THAT(history, SizeIs(2));
  EXPECT_EQ(CleanupAuditChainReport::verifying(history).status, CleanupAuditChainStatus::intact);
  // The newest entry comes first, so the restore stands before the cleaning it undid.
  EXPECT_EQ(history[0].operation, CleanupAuditOperation::restore);
  EXPECT_EQ(history[0].succeededItemCount, 8);
  EXPECT_EQ(history[1].succeededItemCount, 8);
  EXPECT_EQ(history[1].failedItemCount, 2);
  EXPECT_EQ(history[1].affectedBytes, cleaned.cleanedBytes());
}

}  // namespace

TEST(Cleanup, FindsMovesRestoresAndRemembersEverything) {
  const TestHome home;
  // Not as root, who could read everything.
  const uid_t user = getuid() == 0 ? 65534 : getuid();
  // Has to happen while the process may still be root. For an ordinary user it sets the owner that
  // is already there.
  ASSERT_EQ(chown(home.path().c_str(), user, getgid()), 0);
  // Setting the real, effective and saved user at once cannot be undone, so it happens in a child
  // and the test process keeps its rights.
  Fork process([&] {
    ASSERT_EQ(setresuid(user, user, user), 0);
    cleanAndRestore(home);
  });
  // Failed expectations are counted in the child alone; its outcome is how they reach this
  // process.
  EXPECT_TRUE(process.succeeded());
}
