#include "CleanerCore/Insights/MacStorageInsightReport.h"

#include <algorithm>
#include <unordered_map>

#include "foundation/Numbers.h"

namespace {

/// What older versions of the scan kept of a list at most.
constexpr size_t olderResultLimit = 250;

std::set<MacInsightResultList> fullLists(const MacStorageInsightReport& report) {
  std::set<MacInsightResultList> lists;
  if (report.largeFiles.size() >= olderResultLimit) lists.insert(MacInsightResultList::largeFiles);
  if (report.downloadFiles.size() >= olderResultLimit) lists.insert(MacInsightResultList::downloadFiles);
  if (report.securityFindings.size() >= olderResultLimit)
    lists.insert(MacInsightResultList::securityFindings);
  return lists;
}

/// Takes files out of a report. One that stands in several lists is taken out of a folder's size once.
class FileRemoval {
 public:
  explicit FileRemoval(const std::unordered_set<Path>& paths) : paths_(paths) {}

  void removeFrom(std::vector<FileInsight>& files) {
    std::erase_if(files, [&](const FileInsight& file) {
      const bool isRemoved = paths_.contains(file.url);
      if (isRemoved) removedBytes_.emplace(file.url, file.sizeBytes);
      return isRemoved;
    });
  }

  void removeFrom(std::vector<DuplicateFileGroup>& groups) {
    std::erase_if(groups, [&](DuplicateFileGroup& group) {
      const size_t before = group.files.size();
      removeFrom(group.files);
      if (group.files.size() == before) return false;
      group = DuplicateFileGroup::make(std::move(group));
      group.countInDetails();
      return !group.hasDuplicates();
    });
  }

  void removeFrom(StorageMapItem& folder) const {
    for (const auto& [path, bytes] : removedBytes_) {
      if (!folder.url.strictlyHolds(path)) continue;
      folder.sizeBytes = std::max<std::int64_t>(folder.sizeBytes - bytes, 0);
      folder.itemCount = std::max<std::int64_t>(folder.itemCount - 1, 0);
    }
  }

 private:
  const std::unordered_set<Path>& paths_;
  std::unordered_map<Path, std::int64_t> removedBytes_;
};

}  // namespace

MacStorageInsightReport MacStorageInsightReport::make(MacStorageInsightReport fields) {
  std::ranges::stable_sort(fields.heatmapItems, std::greater(), &StorageMapItem::sizeBytes);
  std::ranges::stable_sort(fields.largeFiles, insightFilePrecedes);
  std::ranges::stable_sort(fields.downloadFiles, insightFilePrecedes);
  std::ranges::stable_sort(fields.duplicateGroups, std::greater(),
                           &DuplicateFileGroup::reclaimableExtraBytes);
  std::ranges::stable_sort(fields.securityFindings, std::greater(), &FileInsight::sizeBytes);
  return fields;
}

MacStorageInsightReport MacStorageInsightReport::empty() {
  return {.scannedAt = Date::now(), .systemSnapshot = SystemResourceSnapshot::capture()};
}

MacStorageInsightReport MacStorageInsightReport::removing(const std::unordered_set<Path>& paths) const {
  MacStorageInsightReport report = *this;
  FileRemoval removal(paths);
  removal.removeFrom(report.largeFiles);
  removal.removeFrom(report.downloadFiles);
  removal.removeFrom(report.duplicateGroups);
  removal.removeFrom(report.securityFindings);
  for (StorageMapItem& folder : report.heatmapItems) removal.removeFrom(folder);
  return make(std::move(report));
}

bool MacStorageInsightReport::mayBeIncomplete(MacInsightResultList list) const {
  const auto isUnread = [](const SkippedItem& item) { return isAccessProblem(item.cause); };
  return !hasCompletedScan || isTruncated || std::ranges::any_of(skippedItems, isUnread)
         || wasTrimmedAtResultLimit(list);
}

std::int64_t MacStorageInsightReport::reclaimableDuplicateBytes() const {
  return saturatingTotal(duplicateGroups, &DuplicateFileGroup::reclaimableExtraBytes);
}

std::expected<MacStorageInsightReport, JsonError> MacStorageInsightReport::fromJson(const Json& json) {
  auto report = recordFromJson<MacStorageInsightReport>(json);
  if (!report) return report;
  if (const Json* roots = json.member("scannedRoots")) {
    const auto paths = ::fromJson<std::vector<Path>>(*roots);
    if (!paths) return std::unexpected(JsonError(paths.error()).in("scannedRoots"));
    if (!json.member("hasCompletedScan")) report->hasCompletedScan = !paths->empty();
  }
  const Json* trimmed = json.member("listsTrimmedAtResultLimit");
  if (!trimmed || !::fromJson<std::set<MacInsightResultList>>(*trimmed))
    report->listsTrimmedAtResultLimit = fullLists(*report);
  return make(*std::move(report));
}
