#include "CleanerCore/Insights/MacStorageInsightScanner.h"

#include <algorithm>
#include <limits>
#include <memory>

#include "CleanerCore/Insights/DuplicateSearch.h"
#include "CleanerCore/Insights/InsightWalk.h"
#include "CleanerCore/Insights/ResultLimitHeap.h"
#include "CleanerCore/Insights/SecuritySignal.h"
#include "CleanerCore/Safety/LinkedUserData.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/FileStatus.h"
#include "foundation/SilentFolders.h"
#include "foundation/Task.h"
#include "foundation/Trash.h"
#include "foundation/Volume.h"

namespace {

using Configuration = MacStorageInsightScanner::Configuration;

constexpr double longestReviewAge = 30 * 86'400;

/// Device backups lie here; only a scan that the user asks for looks into them.
constexpr const char* deviceBackups = "Library/Application Support/MobileSync";

/// The lists of a report while the walk fills them. A file is forgotten once none of them has room for it.
class ReportLists {
 public:
  using Record = std::shared_ptr<const FileRecord>;

  ReportLists(const Configuration& limits, Date now) : limits_(limits), now_(now) {}

  void add(FileRecord found, bool isDownload) {
    const auto record = std::make_shared<const FileRecord>(std::move(found));
    if (record->signal) securityFindings_.offer(record);
    const FileStatus& status = record->status;
    if (!status.isFile()) return;
    // Where people work, each copy has its use. And none may be the one that stays where it goes again some
    // day.
    if (!record->isInWorkplace && !record->isInToolFolder && status.size >= limits_.minimumDuplicateFileBytes)
      mayHaveCopies_.push_back(record);
    const bool isLarge = status.allocatedSize >= limits_.minimumLargeFileBytes;
    isDownload &= !record->isInWorkplace;
    if (!isLarge && !isDownload) return;
    if (!limits_.isOldEnoughForReview(status.modified, now_)) return recentFiles_.offer(record);
    if (isLarge) largeFiles_.offer(record);
    if (isDownload) downloads_.offer(record);
  }

  /// The files among which duplicates are searched for.
  const std::vector<Record>& mayHaveCopies() const { return mayHaveCopies_; }

  void moveInto(MacStorageInsightReport& report) {
    report.isTruncated |= recentFiles_.isTrimmed();
    for (const Record& record : std::move(recentFiles_).bestFirst())
      report.skippedItems.push_back(SkippedItem::make(record->url, StorageScannerSkipReason::recentlyModified,
                                                      record->signal ? 0 : record->status.allocatedSize));
    const auto fill = [&](std::vector<FileInsight>& list, auto& records, MacInsightResultList name,
                          const auto& insightOf) {
      if (records.isTrimmed()) report.listsTrimmedAtResultLimit.insert(name);
      for (const Record& record : std::move(records).bestFirst()) list.push_back(insightOf(*record));
    };
    fill(report.largeFiles, largeFiles_, MacInsightResultList::largeFiles, [](const FileRecord& record) {
      return record.insight(FileInsightKind::largeFile, "Large file", CleanupSafety::caution);
    });
    fill(report.downloadFiles, downloads_, MacInsightResultList::downloadFiles, [](const FileRecord& record) {
      return record.insight(FileInsightKind::download, "Downloads item", CleanupSafety::caution);
    });
    fill(report.securityFindings, securityFindings_, MacInsightResultList::securityFindings,
         [](const FileRecord& record) {
           return record.insight(FileInsightKind::securitySignal, record.signal->detail,
                                 CleanupSafety::manualReview);
         });
  }

 private:
  struct IsMoreImportant {
    bool operator()(const Record& left, const Record& right) const {
      return std::pair(left->signal->priority, left->status.allocatedSize)
             > std::pair(right->signal->priority, right->status.allocatedSize);
    }
  };

