#include "CleanerCore/Insights/MacStorageInsightScanner.h"

#include <algorithm>
#include <limits>
#include <unordered_set>

#include "CleanerCore/Insights/DuplicateSearch.h"
#include "CleanerCore/Insights/InsightWalk.h"
#include "CleanerCore/Insights/ResultLimitHeap.h"
#include "CleanerCore/Insights/SecuritySignal.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/FileStatus.h"
#include "foundation/SilentFolders.h"
#include "foundation/Task.h"
#include "foundation/Trash.h"

namespace {

using Configuration = MacStorageInsightScanner::Configuration;

constexpr double longestReviewAge = 30 * 86'400;

/// Device backups lie here; only a scan that the user asks for looks into them.
constexpr const char* deviceBackups = "Library/Application Support/MobileSync";

/// Fills the lists of a report from what the walk noted.
class ReportLists {
 public:
  ReportLists(MacStorageInsightReport& report, const Configuration& limits)
      : report_(report), limits_(limits) {}

  void addLargeFiles(std::span<const FileRecord> records) {
    const auto isLarge = [&](const FileRecord& file) {
      return file.status.allocatedSize >= limits_.minimumLargeFileBytes;
    };
    report_.largeFiles =
        best(records, isLarge, FileInsightKind::largeFile, "Large file", MacInsightResultList::largeFiles);
  }

  void addDownloads(std::span<const FileRecord> records) {
    const auto isDownload = [](const FileRecord&) { return true; };
    report_.downloadFiles = best(records, isDownload, FileInsightKind::download, "Downloads item",
                                 MacInsightResultList::downloadFiles);
  }

  void addSecurityFindings(std::span<const FileRecord> records) {
    ResultLimitHeap<const FileRecord*, IsMoreImportant> findings(limits_.maximumResultCount);
    for (const FileRecord& record : records)
      if (record.signal) findings.offer(&record);
    noteTrimmed(findings.isTrimmed(), MacInsightResultList::securityFindings);
    for (const FileRecord* record : std::move(findings).bestFirst())
      report_.securityFindings.push_back(record->insight(
          FileInsightKind::securitySignal, record->signal->detail, CleanupSafety::manualReview));
  }

 private:
  struct IsMoreImportant {
    bool operator()(const FileRecord* left, const FileRecord* right) const {
      return std::pair(left->signal->priority, left->status.allocatedSize)
             > std::pair(right->signal->priority, right->status.allocatedSize);
    }
  };

  template <class Predicate>
  std::vector<FileInsight> best(std::span<const FileRecord> records, Predicate isWanted, FileInsightKind kind,
                                std::string_view detail, MacInsightResultList list) {
    ResultLimitHeap<const FileRecord*, RecordPrecedes> files(limits_.maximumResultCount);
    for (const FileRecord& record : records)
      if (record.status.isFile() && isWanted(record) && isOldEnough(record)) files.offer(&record);
    noteTrimmed(files.isTrimmed(), list);
    std::vector<FileInsight> insights;
    for (const FileRecord* record : std::move(files).bestFirst())
      insights.push_back(record->insight(kind, detail, CleanupSafety::caution));
    return insights;
  }

  /// What is too recent is reported, once and up to a limit.
  bool isOldEnough(const FileRecord& record) {
    if (limits_.isOldEnoughForReview(record.status.modified, report_.scannedAt)) return true;
    if (!recentFiles_.insert(&record).second) return false;
    if (std::ssize(recentFiles_) > limits_.maximumRecentReviewSkippedItems) {
      report_.isTruncated = true;
    } else {
      report_.skippedItems.push_back(
          SkippedItem::make(record.url, StorageScannerSkipReason::recentlyModified));
    }
    return false;
  }

  void noteTrimmed(bool isTrimmed, MacInsightResultList list) {
    if (isTrimmed) report_.listsTrimmedAtResultLimit.insert(list);
  }

  MacStorageInsightReport& report_;
  const Configuration& limits_;
  std::unordered_set<const FileRecord*> recentFiles_;
};

/// What must not be walked with `root`: what can't be cleaned up, this program's own data among it, and what
/// would be found twice.
std::vector<Path> placesToLeaveOut(const HostFolders& home, const Path& root,
                                   const std::vector<Path>& roots) {
  std::vector<Path> places = {home.home() / deviceBackups, Trash::ofHome().folder().parent()};
  if (const auto ownData = home.ownData()) places.push_back(*ownData);
  std::ranges::copy_if(roots, std::back_inserter(places),
                       [&](const Path& other) { return root.strictlyHolds(other); });
  return places;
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
  const std::vector<Path> roots = scanRoots();
  const Path downloadsFolder = host_[UserFolder::downloads];

  InsightWalk walk(host_.home(), configuration_, watch);
  std::pair<size_t, size_t> downloads;  // Where their records begin and end.
  for (const Path& root : roots) {
    if (Task::isCancelled()) break;
    const size_t before = walk.records().size();
    const auto notes =
        root == downloadsFolder ? InsightWalk::Notes::everything : InsightWalk::Notes::whatStandsOut;
    const InsightWalk::Totals totals = walk.root(root, placesToLeaveOut(host_, root, roots), notes);
    report.isTruncated |= totals.isTruncated;
    if (!totals.belongsInMap) continue;
    report.heatmapItems.push_back(StorageMapItem::make({.url = root,
                                                        .displayName = displayName(root),
                                                        .sizeBytes = totals.allocatedBytes,
                                                        .itemCount = totals.itemCount,
                                                        .isTruncated = totals.isTruncated}));
    if (root == downloadsFolder) downloads = {before, walk.records().size()};
  }
  report.skippedItems = std::move(walk.skippedItems());
  for (const Path& folder : silentFolders())
    report.skippedItems.push_back(SkippedItem::make(folder, StorageScannerSkipReason::folderDoesNotAnswer));

  const std::span<const FileRecord> records = walk.records();
  ReportLists lists(report, configuration_);
  lists.addLargeFiles(records);
  lists.addDownloads(records.subspan(downloads.first, downloads.second - downloads.first));
  DuplicateSearchResult duplicates = findDuplicates(records, configuration_, watch);
  report.duplicateGroups = std::move(duplicates.groups);
  report.isTruncated |= duplicates.isTruncated;
  std::ranges::move(duplicates.skippedItems, std::back_inserter(report.skippedItems));
  lists.addSecurityFindings(records);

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
    if (doesAnswer(root) && folderExists(root) && std::ranges::find(roots, root) == roots.end())
      roots.push_back(root);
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
