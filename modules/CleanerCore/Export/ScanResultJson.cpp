/*
 * Builds the JSON documents for the two kinds of report. Each builder starts with the shared head
 * from `documentOf`, adds a summary counted from the report itself, and then fills its lists
 * through a single `Rows`. That class has one `row` overload for each type of item, and `of`
 * applies the fitting one to a whole list. All rows of a document share one `ExportTexts`, whose
 * numbering follows the order of the calls, so moving a list or a field can change the tokens of a
 * redacted export.
 */
#include "CleanerCore/Export/ScanResultJson.h"

#include <algorithm>

#include "CleanerCore/Export/ExportTexts.h"
#include "CleanerCore/Safety/CleanupProofCard.h"

namespace {

using IDs = ScanResultExporter::IDs;

/// Makes the rows of one document. Redacted texts are numbered in the order in which they are asked for, so
/// each of them gets a line of its own here.
class Rows {
 public:
  // Keeps a reference to `selectedIDs`, so the set must outlive this object. Each document needs
  // an object of its own, or the numbering of its texts would run on from the one before.
  Rows(const IDs& selectedIDs, ReportExportPrivacyMode privacyMode)
      : selectedIDs_(selectedIDs), texts_(privacyMode) {}

  // The type of the item picks the `row` overload, and `more` is handed on unchanged to each call,
  // as the report is for candidates. An empty list gives an empty array, not a missing member.
  template <class Items, class... More>
  Json::Array of(const Items& items, const More&... more) {
    Json::Array rows;
    for (const auto& item : items) rows.push_back(row(item, more...));
    return rows;
  }

  // The selection is looked up by the real id and not by the text that goes into the row, so it
  // also works in a redacted export. `report` serves only the last member.
  JsonObject row(const CleanupCandidate& candidate, const ScanReport& report) {
    JsonObject row;
    row["id"] = texts_.id(candidate.id, "cleanup-candidate");
    row["path"] = texts_.path(candidate.url.bytes(), "cleanup-candidate");
    row["displayName"] = texts_.name(candidate.displayName, "cleanup-candidate");
    row["category"] = rawValue(candidate.category);
    row["sizeBytes"] = candidate.sizeBytes;
    // Left out when the date is unknown, so readers must expect rows without this member.
    if (candidate.lastModified) row["lastModified"] = candidate.lastModified->isoText();
    row["safety"] = rawValue(candidate.safety);
    row["selectedByDefault"] = candidate.isSelectedByDefault;
    row["selected"] = selectedIDs_.contains(candidate.id);
    row["requiresManualReviewBySource"] = candidate.requiresManualReviewBySource;
    row["proofCard"] = toJson(CleanupProofCard::of(candidate));
    row["sizeBytesIsLowerBound"] = report.isSizeLowerBound(candidate);
    return row;
  }

  JsonObject row(const SkippedItem& item) {
    JsonObject row;
    row["path"] = texts_.path(item.url.bytes(), "skipped");
    row["reason"] = texts_.text(item.reason, "skipped-reason");
    return row;
  }

  JsonObject row(const StorageMapItem& folder) {
    JsonObject row;
    row["id"] = texts_.id(folder.id, "heatmap");
    row["path"] = texts_.path(folder.url.bytes(), "heatmap");
    row["displayName"] = texts_.name(folder.displayName, "heatmap");
    row["sizeBytes"] = folder.sizeBytes;
    row["itemCount"] = folder.itemCount;
    row["isTruncated"] = folder.isTruncated;
    return row;
  }

  // Serves the plain lists of files and, through `of`, the files within a duplicate group, which
  // get two more members there.
  JsonObject row(const FileInsight& file) {
    JsonObject row;
    row["id"] = texts_.id(file.id, "file");
    row["path"] = texts_.path(file.url.bytes(), "file");
    row["displayName"] = texts_.name(file.displayName, "file");
    row["parentPath"] = texts_.path(file.parentPath, "parent");
    row["sizeBytes"] = file.sizeBytes;
    if (file.lastModified) row["lastModified"] = file.lastModified->isoText();
    row["kind"] = rawValue(file.kind);
    row["detail"] = texts_.text(file.detail, "file-detail");
    row["safety"] = rawValue(file.safety);
    row["selected"] = selectedIDs_.contains(file.id);
    return row;
  }