  const Configuration& limits_;
  const Date now_;
  ResultLimitHeap<Record, RecordPrecedes> largeFiles_{limits_.maximumResultCount};
  ResultLimitHeap<Record, RecordPrecedes> downloads_{limits_.maximumResultCount};
  ResultLimitHeap<Record, IsMoreImportant> securityFindings_{limits_.maximumResultCount};
  std::vector<Record> mayHaveCopies_;
  /// What is too recent is reported, up to a limit.
  ResultLimitHeap<Record, RecordPrecedes> recentFiles_{limits_.maximumRecentReviewSkippedItems};
};

/// What must not be walked with `root`: what can't be cleaned up, such as this program's own data and what
/// the system keeps on each disk, and what would be found twice.
std::vector<Path> placesToLeaveOut(const HostFolders& home, const Path& root,
                                   const std::vector<Path>& roots) {
  std::vector<Path> places = {home.home() / deviceBackups, Trash::ofHome().folder().parent(),
                              root / "lost+found"};
  if (const auto ownData = home.ownData()) places.push_back(*ownData);
  std::ranges::copy_if(roots, std::back_inserter(places),
                       [&](const Path& other) { return root.strictlyHolds(other); });
  return places;
}

/// Those for people's files. Others may be missing because nobody needs them.
std::vector<Path> foldersOnMissingDisks(const HostFolders& host) {
  std::vector<Path> folders;
  for (const UserFolder each : allCases<UserFolder>()) {
    const Path folder = host[each];
    const auto status = FileStatus::of(folder), target = FileStatus::followingLinks(folder);
    const bool leadsAway = !host.home().holds(folder) || (status && status->isLink());
    const bool isMissing = !target && target.error().isMissing();
    if ((leadsAway && isMissing) || (isDiskMissingAt(folder) && !isDiskMissingAt(host.home())))
      folders.push_back(folder);
  }
  return folders;
}

}  // namespace

Configuration Configuration::make(Configuration fields) {
  const auto atLeast = [](std::int64_t least, std::initializer_list<std::int64_t*> numbers) {
    for (std::int64_t* number : numbers) *number = std::max(*number, least);
  };
  atLeast(0, {&fields.maximumRecentReviewSkippedItems});
  atLeast(
      1, {&fields.minimumLargeFileBytes, &fields.minimumDuplicateFileBytes, &fields.maximumDuplicateHashFiles,
          &fields.maximumDuplicateFingerprintFiles, &fields.maximumDuplicateFingerprintBytes});
  atLeast(20, {&fields.maximumResultCount});
  atLeast(128, {&fields.maximumVisitedItemsPerRoot});
  atLeast(mebibyte, {&fields.maximumDuplicateFullHashBytesPerFile, &fields.maximumDuplicateHashBytes});
  // No number at all is no age either.
  if (!(fields.minimumReviewFileAge >= 0)) fields.minimumReviewFileAge = 0;
  fields.minimumReviewFileAge = std::min(fields.minimumReviewFileAge, longestReviewAge);
  return fields;
}

Configuration Configuration::wholeHome() {
  constexpr std::int64_t unlimited = std::numeric_limits<std::int64_t>::max();
  return {.maximumVisitedItemsPerRoot = unlimited,
          .maximumResultCount = 20'000,  // More than anybody goes through in a list.
          .maximumDuplicateHashFiles = unlimited,
          .maximumDuplicateFullHashBytesPerFile = unlimited,
          .maximumDuplicateHashBytes = unlimited,
          .maximumDuplicateFingerprintFiles = unlimited,
          .maximumDuplicateFingerprintBytes = unlimited,
          .maximumDuration = 60};
}

bool Configuration::isOldEnoughForReview(std::optional<Date> lastModified, Date now) const {
  return minimumReviewFileAge <= 0 || !lastModified || *lastModified <= now - minimumReviewFileAge;
}

MacStorageInsightScanner::MacStorageInsightScanner(const Path& homeDirectory, Configuration configuration)
    : host_(homeDirectory), configuration_(Configuration::make(configuration)) {}

