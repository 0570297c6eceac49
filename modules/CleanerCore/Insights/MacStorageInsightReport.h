#pragma once

#include <unordered_set>

#include "CleanerCore/Insights/DuplicateFileGroup.h"
#include "CleanerCore/Insights/StorageMapItem.h"
#include "CleanerCore/Insights/SystemResourceSnapshot.h"
#include "CleanerCore/Model/SkippedItem.h"

/// The lists that a scan cuts when they get too long.
enum class MacInsightResultList { largeFiles, downloadFiles, securityFindings, duplicateGroups };
constexpr auto enumNames(MacInsightResultList) {
  return caseNames("largeFiles", "downloadFiles", "securityFindings", "duplicateGroups");
}

/// What an insight scan found out about a home folder. Its lists always stand in the order in which people
/// see them.
struct MacStorageInsightReport {
  Date scannedAt = {};
  std::vector<StorageMapItem> heatmapItems = {};
  std::vector<FileInsight> largeFiles = {};
  std::vector<FileInsight> downloadFiles = {};
  std::vector<DuplicateFileGroup> duplicateGroups = {};
  std::vector<FileInsight> securityFindings = {};
  std::vector<SkippedItem> skippedItems = {};
  bool isTruncated = false;  ///< Some work ended at a limit, so anything may be missing.
  SystemResourceSnapshot systemSnapshot = {};
  bool hasCompletedScan = false;
  std::set<MacInsightResultList> listsTrimmedAtResultLimit = {};
  std::vector<Path> syncedFolders = {};  ///< What is moved from there may go from other devices. Not stored.

  static MacStorageInsightReport make(MacStorageInsightReport fields);
  /// Nothing, as of now.
  static MacStorageInsightReport empty();

  /// After files went from the disk: without them in any list or size, and without groups of a single copy.
  MacStorageInsightReport removing(const std::unordered_set<Path>& paths) const;

  /// Whether the list may lack files that people would expect in it.
  bool mayBeIncomplete(MacInsightResultList list) const;
  bool wasTrimmedAtResultLimit(MacInsightResultList list) const {
    return listsTrimmedAtResultLimit.contains(list);
  }

  std::int64_t reclaimableDuplicateBytes() const;

  static constexpr auto fields() {
    return recordFields(
        field("scannedAt", &MacStorageInsightReport::scannedAt),
        field("heatmapItems", &MacStorageInsightReport::heatmapItems),
        field("largeFiles", &MacStorageInsightReport::largeFiles),
        field("downloadFiles", &MacStorageInsightReport::downloadFiles),
        field("duplicateGroups", &MacStorageInsightReport::duplicateGroups),
        field("securityFindings", &MacStorageInsightReport::securityFindings),
        field("skippedItems", &MacStorageInsightReport::skippedItems),
        field("isTruncated", &MacStorageInsightReport::isTruncated),
        field("systemSnapshot", &MacStorageInsightReport::systemSnapshot),
        fieldOrDefault("hasCompletedScan", &MacStorageInsightReport::hasCompletedScan),
        lenientField("listsTrimmedAtResultLimit", &MacStorageInsightReport::listsTrimmedAtResultLimit));
  }
  /// Reads reports of older versions, too, which tell by other means whether the scan was completed and which
  /// lists were cut.
  static std::expected<MacStorageInsightReport, JsonError> fromJson(const Json& json);
  bool operator==(const MacStorageInsightReport&) const = default;
};
