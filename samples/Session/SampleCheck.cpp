/*
 * Turns two fixed tables, one of paths in the home folder and one of app caches, into candidates,
 * and wraps them into finished scan reports. The public functions differ in which candidates they
 * pass on; the time, the skipped items and the scanned roots come from one shared step and are the
 * same in each report. The chosen ids, the backup descriptions and the result of a move are
 * derived from such a report rather than listed again, so a changed table row reaches them too.
 * Nothing here reads the disk or the clock.
 */
#include "samples/Session/SampleCheck.h"

#include <algorithm>
#include <fmt/format.h>

#include "CleanerCore/Model/CleaningError.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Session/CustomScanFolder.h"

namespace SampleCheck {

namespace {

using enum CleanupCategory;
using enum CleanupSafety;

// Decimal units, in 64 bits because the larger rows don't fit into 32. For example, 2 * GB + 106 *
// MB is 2'106'000'000 bytes.
constexpr std::int64_t kB = 1000, MB = 1000 * kB, GB = 1000 * MB;

// One table row, filled by position. The last two flags may be left out and are then false, so a
// row ending in "true, true" is selected and has unread content, while "false, false, true" is
// unselected and in use. The path is a view of a literal, which lets the table be constexpr.
struct Found {
  std::string_view path;
  CleanupCategory category;
  std::int64_t bytes;
  double ageInDays;
  CleanupSafety safety;
  bool isSelected;
  bool hasUnreadContent = false;
  bool isInUse = false;
};

// Paths are relative to the sample home. The extremes are deliberate test values: 0 bytes and 1
// byte, ages from 0.1 to 1000 days, a very long name, two other scripts, and a name whose bytes
// are not valid UTF-8. In that last one the space after \xFE also ends the escape; a digit or a
// letter from a to f there would be read as part of it. The order matters to large(), which goes
// through the rows by index.
constexpr Found everything[] = {
    // Caches and logs
    {".cache/mozilla", userCaches, 1'284 * MB, 2, safe, true},
    {".cache/chromium", userCaches, 932 * MB + 417 * kB, 1.2, safe, true},
    {".cache/thunderbird", userCaches, 88 * MB, 9, safe, true},
    {".cache/thumbnails", userCaches, 203 * MB, 31, safe, true},
    {".cache/mesa_shader_cache", userCaches, 46 * MB, 400, safe, true},
    {".cache/fontconfig", userCaches, 4 * kB, 120, safe, true},
    {".cache/gnome-software", userCaches, 61 * MB, 1.01, safe, true, true},
    {".cache/vivaldi", userCaches, 318 * MB, 4, safe, true},
    {".cache/librewolf", userCaches, 267 * MB, 0.1, safe, false, false, true},
    {".npm/_logs", userLogs, 2 * MB, 12, safe, true},
    {".local/share/xorg/Xorg.0.log.old", userLogs, 38 * kB, 3, safe, true},
    {".config/obs-studio/logs", userLogs, 11 * MB, 77, safe, true},
    // Developer caches and builds
    {".cache/pip", packageManagerCaches, 743 * MB, 15, manualReview, true},
    {".npm/_cacache", packageManagerCaches, 2 * GB + 106 * MB, 2, manualReview, true},
    {".cache/pipenv", packageManagerCaches, 655 * MB, 200, manualReview, true},
    {".gradle/caches", packageManagerCaches, 3 * GB + 870 * MB, 45, manualReview, true, true},
    {".cargo/registry/cache", packageManagerCaches, 412 * MB, 8, manualReview, true},
    {".cache/go-build", packageManagerCaches, 1 * GB + 9 * MB, 3, manualReview, true},
    {".cache/composer", packageManagerCaches, 0, 3, manualReview, true},
    // Other developer files
    {".cache/JetBrains", developerToolCaches, 5 * GB + 31 * MB, 6, manualReview, false},
    {".cache/ms-playwright", developerToolCaches, 1 * GB + 420 * MB, 88, manualReview, false},
    {".cache/uv", developerToolCaches, 2 * GB + 900 * MB, 1.5, manualReview, false},
    {"go/pkg/mod", developerToolCaches, 987 * MB, 60, manualReview, false, true},
    {".m2/repository", developerToolCaches, 1 * GB + 777 * MB, 365, manualReview, false},
    {".cache/a folder whose name goes on for so long that no row of any window can ever show all of it at "
     "once",
     developerToolCaches, 1 * kB, 730, manualReview, false},
    {".cache/캐시 묶음", developerToolCaches, 27 * MB, 20, manualReview, false},
    {".cache/ذاكرة التخزين", developerToolCaches, 5 * MB, 21, manualReview, false},
    {".cache/\xFF\xFE no text", developerToolCaches, 3 * MB, 22, manualReview, false},
    // Folders that the user added
    {"Projects/old renders", customFolder, 18 * GB + 250 * MB, 500, manualReview, false},
    {"Projects/notes.txt", customFolder, 1, 1000, manualReview, false},
    // Phones and tablets
    {"Library/Application Support/MobileSync/Backup/00008110-001A2C3E0F42801E", deviceBackups,
     41 * GB + 300 * MB, 95, manualReview, false},
    {"Library/Application Support/MobileSync/Backup/00008030-000D59C20C04802E", deviceBackups, 12 * GB, 610,
     manualReview, false, true},
    {"Library/iTunes/iPhone Software Updates/iPhone15,2_18.4_Restore.ipsw", deviceSoftwareUpdates,
     9 * GB + 120 * MB, 33, manualReview, false},
};

// App caches have their own table because they need a running state and have no age, safety or
// selection of their own.
struct AppCache {
  std::string_view identifier;
  std::int64_t bytes;
  AppCacheRunningState state;
};
constexpr AppCache appCaches[] = {
    {"org.gimp.GIMP", 84 * MB, AppCacheRunningState::notRunning},
    {"com.spotify.Client", 2 * GB + 560 * MB, AppCacheRunningState::running},
    {"org.signal.Signal", 143 * MB, AppCacheRunningState::notRunning},
    {"io.github.someone.AProgramWithAVeryLongIdentifier", 700 * kB, AppCacheRunningState::unknown},
};

// The age is counted back from the fixed scan time in seconds: 1.2 days is 103'680 seconds before
// it. No display name is given here, so it is left to make.
CleanupCandidate candidate(const Found& found) {
  return CleanupCandidate::make({.url = home / found.path,
                                 .category = found.category,
                                 .sizeBytes = found.bytes,
                                 .lastModified = scannedAt - found.ageInDays * 86'400,
                                 .isSelectedByDefault = found.isSelected,
                                 .safety = found.safety,
                                 .hasUnreadContent = found.hasUnreadContent,
                                 .isInUse = found.isInUse});
}

// These folders all end in "cache", so the identifier is given as the display name to tell them
// apart. The running state is set on the context before the context goes into the candidate. The
// age is the same for each of them, five days.
CleanupCandidate candidate(const AppCache& cache) {
  auto context = AppCacheContext::ofContainer(AppCacheContainerKind::appContainer, cache.identifier);
  context.runningState = cache.state;
  return CleanupCandidate::make({.url = home / ".var/app" / cache.identifier / "cache",
                                 .displayName = std::string(cache.identifier),
                                 .category = appContainerCaches,
                                 .sizeBytes = cache.bytes,
                                 .lastModified = scannedAt - 5 * 86'400.0,
                                 .appCacheContext = context});
}

// Pairs each path with a reason for leaving it out. Two reasons occur twice, so there are groups
// with more than one item as well as single ones.
std::vector<SkippedItem> skippedItems() {
  using namespace StorageScannerSkipReason;
  const std::pair<std::string_view, ItemReason> skipped[] = {
      {".cache/huggingface/token", protectedUserDataPath},
      {".cache/rclone", containsProtectedUserData},
      {".cache/ibus/dbus-x7Kp", listenedTo},
      {".cache/vscode-cpptools", recentlyModified},
      {".cache/deno", recentlyModified},
      {".cache/evolution", protectedUserDataPath},
      {".cache/moved elsewhere", symbolicLinkSkipped},
      {".cache/empty", emptyItem},
      {".cache/bazel", folderInventoryLimitExceeded},
      {".cache/root's own", ItemReason::of({EACCES})},
      {".local/share/sddm", couldNotEnumerateFolder},
      {"Library/Logs", folderDoesNotExist},
      {"Old disk", CustomScanFolderResolution::staleReason},
  };
  std::vector<SkippedItem> items;
  // Each path is joined to the sample home, including "Old disk", which therefore becomes
  // /home/mina/Old disk.
  for (const auto& [path, reason] : skipped) items.push_back(SkippedItem::make(home / path, reason));
  return items;
}

// The one place where reports are made. It adds the skipped items itself, so callers hand over
// candidates only, and it marks the scan as completed even when there are none.
ScanReport finished(std::vector<CleanupCandidate> candidates) {
  return ScanReport::make(
      {.scannedAt = scannedAt,
       .candidates = std::move(candidates),
       .skippedItems = skippedItems(),
       .scannedRoots = {home / ".cache", home / ".npm", home / ".gradle", home / "Projects"},
       .hasCompletedScan = true});
}

}  // namespace

// Follows the order of the table when handing over the candidates.
ScanReport withoutAppCaches() {
  std::vector<CleanupCandidate> candidates;
  for (const Found& found : everything) candidates.push_back(candidate(found));
  return finished(std::move(candidates));
}

ScanReport report() {
  // Takes only the candidates from the smaller report. Its skipped items are dropped here and
  // added afresh by finished(), so they are not doubled.
  std::vector<CleanupCandidate> candidates = withoutAppCaches().candidates;
  for (const AppCache& cache : appCaches) candidates.push_back(candidate(cache));
  return finished(std::move(candidates));
}

ScanReport clean() {
  // Still a completed scan with skipped items, which is different from a report of a computer that
  // was not checked yet.
  return finished({});
}

// Repeats the table until the count is reached. Zero or a negative count gives no candidates.
ScanReport large(int candidateCount) {
  std::vector<CleanupCandidate> candidates;
  for (int index = 0; index < candidateCount; ++index) {
    // The table has 33 rows, so index 32 takes the last one and index 33 starts over with
    // .cache/mozilla.
    const Found& like = everything[static_cast<size_t>(index) % std::size(everything)];
    candidates.push_back(candidate(like));
    auto& made = candidates.back();
    // The index keeps repeated rows apart. Indexes 0 and 33 share a row but become
    // .cache/mozilla/0 and .cache/mozilla/33.
    made.url = made.url / std::to_string(index);
    made.displayName = fmt::format("{} {}", made.displayName, index);
    // Goes through make a second time, so that the candidate is built from its final path and name
    // and not from those of the table row.
    made = CleanupCandidate::make(std::move(made));
  }
  return finished(std::move(candidates));
}

// Works on whichever report it is given and reads the flag of each candidate, so the ids match
// that report.
std::set<std::string> selectedIDs(const ScanReport& report) {
  std::set<std::string> ids;
  for (const CleanupCandidate& each : report.candidates)
    if (each.isSelectedByDefault) ids.insert(each.id);
  return ids;
}

std::map<std::string, DeviceBackupDescription> deviceBackupDescriptions() {
  std::map<std::string, DeviceBackupDescription> descriptions;
  // Reading the member directly from the returned report keeps the whole temporary alive for the
  // loop. Of the two backups in the table, the one with unread content is passed over, so a page
  // can be shown with one described backup and one without a description.
  for (const CleanupCandidate& each : report().candidates)
    if (each.category == deviceBackups && !each.hasUnreadContent)
      descriptions[each.id] = {
          .deviceName = "Mina’s phone", .productName = "iPhone 13 Pro", .lastBackupDate = each.lastModified};
  return descriptions;
}

// Goes through the candidates chosen by default and puts each into exactly one of the two lists.
CleanResult moved() {
  CleanResult result;
  for (const CleanupCandidate& each : report().candidates) {
    if (!each.isSelectedByDefault) continue;
    // The one failure is picked by display name. If the vivaldi row were renamed or no longer
    // selected, the result would hold no failed item.
    if (each.displayName == "vivaldi") {
      result.failedItems.push_back(
          {each, CleaningError{CleaningError::cleanupCandidateChanged, each.url}.message()});
      continue;
    }
    const Path trash = home / ".local/share/Trash/files";
    // The item keeps its own name inside the trash folder, and that same folder is recorded as the
    // root to restore from.
    result.cleanedItems.push_back({.candidate = each,
                                   .destinationURL = trash / each.url.name(),
                                   .restoreSourceRootURL = trash,
                                   .restoreSourceIdentity = FileResourceIdentity()});
  }
  return result;
}

}  // namespace SampleCheck