MacStorageInsightReport MacStorageInsightScanner::scan(const SearchWatch::PlaceHandler& onPlace) const {
  MacStorageInsightReport report = {.scannedAt = Date::now()};
  const SearchWatch watch(configuration_.maximumDuration, onPlace);
  LinkedUserData::lookUp();
  const std::vector<Path> roots = scanRoots();
  const Path downloadsFolder = host_[UserFolder::downloads];

  InsightWalk walk(host_.home(), configuration_, watch);
  ReportLists lists(configuration_, report.scannedAt);
  for (const Path& root : roots) {
    if (Task::isCancelled()) break;
    watch.isAt(root);
    const bool isDownloads = root == downloadsFolder;
    const InsightWalk::Totals totals =
        walk.root(root, placesToLeaveOut(host_, root, roots),
                  isDownloads ? InsightWalk::Notes::everything : InsightWalk::Notes::whatStandsOut,
                  [&](FileRecord record) { lists.add(std::move(record), isDownloads); });
    report.isTruncated |= totals.isTruncated;
    if (!totals.belongsInMap) continue;
    report.heatmapItems.push_back(StorageMapItem::make({.url = root,
                                                        .displayName = displayName(root),
                                                        .sizeBytes = totals.allocatedBytes,
                                                        .itemCount = totals.itemCount,
                                                        .isTruncated = totals.isTruncated}));
  }
  report.skippedItems = std::move(walk.skippedItems());
  report.syncedFolders = std::move(walk.syncedFolders());
  for (const Path& folder : silentFolders())
    report.skippedItems.push_back(SkippedItem::make(folder, StorageScannerSkipReason::folderDoesNotAnswer));

  for (const Path& folder : foldersOnMissingDisks(host_))
    report.skippedItems.push_back(SkippedItem::make(folder, StorageScannerSkipReason::folderOnMissingDisk));

  lists.moveInto(report);
  // Whoever has all documents on several computers deletes there what is to go everywhere.
  std::vector<Path> clearedElsewhere = report.syncedFolders;
  std::erase_if(clearedElsewhere, [documents = host_[UserFolder::documents]](const Path& folder) {
    return folder.holds(documents);
  });
  DuplicateSearchResult duplicates =
      findDuplicates(lists.mayHaveCopies(), clearedElsewhere, configuration_, watch);
  report.duplicateGroups = std::move(duplicates.groups);
  report.isTruncated |= duplicates.isTruncated;
  if (duplicates.isTrimmed) report.listsTrimmedAtResultLimit.insert(MacInsightResultList::duplicateGroups);
  std::ranges::move(duplicates.skippedItems, std::back_inserter(report.skippedItems));

  report.systemSnapshot = SystemResourceSnapshot::capture();
  report.hasCompletedScan = !Task::isCancelled();
  return MacStorageInsightReport::make(std::move(report));
}

std::vector<Path> MacStorageInsightScanner::userFolderRoots() const {
  using enum UserFolder;
  std::vector<Path> roots;
  for (const UserFolder folder : {downloads, desktop, documents, movies, pictures, music}) {
    const Path root = host_[folder];
    // Users may have one folder for several purposes.
    if (folderExists(root) && std::ranges::find(roots, root) == roots.end()) roots.push_back(root);
  }
  return roots;
}

std::vector<Path> MacStorageInsightScanner::scanRoots() const {
  std::vector<Path> roots = userFolderRoots();
  for (const char* name : {"Library/Application Support", "Library/Developer"})
    if (folderExists(host_.home() / name)) roots.push_back(host_.home() / name);
  return roots;
}

std::string MacStorageInsightScanner::displayName(const Path& folder) const {
  return (host_.home().holds(folder) ? host_ : HostFolders()).abbreviated(folder);
}

std::vector<ScanLocation> MacStorageInsightScanner::cleanupScanLocations(const Path& homeDirectory) {
  const MacStorageInsightScanner scanner(homeDirectory);
  std::vector<ScanLocation> locations;
  for (const Path& root : scanner.userFolderRoots())
    locations.push_back(ScanLocation::make({.rootURL = root,
                                            .category = CleanupCategory::customFolder,
                                            .displayName = scanner.displayName(root),
                                            .safety = CleanupSafety::manualReview,
                                            .maximumInventoryItems = ScanLocation::mostInventoryItems}));
  return locations;
}

bool MacStorageInsightScanner::isSecuritySignal(const Path& url) {
  return SecuritySignal::of(url.name()).has_value();
}