  JsonObject row(const DuplicateFileGroup& group) {
    JsonObject row;
    // Asked for once and kept, since the same text also goes into the row of each file below.
    const std::string id = texts_.id(group.id, "duplicate-group");
    row["id"] = id;
    row["sizeBytes"] = group.sizeBytes;
    row["wastedBytes"] = group.reclaimableExtraBytes();
    row["wastedBytesIsUpperBound"] = true;
    const auto recommendation = group.keeperRecommendation();
    row["keeperRecommendationReasons"] = recommendation ? toJson(recommendation->reasons) : Json::Array();
    Json::Array files = of(group.files);
    // The rows keep the order of `group.files`, and the first one is the keeper: three files
    // become keeper, duplicate, duplicate. Telling it by its address works because the array keeps
    // its size during the loop.
    for (Json& file : files) {
      (*file.object())["duplicateGroupID"] = id;
      (*file.object())["duplicateRole"] = &file == &files.front() ? "keeper" : "duplicate";
    }
    row["files"] = std::move(files);
    return row;
  }

  JsonObject row(const SystemResourceSnapshot& snapshot) {
    // Starts from the general form of the snapshot. Members set after it replace those of the same
    // name, so the temperature text goes through `texts_` even if the general form holds it as it
    // is.
    JsonObject row = *toJson(snapshot).object();
    row["capturedAt"] = snapshot.capturedAt.isoText();
    row["freeMemoryBytes"] = snapshot.freeMemoryBytes();
    row["temperatureDetail"] = texts_.text(snapshot.temperatureDetail, "temperature-detail");
    return row;
  }

 private:
  const IDs& selectedIDs_;
  ExportTexts texts_;
};

JsonObject summaryOf(const ScanReport& report, const IDs& selectedIDs, bool candidatesMayBeIncomplete) {
  const auto isSelected = [&](const CleanupCandidate& each) { return selectedIDs.contains(each.id); };
  const auto isUnread = [](const SkippedItem& item) { return isAccessProblem(item.cause); };
  const auto isCovered = [&](const CleanupCandidate& each) { return report.fullyCovers(each.url); };
  // Any one of these makes the count a lower bound. `all_of` holds for an empty list, so a
  // completed scan without candidates isn't marked on account of coverage.
  const bool mayLackCandidates = !report.hasCompletedScan || candidatesMayBeIncomplete
                                 || std::ranges::any_of(report.skippedItems, isUnread)
                                 || !std::ranges::all_of(report.candidates, isCovered);
  // Bytes can be missing when no candidate is: with a completed scan, no gaps and one candidate
  // with unread content, only the bytes are marked as a lower bound.
  const bool mayLackBytes =
      mayLackCandidates || std::ranges::any_of(report.candidates, &CleanupCandidate::hasUnreadContent);
  return {{"candidateCount", report.candidates.size()},
          {"selectedCount", std::ranges::count_if(report.candidates, isSelected)},
          {"reclaimableBytes", report.totalSizeBytes()},
          {"skippedCount", report.skippedItems.size()},
          {"hasCompletedScan", report.hasCompletedScan},
          {"candidateCountIsLowerBound", mayLackCandidates},
          {"reclaimableBytesIsLowerBound", mayLackBytes}};
}

/// Each selected id counts once, however many lists its file is in.
std::int64_t selectedCount(const MacStorageInsightReport& report, const IDs& selectedIDs) {
  // Gathers ids, not files: one that is among the large files and the downloads is inserted twice
  // but counts as 1. Selected ids that are in none of the lists don't count.
  IDs found;
  const auto look = [&](const std::vector<FileInsight>& files) {
    for (const FileInsight& file : files)
      if (selectedIDs.contains(file.id)) found.insert(file.id);
  };
  for (const auto* files : {&report.largeFiles, &report.downloadFiles, &report.securityFindings})
    look(*files);
  for (const DuplicateFileGroup& group : report.duplicateGroups) look(group.files);
  return std::ssize(found);
}

JsonObject summaryOf(const MacStorageInsightReport& report, const IDs& selectedIDs) {
  // The set drops repeats and sorts the names, so the array made of it doesn't depend on the order
  // in the report.
  std::set<std::string_view> trimmedLists;
  for (const MacInsightResultList list : report.listsTrimmedAtResultLimit)
    trimmedLists.insert(rawValue(list));
  // Counts the keeper too: groups of 3 and 2 files give 5.
  const auto fileCount = [](const DuplicateFileGroup& group) { return std::ssize(group.files); };
  using enum MacInsightResultList;
  return {{"heatmapItemCount", report.heatmapItems.size()},
          {"largeFileCount", report.largeFiles.size()},
          {"downloadFileCount", report.downloadFiles.size()},
          {"duplicateGroupCount", report.duplicateGroups.size()},
          {"duplicateFileCount", saturatingTotal(report.duplicateGroups, fileCount)},
          {"duplicateWastedBytes", report.reclaimableDuplicateBytes()},
          {"securityFindingCount", report.securityFindings.size()},
          {"selectedCount", selectedCount(report, selectedIDs)},
          {"skippedCount", report.skippedItems.size()},
          {"isTruncated", report.isTruncated},
          {"hasCompletedScan", report.hasCompletedScan},
          {"largeFileCountIsLowerBound", report.mayBeIncomplete(largeFiles)},
          {"downloadFileCountIsLowerBound", report.mayBeIncomplete(downloadFiles)},
          {"securityFindingCountIsLowerBound", report.mayBeIncomplete(securityFindings)},
          {"listsTrimmedAtResultLimit", Json::Array(trimmedLists.begin(), trimmedLists.end())},
          {"duplicateWastedBytesIsUpperBound", true}};
}

JsonObject documentOf(ScanResultExportSource source, int schemaVersion, ReportExportPrivacyMode privacyMode,
                      Date exportedAt, Date scannedAt) {
  JsonObject document = {{"schemaVersion", schemaVersion},
                         {"kind", rawValue(source)},
                         {"exportedAt", exportedAt.isoText()},
                         {"scannedAt", scannedAt.isoText()}};
  // Only a redacted document has this member, so readers can't rely on finding it.
  if (privacyMode == ReportExportPrivacyMode::redacted) document["privacyMode"] = rawValue(privacyMode);
  return document;
}

}  // namespace

Json cleanupDocument(const ScanReport& report, const IDs& selectedIDs, ReportExportPrivacyMode privacyMode,
                     bool candidatesMayBeIncomplete, Date exportedAt) {
  // The schema version belongs to this kind of document alone: it is 2 here and 1 for the
  // insights.
  JsonObject document =
      documentOf(ScanResultExportSource::cleanup, 2, privacyMode, exportedAt, report.scannedAt);
  document["summary"] = summaryOf(report, selectedIDs, candidatesMayBeIncomplete);
  Rows rows(selectedIDs, privacyMode);
  document["candidates"] = rows.of(report.candidates, report);
  document["skippedItems"] = rows.of(report.skippedItems);
  return document;
}

Json insightsDocument(const MacStorageInsightReport& report, const IDs& selectedIDs,
                      ReportExportPrivacyMode privacyMode, Date exportedAt) {
  JsonObject document =
      documentOf(ScanResultExportSource::macInsights, 1, privacyMode, exportedAt, report.scannedAt);
  document["summary"] = summaryOf(report, selectedIDs);
  // One object for all lists and the snapshot, so a file that is both large and a download is
  // redacted by the same `texts_` each time.
  Rows rows(selectedIDs, privacyMode);
  document["heatmapItems"] = rows.of(report.heatmapItems);
  document["largeFiles"] = rows.of(report.largeFiles);
  document["downloadFiles"] = rows.of(report.downloadFiles);
  document["duplicateGroups"] = rows.of(report.duplicateGroups);
  document["securityFindings"] = rows.of(report.securityFindings);
  document["skippedItems"] = rows.of(report.skippedItems);
  document["systemSnapshot"] = rows.row(report.systemSnapshot);
  return document;
}
